// 1688: the interface behind its search page. Strangers are let in there at times only; then the
// page itself serves, as a browser draws it.
#include "collectors/offers_1688.h"

#include <unordered_set>

#include "collectors/link_cuts.h"
#include "collectors/searches/searches.h"
#include "toolkit/escapes.h"
#include "toolkit/json.h"
#include "toolkit/search.h"

namespace vantorel {
namespace {

constexpr int kParts = 3, kOffersInPart = 20;  // of a page

Links FoundOffers(const Text& reply) {
  return LinksOfIds("http://" + Text(kOfferStem),
                    Json::OfReply(reply).Find("offerList").texts("id"), ".html");
}

// The others get a page, or a reply without any list.
Page OrLogin(Page page) {
  const bool isList = Contains(page.text, "\"offerList\"");
  if (!isList && WhyNoListOn(page) == Trouble::kNotRecognised) page.trouble = Trouble::kLoginNeeded;
  return page;
}

}  // namespace

void Search1688Offers(LinkRun& run, const KeywordQuery& query) {
  const Text fields =
      "?keywords=" + UrlEncodeText(query.keyword, {.keepSafe = true, .utf8 = true}) +
      "&charset=utf8&sortType=" +
      run.Sort({"normal", "va_rmdarkgmv", "va_rmdarkgmv", "price", "price"});
  const Text search = "https://search.1688.com/service/marketOfferResultViewService" + fields +
                      "&pageSize=60&async=true&asyncCount=20&pageName=major&offset=0";
  const auto read = [&](int number) {
    const int page = (number - 1) / kParts + 1, part = (number - 1) % kParts;
    return OrLogin(ReadOnce(search + "&beginPage=" + NumberText(page) +
                                "&startIndex=" + NumberText(part * kOffersInPart),
                            {.encoding = Encoding::kDetected,
                             .headers = Text(kBrowserAgent) + "\r\nReferer: https://s.1688.com/"}));
  };
  const auto [first, last] = query.pages;
  const int firstPart = kParts * (first - 1) + 1;
  const Page begin = read(firstPart);
  if (WhyNoListOn(begin) == Trouble::kLoginNeeded) {
    return WalkFoundOffers(run, "https://s.1688.com/selloffer/offer_search.htm" + fields,
                           query.pages);
  }
  std::unordered_set<Text> found;
  // A count may include offers that the list hides.
  const auto more = [&](const Text& page) {
    for (const Text& link : FoundOffers(page)) found.insert(link);
    const int skipped = (firstPart - 1) * kOffersInPart;
    return skipped + int(found.size()) + kOffersInPart <= CountOfKey(page, "totalCount");
  };
  run.Walk({.read = read,
            .links = FoundOffers,
            .sign = EmptyListAt("offerList"),
            .first = begin,
            .range = {{firstPart, kParts * last}},
            .readsPerPage = kParts,
            .more = more});
}

}  // namespace vantorel

// 1688: the pages of a list of offers. A search page shows some offers itself and names the
// interface from which its script loads the rest.
#include <algorithm>

#include "collectors/link_cuts.h"
#include "collectors/lists/list_address.h"
#include "collectors/lists/lists.h"
#include "collectors/shop_pages.h"
#include "toolkit/html.h"
#include "toolkit/json.h"
#include "toolkit/search.h"

namespace vantorel {
namespace {

// Without the offers that a shop recommends above and below its list.
Text OfferSection(const Text& page) {
  if (!Contains(page, kOfferListFrame)) return page;
  return UpTo(After(page, kOfferListFrame), "&quot;分页器&quot;");
}

// The interface that the page names, changed to send all offers of the page at once, from the first
// one on. Empty where the page names none.
Text InterfaceAddress(const Text& page, const Text& list) {
  constexpr Rewrite kWholePage[] = {{"https", "http"},
                                    {"amp;"},
                                    {"asyncCount=20", "asyncCount=80"},
                                    {"ndex=20", "ndex=0", Letters::kAnyCase}};
  const Text named = Json::Behind(QuotesAsSitesWriteThem(page), "data-mod-config='")["url"].text();
  Text address = LinkOnPage(Rewritten(named, kWholePage), list) + "&";
  // The page names the interface's page 1 even where the list's address has another "beginPage=" or
  // "page=".
  const int number = std::max(CountOf(After(list, "age=")), 1);
  address = Replace(address, "age=1&", "age=" + NumberText(number) + "&", Letters::kAnyCase);
  address.pop_back();
  return address;
}

Links LoadedOffers(LinkRun& run, const Text& address) {
  if (address.empty()) return {};
  const Page reply = ReadOnce(address, {.encoding = Encoding::kDetected});
  const Links offers =
      LinksOfIds("http://" + Text(kOfferStem),
                 Pieces(Remove(reply.text, "\\"), "trace-offerid=\"", "\""), ".html");
  const Trouble why = offers.empty() ? WhyNoEntriesOn(reply, kOfferInterface) : Trouble::kNone;
  if (why != Trouble::kNone) run.Fail(why, kNoListThere);
  if (!offers.empty() && IsCutJson(reply.text)) run.Fail(Trouble::kNoConnection, kNoListThere);
  return offers;
}

}  // namespace

void Collect1688ListPageLinks(LinkRun& run) {
  const Text list = WithoutFields(run.address(), {"pageNum", "pageNo"});
  const auto read = [&](int number) {
    return Read1688Page(WithField(list, "pageNum=" + NumberText(number)), Via::kPlainRead);
  };
  const auto links = [&](const Text& page) {
    Links offers = OfferLinks(OfferSection(page));
    for (const Text& link : LoadedOffers(run, InterfaceAddress(page, list))) offers.push_back(link);
    return offers;
  };
  const Page first = read(run.wish().firstPage);
  if (IsDrawnBy1688(first)) return WalkDrawnOffers(run, list);
  run.Walk({.read = read,
            .links = links,
            .sign = IsOfferList,
            .total = OfferPageTotal,
            .first = first,
            .asksUser = true,
            .failure = kNoListThere});
}

}  // namespace vantorel

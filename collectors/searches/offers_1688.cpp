// 1688: the interface behind its search page, and the older one, which takes keywords in GBK.
#include "collectors/link_cuts.h"
#include "collectors/searches/searches.h"
#include "collectors/shop_pages.h"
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

// Strangers are let in at times only. The others get a page, or a reply without any list.
Page OrLogin(Page page) {
  const bool isList = Contains(page.text, "\"offerList\"");
  if (!isList && WhyNothingOn(page) == Trouble::kNotRecognised)
    page.trouble = Trouble::kLoginNeeded;
  return page;
}

void SearchInParts(LinkRun& run, const KeywordQuery& query) {
  const Text search =
      "https://search.1688.com/service/marketOfferResultViewService?keywords=" +
      UrlEncodeText(query.keyword, {.keepSafe = true, .utf8 = true}) +
      "&charset=utf8&pageSize=60&async=true&asyncCount=20&pageName=major&offset=0&sortType=" +
      run.Sort({"normal", "va_rmdarkgmv", "va_rmdarkgmv", "price", "price"});
  const auto read = [&](int number) {
    const int page = (number - 1) / kParts + 1, part = (number - 1) % kParts;
    return OrLogin(ReadOnce(search + "&beginPage=" + NumberText(page) +
                                "&startIndex=" + NumberText(part * kOffersInPart),
                            {.encoding = Encoding::kDetected,
                             .headers = Text(kBrowserAgent) + "\r\nReferer: https://s.1688.com/"}));
  };
  const auto [first, last] = query.pages;
  run.Walk({.read = read,
            .links = FoundOffers,
            .sign = EmptyListAt("offerList"),
            .range = {{kParts * (first - 1) + 1, kParts * last}},
            .readsPerPage = kParts});
}

}  // namespace

void Search1688Offers(LinkRun& run, const KeywordQuery& query) {
  const Text search =
      "https://s.1688.com/selloffer/rpc_async_render.jsonp?keywords=" +
      UrlEncodeGbk(query.keyword) +
      "&startIndex=0&earseDirect=false&n=y&pageSize=60&rpcflag=new&async=true"
      "&templateConfigName=marketOfferresult&enableAsync=true&qrwRedirectEnabled=false"
      "&button_click=top&asyncCount=0&_pageName_=market&offset=0&uniqfield=pic_tag_id&sortType=" +
      run.Sort({"normal", "va_rmdarkgmv30", "va_rmdarkgmv30", "price", "price"});
  const auto read = [&](int number) {
    return ReadOnce(search + "&beginPage=" + NumberText(number), {.encoding = Encoding::kDetected});
  };
  const auto links = [](const Text& page) { return OfferLinks(Remove(page, "\\")); };
  const Page first = read(query.pages.first);
  if (links(first.text).empty() && !kOfferInterface.IsOn(first.text)) {
    return SearchInParts(run, query);
  }
  run.Walk({.read = read,
            .links = links,
            .sign = kOfferInterface,
            .first = first,
            .range = query.pages});
}

}  // namespace vantorel

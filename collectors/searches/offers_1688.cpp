// 1688: the interface from which its search page loads offers. It takes keywords in GBK.
#include "collectors/link_cuts.h"
#include "collectors/searches/searches.h"
#include "collectors/shop_pages.h"
#include "toolkit/escapes.h"
#include "toolkit/search.h"

namespace vantorel {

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
  const auto links = [](const Text& page) {
    return LinksOfIds("http://" + Text(kOfferStem), Pieces(page, "/offer\\/", "."), ".html");
  };
  run.Walk({.read = read, .links = links, .sign = kOfferInterface, .range = query.pages});
}

}  // namespace vantorel

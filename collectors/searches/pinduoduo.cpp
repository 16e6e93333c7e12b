// 拼多多: the first page of the mobile site's search, which answers browsers only.
#include "collectors/link_cuts.h"
#include "collectors/searches/searches.h"
#include "toolkit/escapes.h"
#include "toolkit/search.h"

namespace vantorel {

void SearchPinduoduoItems(LinkRun& run, const KeywordQuery& query) {
  const Text site = "http://mobile.yangkeduo.com";
  const Text search =
      site + "/search_result.html?search_key=" + UrlEncodeText(query.keyword, {.utf8 = true}) +
      "&search_src=new&search_met=btn_sort&search_met_track=manual&refer_page_name=search" +
      run.Sort({"", "&sort=_sales", "&sort=_credit", "&sort=_price", "&sort=price"});
  const Text headers =
      "User-Agent: Mozilla/5.0 (Windows NT 6.1; Win64; x64; rv:66.0) Gecko/20100101 "
      "Firefox/66.0\r\n"
      "Accept: text/html,application/xhtml+xml,application/xml;q=0.9,*/*;q=0.8\r\n"
      "Accept-Language: zh-CN,zh;q=0.8,zh-TW;q=0.7,zh-HK;q=0.5,en-US;q=0.3,en;q=0.2\r\n"
      "Referer: " +
      search +
      "\r\n"
      "Connection: keep-alive\r\n"
      "Upgrade-Insecure-Requests: 1\r\n"
      "Pragma: no-cache\r\n"
      "Cache-Control: no-cache";
  const auto links = [&](const Text& page) {
    return LinksOfIds(site + "/goods.html?goods_id=", CutAllBetween(page, "goodsID\":", ","));
  };
  run.Walk({.read = [&](int) { return ReadOnce(search, {.headers = headers}); },
            .links = links,
            .sign = EmptyListAt("list"),
            .range = {{1, 1}}});
}

}  // namespace vantorel

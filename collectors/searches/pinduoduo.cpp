// 拼多多: the mobile site's search, which answers phones only, and without a signature only with
// its first page.
#include "collectors/link_cuts.h"
#include "collectors/searches/searches.h"
#include "toolkit/escapes.h"
#include "toolkit/json.h"
#include "toolkit/search.h"

namespace vantorel {
namespace {

// A visitor without a login, or one who comes too fast, gets a page of the same shape.
Trouble WhyRefused(const Text& page) {
  const Json state = Json::Behind(page, "window.rawData");
  if (Contains(page, "psnl_verification") || state.Find("hasLogin").text() == "false") {
    return Trouble::kLoginNeeded;
  }
  const bool isTooFast =
      state.Find("hasError").text() == "true" || Contains(RemoveBlanks(page), ":40002");
  return isTooFast ? Trouble::kBusy : Trouble::kNone;
}

}  // namespace

void SearchPinduoduoItems(LinkRun& run, const KeywordQuery& query) {
  const Text site = "http://mobile.yangkeduo.com";
  const Text search =
      site + "/search_result.html?search_key=" + UrlEncodeText(query.keyword, {.utf8 = true}) +
      "&search_src=new&search_met=btn_sort&search_met_track=manual&refer_page_name=search" +
      run.Sort({"", "&sort=_sales", "&sort=_credit", "&sort=_price", "&sort=price"});
  const Text headers = Text(kPhoneAgent) +
                       "\r\nAccept: text/html,application/xhtml+xml,application/xml;q=0.9,*/*;q=0.8"
                       "\r\nAccept-Language: zh-CN,zh;q=0.9\r\nReferer: " +
                       search;
  const auto links = [&](const Text& page) {
    return LinksOfIds(site + "/goods.html?goods_id=", NumbersOfKey(page, "goodsID"));
  };
  const auto read = [&](int) {
    Page page = ReadOnce(search, {.headers = headers});
    if (!links(page.text).empty()) {
      run.Remark("只能取到前 20 个。");
    } else if (!page.failed()) {
      page.trouble = WhyRefused(page.text);
    }
    return page;
  };
  run.Walk({.read = read, .links = links, .sign = EmptyListAt("list"), .range = {{1, 1}}});
}

}  // namespace vantorel

// 京东: an interface of its older search page, which sends each page in two halves and counts
// those; where that no longer answers, the page as a browser draws it.
#include "collectors/drawn_pages.h"
#include "collectors/link_cuts.h"
#include "collectors/searches/searches.h"
#include "toolkit/dates.h"
#include "toolkit/encoding.h"
#include "toolkit/escapes.h"
#include "toolkit/records.h"
#include "toolkit/search.h"

namespace vantorel {
namespace {

Text Headers(const Text& referer) {
  return "User-Agent: Mozilla/5.0 (Windows NT 6.1; Win64; x64; rv:64.0) Gecko/20100101 "
         "Firefox/64.0\r\n"
         "Accept: */*\r\n"
         "Accept-Language: zh-CN,zh;q=0.8,zh-TW;q=0.7,zh-HK;q=0.5,en-US;q=0.3,en;q=0.2\r\n"
         "Accept-Encoding: gzip, deflate\r\n"
         "Referer: " +
         referer + "\r\nConnection: keep-alive";
}

}  // namespace

void SearchJdItems(LinkRun& run, const KeywordQuery& query) {
  const Text keyword = UrlEncodeGbk(GbkToUtf8(query.keyword));
  const Text search = "http://search-x.jd.com/Search?callback=jQuery" + MakeRandomDigits(6) +
                      "&area=1&enc=utf-8&keyword=" + keyword +
                      "&adType=7&ad_ids=291%3A19&xtest=new_search&_=" +
                      NumberText(GetUnixTimeNow(Precision::kMilliseconds));
  const Text referer =
      "http://search.jd.com/Search?keyword=" + keyword +
      "&enc=utf-8&qrst=1&rt=1&stop=1&vt=2&stock=1&psort=" + run.Sort({"", "3", "4", "1", "2"}) +
      "&click=0";
  const auto read = [&](int half) {
    const Text field = "&page=" + NumberText(half);
    return ReadOnce(search + field, {.headers = Headers(referer + field)});
  };
  const auto links = [](const Text& page) {
    return LinksOfIds("http://item.jd.com/", NumbersOfKey(page, "spu_id"), ".html");
  };
  const auto [first, last] = query.pages;
  // The entries stand under the number that "ad_ids" has asked for.
  const Sign sign = OrEmptyJson("\"291\":");
  const Page firstHalf = read(2 * first - 1);
  if (links(firstHalf.text).empty() && !sign.IsOn(firstHalf.text)) {
    // The interface may be gone, but a visitor who comes too often is let in nowhere.
    if (WhyNoListOn(firstHalf) == Trouble::kBusy) return run.Fail(firstHalf);
    return WalkDrawnJdSearch(run, referer, query.pages);
  }
  run.Walk({.read = read,
            .links = links,
            .sign = sign,
            .first = firstHalf,
            .range = {{2 * first - 1, 2 * last}},
            .readsPerPage = 2});
}

}  // namespace vantorel

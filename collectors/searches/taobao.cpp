// 淘宝 and 天猫: the item search of 淘宝联盟, which tells the two apart by the kind of seller.
#include "collectors/searches/searches.h"
#include "collectors/shop_pages.h"
#include "toolkit/escapes.h"

namespace vantorel {
namespace {

void SearchAlimama(LinkRun& run, const KeywordQuery& query, TextView userType) {
  const Text search = "https://pub.alimama.com/items/search.json?q=" +
                      UrlEncodeText(query.keyword, {.utf8 = true}) + "&userType=" + userType +
                      "&queryType=" + run.Sort({"0", "9", "2", "3", "4"}) + "&perPageSize=50";
  const auto read = [&](int number) {
    return ReadOnce(search + "&toPage=" + NumberText(number), {.encoding = Encoding::kDetected});
  };
  run.Walk({.read = read,
            .links = TaobaoLinks,
            .sign = kAlimamaResults,
            .range = query.pages,
            .mayBeClosed = true});
}

}  // namespace

void SearchTaobaoItems(LinkRun& run, const KeywordQuery& query) { SearchAlimama(run, query, "0"); }
void SearchTmallItems(LinkRun& run, const KeywordQuery& query) { SearchAlimama(run, query, "1"); }

}  // namespace vantorel

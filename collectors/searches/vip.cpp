// 唯品会: the pages of its search. An item's link names its brand too.
#include "collectors/link_cuts.h"
#include "collectors/searches/searches.h"
#include "toolkit/encoding.h"
#include "toolkit/escapes.h"
#include "toolkit/json.h"

namespace vantorel {
namespace {

Links FoundProducts(const Text& page) {
  std::vector<Text> ids;
  for (const Json& found : Json::Behind(page, "\"products\"").items()) {
    const Text product = found["product_id"].text(), brand = found["brand_id"].text();
    if (!product.empty() && !brand.empty()) ids.push_back(brand + "-" + product);
  }
  return LinksOfIds("https://detail.vip.com/detail-", ids, ".html");
}

}  // namespace

void SearchVipItems(LinkRun& run, const KeywordQuery& query) {
  const Text search =
      "https://category.vip.com/suggest.php?keyword=" + UrlEncodeGbk(GbkToUtf8(query.keyword)) +
      "&count=100&suggestType=brand&orderId=" + run.Sort({"0", "4", "3", "2", "1"});
  run.Walk({.read = [&](int number) { return ReadOnce(search + "&page=" + NumberText(number)); },
            .links = FoundProducts,
            .sign = EmptyListAt("products"),
            .range = query.pages,
            .mayBeClosed = true});
}

}  // namespace vantorel

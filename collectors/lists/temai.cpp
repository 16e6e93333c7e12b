// 今日头条特卖: the products that an article recommends, which are those of other sites.
#include "collectors/lists/lists.h"
#include "toolkit/json.h"
#include "toolkit/search.h"
#include "toolkit/web_text.h"

namespace vantorel {
namespace {

// Of the address's fields only the id stays.
Text ProductLink(const Text& address) {
  if (!Contains(address, "?") || !Contains(address, "id=") || !Contains(address, "//")) {
    return address;
  }
  Text id = FieldOf(address, "id");
  if (id.empty()) id = GetTextBetween(address + "&", "id=", "&");
  return id.empty() ? Text() : "http://" + GetTextBetween(address, "//", "?") + "?id=" + id;
}

Links RecommendedProducts(const Text& page) {
  Links links;
  for (const Json& address : Json::AllBehind(page, "\"real_url\"")) {
    links.push_back(ProductLink(address.text()));
  }
  return links;
}

}  // namespace

void CollectTemaiLinks(LinkRun& run) {
  run.Walk({.read = [&](int) { return ReadOnce(run.address(), {.encoding = Encoding::kDetected}); },
            .links = RecommendedProducts,
            .sign = kNoFrame,
            .range = {{1, 1}}});
}

}  // namespace vantorel

// 顺丰优选: the pages of a category.
#include "collectors/lists/lists.h"
#include "toolkit/elements.h"
#include "toolkit/search.h"

namespace vantorel {
namespace {

// In "/fresh/6-0-45-0-0-2-0.html" the fifth field is the page, counted from 0.
Text PageAddress(const Text& address, int number) {
  constexpr size_t kPageField = 4;
  std::vector<Text> fields = Split(UpTo(address, "#"), "-");
  if (fields.size() > kPageField) fields[kPageField] = NumberText(number - 1);
  return Join(fields, "-");
}

Links ListedProducts(const Text& page) {
  constexpr TextView kProducts = ".sfbest.com/html/products/";
  Links links = Pieces(InsideOf(page, "list-all\">", "</ul>").value_or(""), kProducts, "\"");
  for (Text& link : links) link = "http://www" + Text(kProducts) + UpTo(link, "?");
  return links;
}

}  // namespace

void CollectSfbestListLinks(LinkRun& run) {
  const auto read = [&](int number) {
    return ReadOnce(PageAddress(run.address(), number), {.encoding = Encoding::kDetected});
  };
  run.Walk({.read = read, .links = ListedProducts, .sign = "list-all\">"});
}

}  // namespace vantorel

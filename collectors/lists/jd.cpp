// 京东: the pages of a keyword search. The site sends each page in two halves and counts those.
#include "collectors/lists/list_address.h"
#include "collectors/lists/lists.h"
#include "toolkit/encoding.h"
#include "toolkit/escapes.h"
#include "toolkit/search.h"

namespace vantorel {
namespace {

constexpr int kItemsPerHalf = 30;

Links ListedItems(const Text& page) {
  constexpr TextView kItemHost = "//item.jd.com/";
  Links links;
  for (const Text& path : Pieces(page, kItemHost, "\"")) {
    if (!Contains(path, ".html")) continue;
    links.push_back(kItemHost + Remove(Remove(path, "#comments-list"), "#comment"));
  }
  return links;
}

}  // namespace

Text WithJdKeywordEncoded(const Text& address) {
  const Text keyword = FieldOf(address, "keyword");
  if (keyword.empty() || Contains(keyword, "%")) return address;
  return Replace(address, keyword, UrlEncodeGbk(GbkToUtf8(keyword)));
}

void CollectJdListLinks(LinkRun& run) {
  Text search = WithoutFields(run.address(), {"page", "s", "pos"});
  if (FieldOf(search, "click") == "1") search = WithoutFields(search, {"click"});
  const auto read = [&](int half) {
    const int position = kItemsPerHalf * half;
    const Text fields = "s=" + NumberText(position + 1) +
                        "&scrolling=y&pos=" + NumberText(position) + "&page=" + NumberText(half);
    return ReadUntil("", WithField(search, fields), {.tries = 3});
  };
  run.Walk({.read = read,
            .links = ListedItems,
            .sign = {"J_goodsList", "gl-warp"},
            .range = {{2 * run.wish().firstPage - 1, 2 * run.wish().lastPage}},
            .readsPerPage = 2});
}

}  // namespace vantorel

// 速卖通: a store's groups of items, and the pages of one group.
#include <algorithm>

#include "collectors/categories/categories.h"
#include "collectors/link_cuts.h"
#include "collectors/shop_pages.h"
#include "platform/cookies.h"
#include "toolkit/search.h"

namespace vantorel {
namespace {

constexpr TextView kName = "\"name\":\"", kUrl = ",\"url\":\"", kItem = "pic-rind";

Text GroupListAddress(const Text& store, const Text& id) {
  if (id.size() >= 3 && id.size() <= 8 && !Contains(id, "_")) {
    return "http://www.aliexpress.com/store/productGroupsAjax.htm?storeId=" + id;
  }
  const Text named = Piece(ReadPlain(store, Encoding::kDetected), "productsAjax: '", "'");
  if (named.empty()) return store;
  return StartsWith(named, "//") ? "http:" + named : named;
}

int GroupPageTotal(const Text& page) {
  if (Contains(page, "1 of ")) return AliExpressPageTotal(page);
  // The number on the last link in front of "next"; a tab ends the start tags of these links.
  const std::vector<Text> pieces = Split(page, "\t>");
  return std::max(pieces.size() > 2 ? CountOf(Trim(pieces[pieces.size() - 2])) : 0, 1);
}

// The site lets a reader that it does not know yet have more pages.
Page ReadGroupPage(const Text& url) {
  ClearVisitCookies();
  Page page = ReadAliExpressPage(url);
  if (Contains(page.text, kItem) || page.trouble == Trouble::kLoginNeeded) return page;
  page = ReadUntil(kItem, url, {.via = Via::kSession});
  if (!page.failed()) return page;
  ClearVisitCookies();
  return ReadUntil(kItem, url, {.via = Via::kSession});
}

}  // namespace

ShopCategories FetchAliExpressCategories(const Text& store) {
  const Text id = UpTo(AfterLast(UpTo(store, "?"), "/"), ".");
  const Page list = ReadOnce(GroupListAddress(store, id), {.encoding = Encoding::kDetected});
  if (!Contains(list.text, kName)) {
    const bool isEmpty = Contains(list.text, "{}") && WhyNothingOn(list) != Trouble::kLoginNeeded;
    return isEmpty ? ShopCategories{.message = kNoCategories} : ShopCategories::NotOn(list);
  }
  ShopCategories found{.shopName = "速卖通" + id};
  for (const Text& part : Split(list.text, kName)) {
    if (!Contains(part, "aliexpress.com/store/group/")) continue;
    found.Add(Piece(part, kUrl, "\""), Remove(UpTo(UpTo(part, kUrl), "\""), "&gt;"));
  }
  return found;
}

void WalkAliExpressGroup(LinkRun& run, const Text& group) {
  const Page front = ReadAliExpressPage(group);
  if (front.failed()) return run.Fail(front);
  const auto read = [&](int number) {
    return ReadGroupPage(Replace(UpTo(group, "?"), ".html", "/" + NumberText(number) + ".html") +
                         "?SortType=" + run.Sort(kAliExpressSorts));
  };
  run.Walk({.read = read, .links = AliExpressLinks, .total = [&](const Text&) {
              return GroupPageTotal(front.text);
            }});
}

}  // namespace vantorel

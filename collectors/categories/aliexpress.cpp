// 速卖通: a store's groups of items, and the pages of one group.
#include <algorithm>

#include "collectors/categories/categories.h"
#include "collectors/link_cuts.h"
#include "collectors/shop_address.h"
#include "collectors/shop_pages.h"
#include "platform/cookies.h"
#include "toolkit/json.h"
#include "toolkit/search.h"
#include "toolkit/web_text.h"

namespace vantorel {
namespace {

constexpr TextView kName = "\"name\"", kUrl = "\"url\"", kItem = "pic-rind";

Text GroupListAddress(const Text& store, const Text& id) {
  if (id.size() >= 3 && id.size() <= 8 && !Contains(id, "_")) {
    return "http://www.aliexpress.com/store/productGroupsAjax.htm?storeId=" + id;
  }
  const Text named = Piece(ReadPlain(store, Encoding::kDetected), "productsAjax: '", "'");
  if (named.empty()) return store;
  return StartsWith(named, "//") ? "http:" + named : named;
}

// "{}", bare or in a wrapper. The scripts of a page and an error's "data" may hold that too.
bool IsEmptyGroupList(const Text& reply) {
  return Contains(reply, "{}") && !ContainsAny(reply, {"<", "error", "fail", "msg\"", "message\""});
}

// A group may hold others.
void AddGroups(ShopCategories& found, const Json& part) {
  const Text address = part["url"].text();
  if (Contains(address, "aliexpress.com/store/") && !AliExpressStoreAt(address).group.empty()) {
    found.Add(address, Remove(part["name"].text(), "&gt;"));
  }
  for (const Json& inner : part.items()) AddGroups(found, inner);
}

int GroupPageTotal(const Text& page) {
  if (const int total = AliExpressPageTotal(page); total > 1) return total;
  // The number on the last link in front of "next"; a tab ends the start tags of these links.
  const std::vector<Text> pieces = Split(page, "\t>");
  return std::max(pieces.size() > 2 ? CountOf(Trim(pieces[pieces.size() - 2])) : 0, 1);
}

// The site limits the pages that one visitor gets, and knows him by his cookies.
Page ReadGroupPage(const Text& url) {
  ClearVisitCookies();
  Page page = ReadAliExpressPage(url);
  if (Contains(page.text, kItem) || page.trouble == Trouble::kLoginNeeded) return page;
  const bool isEmpty = WhyNoEntriesOn(page, IsAliExpressList) == Trouble::kNone;
  const Page first = page;
  page = ReadUntil(kItem, url, {.via = Via::kSession});
  if (!page.failed()) return page;
  ClearVisitCookies();
  page = ReadUntil(kItem, url, {.via = Via::kSession});
  return page.failed() && isEmpty ? first : page;
}

}  // namespace

ShopCategories FetchAliExpressCategories(const Text& store) {
  const Text id = AliExpressStoreAt(store).number;
  const Page list = ReadOnce(GroupListAddress(store, id), {.encoding = Encoding::kDetected});
  if (!Contains(list.text, kName)) {
    const bool isEmpty = WhyNoEntriesOn(list, IsEmptyGroupList) == Trouble::kNone;
    return isEmpty ? ShopCategories{.message = kNoCategories} : ShopCategories::NotOn(list);
  }
  ShopCategories found{.shopName = "速卖通" + id};
  for (const Json& data : DataIn(list.text)) AddGroups(found, data);
  const bool isOther =
      found.rows.empty() && !(IsDataWithoutError(list.text) && Contains(list.text, kUrl));
  return isOther ? ShopCategories::NotOn(list) : found;
}

void WalkAliExpressGroup(LinkRun& run, const Text& group) {
  const auto [store, id] = AliExpressStoreAt(group);
  if (Contains(group, "/pages/")) return WalkAliExpressCards(run, store, id);
  const Page front = ReadOnce(group);
  const int total = GroupPageTotal(front.text);
  // A notice would pass for a group of one page.
  if (total <= 1 && WhyNoEntriesOn(front, IsAliExpressList) != Trouble::kNone) {
    return WalkAliExpressCards(run, store, id);
  }
  const auto read = [&](int number) {
    return ReadGroupPage(Replace(UpTo(group, "?"), ".html", "/" + NumberText(number) + ".html") +
                         "?SortType=" + run.Sort(kAliExpressSorts));
  };
  run.Walk({.read = read,
            .links = AliExpressLinks,
            .sign = IsAliExpressList,
            .total = [&](const Text&) { return total; },
            .asksUser = true});
}

}  // namespace vantorel

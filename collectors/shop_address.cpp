/*
 * Sorts shop and item addresses by their host, path and query, and cuts them to the form that the
 * collectors want. The whole-label domain test carries the others: the mall and redirect tests
 * rest on it, and they in turn decide whether an address names a shop and how much of it ShopHome
 * keeps.
 */
#include "collectors/shop_address.h"

#include <algorithm>

#include "toolkit/desktop_link.h"
#include "toolkit/links.h"
#include "toolkit/search.h"
#include "toolkit/web_text.h"

namespace vantorel {

namespace {

bool IsInMall(TextView address) { return IsOnDomain(address, {"mall.jd.com", "mall.jd.hk"}); }

}  // namespace

Text WithHttp(TextView typed) { return HttpLink(DesktopLink(AddressIn(typed))); }

bool IsOnDomain(TextView address, std::initializer_list<TextView> domains) {
  // The dot in front lets a domain match itself as well as its subdomains: ".jd.com" and
  // ".mall.jd.com" end with ".jd.com", ".notjd.com" does not.
  const Text host = "." + GetUrlHost(address);
  return std::ranges::any_of(domains,
                             [&](TextView domain) { return EndsWith(host, "." + Text(domain)); });
}

bool NamesShop(TextView address) {
  constexpr TextView kOfTheSite[] = {
      "www",   "m",    "s",     "list", "search", "detail", "shopsearch", "store", "shop", "sale",
      "login", "page", "error", "h5",   "pages",  "world",  "pro",        "uland", "sec"};
  // Has to come first, as the label "store" and the ".m." in these hosts would be refused below.
  if (LeadsToShop(address)) return true;
  if (IsInMall(address)) return GetUrlPath(address) != "/";
  const Text host = GetUrlHost(address), name = UpTo(host, ".");
  // The first label is compared whole, so "shop123" passes although "shop" is listed.
  return host != GetUrlHost(address, true) && !Contains(host, ".m.") &&
         std::ranges::count(kOfTheSite, TextView(name)) == 0;
}

bool LeadsToShop(TextView address) {
  return IsOnDomain(address, {"store.taobao.com", "shop.m.taobao.com"}) && Contains(address, "?");
}

Text ShopHome(TextView address) {
  // Kept whole, because the query is what tells the shop.
  if (LeadsToShop(address)) return address;
  const Text home = "http://" + GetUrlHost(address, false, true);
  return IsInMall(address) ? home + "/" + Piece(GetUrlPath(address), "/") : home;
}

bool IsItemPage(TextView address) {
  return StartsWith(GetUrlHost(address), "item.") ||
         ContainsAny(UpToQuery(GetUrlPath(address)), {"/item", "/offer/"});
}

AliExpressStore AliExpressStoreAt(TextView address) {
  const Text group = FieldOf(address, "productGroupId"), page = UpToQuery(address);
  const Text first = UpTo(Piece(page, "/store/", "/"), ".");
  // Only plain digits survive the way to a number and back; "top-rated-products" and an empty
  // piece do not.
  if (NumberText(IntegerOf(first)) == first) return {first, group};
  // "/store/top-rated-products/55.html", "/store/group/Bags/55_7.html"
  const Text last = UpTo(AfterLast(page, "/"), "."), number = UpTo(last, "_");
  if (NumberText(IntegerOf(number)) != number) return {};
  // "55_7" gives store 55 and group 7, unless the query names a group.
  return {number, group.empty() ? Text(After(last, "_")) : group};
}

}  // namespace vantorel

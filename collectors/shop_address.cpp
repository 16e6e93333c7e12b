#include "collectors/shop_address.h"

#include <algorithm>

#include "collectors/lists/list_address.h"
#include "toolkit/links.h"
#include "toolkit/search.h"
#include "toolkit/web_text.h"

namespace vantorel {

Text WithHttp(TextView typed) { return HttpLink(AddressIn(typed)); }

bool IsOnDomain(TextView address, std::initializer_list<TextView> domains) {
  const Text host = "." + GetUrlHost(address);
  return std::ranges::any_of(domains,
                             [&](TextView domain) { return EndsWith(host, "." + Text(domain)); });
}

Text ShopHome(TextView address) {
  const Text home = "http://" + GetUrlHost(address, false, true), path = GetUrlPath(address);
  const bool inMall =
      IsOnDomain(address, {"mall.jd.com", "mall.jd.hk"}) && StartsWith(path, "/index-");
  return inMall ? home + "/" + Piece(path, "/") : home;
}

bool IsItemPage(TextView address) {
  return StartsWith(GetUrlHost(address), "item.") ||
         Contains(UpToQuery(GetUrlPath(address)), "/item");
}

AliExpressStore AliExpressStoreAt(TextView address) {
  const Text group = FieldOf(address, "productGroupId"), page = UpToQuery(address);
  const Text first = UpTo(Piece(page, "/store/", "/"), ".");
  if (NumberText(IntegerOf(first)) == first) return {first, group};
  // "/store/top-rated-products/55.html", "/store/group/Bags/55_7.html"
  const Text last = UpTo(AfterLast(page, "/"), ".");
  return {UpTo(last, "_"), group.empty() ? Text(After(last, "_")) : group};
}

}  // namespace vantorel

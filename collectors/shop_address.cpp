#include "collectors/shop_address.h"

#include <algorithm>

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

}  // namespace vantorel

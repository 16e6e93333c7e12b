// The addresses that users type into the collectors' windows. Pure functions.
#pragma once

#include "toolkit/text.h"

namespace vantorel {

// Without words around it, in the form by which the program knows it (desktop_link.h), and
// beginning with "http://" whatever scheme it had or lacked.
Text WithHttp(TextView typed);
// Its host is one of these domains or lies under one; labels are compared whole.
bool IsOnDomain(TextView address, std::initializer_list<TextView> domains);
// Of a site whose shops have hosts of their own: whether it is that of one, and not such as
// "www.taobao.com" or "s.1688.com". In JD's mall the page names the shop.
bool NamesShop(TextView address);
// It is only sent on to the shop: "store.taobao.com/shop/view_shop.htm?user_number_id=1".
bool LeadsToShop(TextView address);
// "http://" and the host, with the page where only that names the shop.
Text ShopHome(TextView address);
// "item.jd.com/1.html" and "detail.tmall.com/item.htm?id=1", and no list of items.
bool IsItemPage(TextView address);

struct AliExpressStore {
  Text number;
  Text group;  // of items, where the address is that of one
};
// Of an address with "/store/".
AliExpressStore AliExpressStoreAt(TextView address);

}  // namespace vantorel

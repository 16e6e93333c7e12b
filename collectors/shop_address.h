// The addresses that users type into the collectors' windows. Pure functions.
#pragma once

#include "toolkit/text.h"

namespace vantorel {

// Without words around it, and beginning with "http://" whatever scheme it had or lacked.
Text WithHttp(TextView typed);
// Its host is one of these domains or lies under one; labels are compared whole.
bool IsOnDomain(TextView address, std::initializer_list<TextView> domains);
// "http://" and the host; for a shop in JD's mall with the page that names the shop.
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

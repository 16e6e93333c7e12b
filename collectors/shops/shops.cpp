/*
 * Picks the walker for a shop's address and brings the address into the form that this walker
 * starts from. The tests run from the special to the general, and the first match wins. Sites that
 * name the shop in the path come before the check for a shop's own host, the others after it.
 */
#include "collectors/shops/shops.h"

#include "collectors/offers_1688.h"
#include "collectors/shop_address.h"
#include "toolkit/search.h"
#include "toolkit/web_text.h"

namespace vantorel {
std::optional<Shop> ShopAt(const Text& address) {
  if (IsItemPage(address)) return std::nullopt;
  const auto on = [&](TextView domain, TextView path = "/") {
    return IsOnDomain(address, {domain}) && StartsWith(GetUrlPath(address), path);
  };
  // Worked out before the site is known; only some of the branches use them.
  const Text home = ShopHome(address), withoutQuery = UpToQuery(address);

  if (Contains(address, k1688Factory)) return Shop{address, Collect1688ShopOfferLinks};
  if (on("aliexpress.com", "/store/")) {
    const auto [number, group] = AliExpressStoreAt(address);
    if (number.empty()) return std::nullopt;
    if (!group.empty()) return Shop{address, CollectAliExpressGroup};
    return Shop{"http://www.aliexpress.com/store/" + number, WalkAliExpressStore};
  }
  // Stands before the wider "vip.com", which covers this host too.
  if (on("list.vip.com")) return Shop{withoutQuery, WalkVipStore};
  if (on("vip.com", "/store")) return Shop{address, WalkVipStore};
  if (on("tw.mall.yahoo.com", "/store/")) return Shop{address, WalkYahooTwStore};
  if (Contains(GetUrlHost(address), ".eelly.")) return Shop{home, WalkEellyStore};
  if (!NamesShop(address)) return std::nullopt;
  if (on("tmall.com")) return Shop{home, CollectTmallShop};
  if (on("tmall.hk")) return Shop{home, WalkTmallHkShop};
  if (on("taobao.com") || on("jiyoujia.com")) return Shop{home, CollectTaobaoShop};
  if (on("1688.com")) return Shop{home, Collect1688ShopOfferLinks};
  if (on("jd.com") || on("jd.hk")) return Shop{home, WalkJdShop};
  return std::nullopt;
}

}  // namespace vantorel

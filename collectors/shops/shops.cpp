#include "collectors/shops/shops.h"

#include "collectors/offers_1688.h"
#include "collectors/shop_address.h"
#include "toolkit/search.h"
#include "toolkit/web_text.h"

namespace vantorel {
namespace {

// 55 for "/store/55/search/2.html" as for "/store/top-rated-products/55.html".
Text AliExpressStore(TextView address) {
  const Text first = UpTo(Piece(address, "/store/", "/"), ".");
  const bool isNumber = NumberText(IntegerOf(first)) == first;
  return isNumber ? first : UpTo(Split(address, "/").back(), ".");
}

}  // namespace

std::optional<Shop> ShopAt(const Text& address) {
  if (Contains(address, "item")) return std::nullopt;
  const auto on = [&](TextView domain, TextView path = "/") {
    return IsOnDomain(address, {domain}) && StartsWith(GetUrlPath(address), path);
  };
  const Text home = ShopHome(address), withoutQuery = UpToQuery(address);

  if (on("tmall.com")) return Shop{home, CollectTmallShop};
  if (on("tmall.hk")) return Shop{home, WalkTmallHkShop};
  if (on("taobao.com") || on("jiyoujia.com")) return Shop{home, CollectTaobaoShop};
  if (Contains(address, k1688Factory)) return Shop{address, Collect1688ShopOfferLinks};
  if (on("1688.com")) return Shop{home, Collect1688ShopOfferLinks};
  if (on("jd.com") || on("jd.hk")) return Shop{home, WalkJdShop};
  if (on("aliexpress.com", "/store/")) {
    return Shop{"http://www.aliexpress.com/store/" + AliExpressStore(withoutQuery),
                WalkAliExpressStore};
  }
  if (on("list.vip.com")) return Shop{withoutQuery, WalkVipStore};
  if (on("vip.com", "/store")) return Shop{address, WalkVipStore};
  if (on("tw.mall.yahoo.com", "/store/")) return Shop{address, WalkYahooTwStore};
  if (Contains(GetUrlHost(address), ".eelly.")) return Shop{home, WalkEellyStore};
  return std::nullopt;
}

}  // namespace vantorel

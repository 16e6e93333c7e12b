#include "collectors/lists/lists.h"

#include "collectors/shop_address.h"
#include "platform/dialogs.h"
#include "toolkit/search.h"
#include "toolkit/web_text.h"

namespace vantorel {

std::optional<ListToCollect> ListPageAt(const Text& address) {
  if (IsItemPage(Remove(address, kAlimamaChannel))) return std::nullopt;
  const auto on = [&](TextView domain) { return IsOnDomain(address, {domain}); };

  if (on("s.taobao.com")) return ListToCollect{address, CollectTaobaoListLinks};
  if (on("search.jd.com")) return ListToCollect{WithJdKeywordEncoded(address), CollectJdListLinks};
  if (on("pub.alimama.com") && StartsWith(GetUrlPath(address), "/promo/")) {
    return ListToCollect{address, CollectAlimamaLinks};
  }
  if (on("sfbest.com")) return ListToCollect{address, CollectSfbestListLinks};
  if (on("temai.snssdk.com")) return ListToCollect{address, CollectTemaiLinks};
  if (on("dhgate.com")) return ListToCollect{address, CollectDhgateListLinks};
  // Its "www" and "m" have lists too: "www.1688.com/chanpin/-C5AED7B0.html".
  if (on("1688.com")) return ListToCollect{address, Collect1688ListPageLinks};
  if (!NamesShop(address) || LeadsToShop(address)) return std::nullopt;
  if (on("tmall.com") || on("tmall.hk")) return ListToCollect{address, CollectListPageLinks};
  if (on("taobao.com") || on("jiyoujia.com"))
    return ListToCollect{address, CollectTaobaoShopListLinks};
  return std::nullopt;
}

void RefuseShopPage(LinkRun& run, const Page& page) {
  const Trouble why = WhyNoListOn(page);
  // A site that is dead or busy says nothing about the address.
  const bool isAboutAddress = why != Trouble::kNoConnection && why != Trouble::kBusy;
  const Text words = OrHostIsUnknown(page, isAboutAddress ? kNoListThere : TextView());
  run.Fail(why, words);
  ShowMessage(ReasonToRetry(why, words));
}

}  // namespace vantorel

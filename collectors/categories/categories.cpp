#include "collectors/categories/categories.h"

#include "collectors/offers_1688.h"
#include "collectors/shop_address.h"
#include "platform/worker.h"
#include "toolkit/links.h"
#include "toolkit/records.h"
#include "toolkit/search.h"
#include "toolkit/web_text.h"

namespace vantorel {
namespace {

bool IsOnTmall(TextView address) { return IsOnDomain(address, {"tmall.com", "tmall.hk"}); }
bool IsOnTaobao(TextView address) { return IsOnDomain(address, {"taobao.com", "jiyoujia.com"}); }
bool IsOn1688(TextView address) { return IsOnDomain(address, {"1688.com"}); }
bool IsOnAliExpress(TextView address) { return IsOnDomain(address, {"aliexpress.com"}); }

// A row has its address as the page wrote it, with "\/" and "&amp;". Its "#…" goes too: a field
// that is added behind that would not reach the site.
Text AddressToAsk(TextView cell) {
  constexpr Rewrite kEscapes[] = {{"\\"}, {"&amp;", "&"}};
  return HttpLink(Trim(UpTo(Rewritten(cell, kEscapes), "#")));
}

}  // namespace

bool IsOnJd(TextView address) { return IsOnDomain(address, {"jd.com", "jd.hk"}); }

Text BareTitle(TextView cut) { return Remove(RemoveBlanks(Remove(cut, "\"")), "\t"); }

std::optional<CategoryShop> CategoryShopAt(const Text& address) {
  if (IsItemPage(address)) return std::nullopt;
  if (IsOnAliExpress(address)) return CategoryShop{address, FetchAliExpressCategories};
  // A factory's own pages have no categories, but its shop may.
  if (Contains(address, k1688Factory)) return CategoryShop{address, Fetch1688Categories, true};
  if (!NamesShop(address)) return std::nullopt;
  const Text home = ShopHome(address);
  if (IsOnTmall(address)) return CategoryShop{home, FetchTmallCategories};
  if (IsOnTaobao(address)) {
    return CategoryShop{home, FetchTaobaoCategories, LeadsToShop(address)};
  }
  if (IsOnJd(address)) return CategoryShop{home, FetchJdCategories};
  if (IsOn1688(address)) return CategoryShop{home, Fetch1688Categories};
  return std::nullopt;
}

void CollectCategoryLinks(LinkRun& run, const CategoryWish& wish) {
  std::unordered_set<Text> skus;
  size_t left = wish.categories.size();
  for (const auto& [cell, folder] : wish.categories) {
    // JD's walk never asks the user, so its next category is worth a try.
    if (run.shutOut() && !IsOnJd(run.address())) {
      return run.Remark("其余 " + NumberText(left) + " 个分类未获取。");
    }
    --left;
    run.Mark(folder);
    Pause(wish.pause() + std::chrono::milliseconds(RandomInRange(1, 999)));
    const Text address = AddressToAsk(cell);
    if (IsOnTmall(address)) {
      WalkTmallCategory(run, address);
    } else if (IsOnTaobao(address)) {
      WalkTaobaoCategory(run, address);
    } else if (IsOn1688(address)) {
      const Text name = After(cell, kNamedCategory);
      Walk1688Category(run, name.empty() ? address : address + kNamedCategory + name, wish.pause);
    } else if (IsOnJd(address)) {
      WalkJdCategory(run, address, wish.filtersSkus ? &skus : nullptr);
    } else if (IsOnAliExpress(address) && StartsWith(GetUrlPath(address), "/store/")) {
      WalkAliExpressGroup(run, address);
    } else {
      run.Fail(Trouble::kNotRecognised);
    }
  }
}

}  // namespace vantorel

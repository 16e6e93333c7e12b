// 淘宝, 极有家 and 天猫: the way to a first page of the shop, and the two readers of its search.
#include "collectors/link_cuts.h"
#include "collectors/shop_pages.h"
#include "collectors/shops/shops.h"
#include "toolkit/search.h"

namespace vantorel {
namespace {

constexpr TextView kNextPage = ">下一页</a>";
constexpr int kTriesToRender = 10;

// A page of the shop with the marker, if one can be had without a login: the one in the window's
// own browser, else that of a plain read. Also a page that tells why no login helps.
std::optional<Page> OpenShopPage(const LinkRun& run, TextView marker) {
  Page page{.text = run.wish().shownPage};
  if (Contains(page.text, marker, Letters::kAnyCase)) return page;
  page = ReadUntil("", run.address(), {.encoding = Encoding::kDetected, .tries = 2});
  const bool isAnswer = Contains(page.text, marker, Letters::kAnyCase) || IsShopOutOfReach(page);
  return isAnswer ? std::optional(page) : std::nullopt;
}

// False when the page neither has a list that can be had without a browser nor tells why there is
// none.
bool RouteShopPage(LinkRun& run, const Page& page) {
  if (Contains(page.text, "sellerId=", Letters::kAnyCase) && CollectShopItemsBySellerId(run, page))
    return true;
  if (Contains(page.text, "?mid=w")) {
    CollectShopItemsByAsyncSearch(run, page);
  } else if (!ElementText(page.text, "page-info").empty()) {
    CollectShopItemsBySearchPage(run, page);
  } else if (IsShopOutOfReach(page)) {
    run.Fail(page);
  } else {
    return false;
  }
  return true;
}

Page ReadSearchPage(const LinkRun& run, const Text& pageField) {
  return ReadTaobaoPage(run.address() + "/search.htm?orderType=" + run.Sort(kTaobaoSorts) + "&" +
                        pageField);
}

// Another module of the page may have failed beside a list that is there.
bool IsNotRendered(const Page& page) {
  return Contains(page.text, kRenderError) && !Contains(page.text, kNextPage);
}

// Without the items that are recommended around the list.
Links ListedItems(const Text& page) {
  // Taobao has "next page" above the list and below it, Tmall below it only.
  const Links listed =
      TaobaoLinks(Contains(page, kTmallPageBar) ? TmallList(page) : Piece(page, kNextPage));
  return listed.empty() ? TaobaoLinks(page) : listed;
}

}  // namespace

void CollectTaobaoShop(LinkRun& run) {
  if (const auto page = OpenShopPage(run, "sellerId="); page && RouteShopPage(run, *page)) return;
  const Text search = run.address() + "/search.htm?orderType=" + run.Sort(kTaobaoSorts);
  if (const auto page = WalkTaobaoCards(run, search); page && !RouteShopPage(run, *page))
    run.Fail(*page);
}

void CollectTmallShop(LinkRun& run) {
  if (const auto page = OpenShopPage(run, "sellerId"); page && RouteShopPage(run, *page)) return;
  const auto page = WalkTaobaoCards(run, run.address() + "/search.htm?search=y");
  if (page) IsShopOutOfReach(*page) ? run.Fail(*page) : WalkTaobaoShop(run, *page);
}

void CollectShopItemsByAsyncSearch(LinkRun& run, const Page& shopPage) {
  const Text widget = UpTo(Piece(shopPage.text, "?mid=w", "&"), "\"");
  const auto address = [&](const Text& pageField) {
    return run.address() +
           "/i/asynSearch.htm?path=/search.htm&search=y&orderType=" + run.Sort(kTaobaoSorts) + "&" +
           pageField + "&mid=w" + widget;
  };
  PageField field("pageNum", "pageNo");
  const auto read = [&](int number) {
    Page page = number == 1
                    ? ReadTaobaoPage(address("pageNo=1"))
                    : ReadTaobaoPage(address(field.For(number)), {.check = WantedPage::kCaptcha});
    for (int tries = 1; number == 1 && tries < kTriesToRender && IsNotRendered(page); ++tries) {
      page = ReadTaobaoPage(address("pageNo=1"));
    }
    if (IsNotRendered(page)) page = ReadSearchPage(run, field.For(number));
    field.Learn(page);
    return page;
  };
  run.Walk({.read = read,
            .links = ListedItems,
            .sign = IsShopList,
            .total = ShopPageTotal,
            .asksUser = true});
}

void CollectShopItemsBySearchPage(LinkRun& run, const Page& shopPage) {
  PageField field("pageNo", "pageNum");
  field.Learn(shopPage);
  const auto read = [&](int number) {
    const Page page = ReadSearchPage(run, field.For(number));
    field.Learn(page);
    return page;
  };
  run.Walk({.read = read,
            .links = TaobaoLinks,
            .sign = IsShopList,
            .total = [&](const Text&) { return ShopPageTotal(shopPage.text); },
            .asksUser = true});
}

}  // namespace vantorel

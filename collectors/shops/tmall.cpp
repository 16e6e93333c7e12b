// 天猫 and 天猫国际: the pages of a shop's list widget, or its plain search pages.
#include "collectors/link_cuts.h"
#include "collectors/shop_pages.h"
#include "collectors/shops/shops.h"
#include "toolkit/search.h"

namespace vantorel {
namespace {

Listing TmallListing(const LinkRun& run, std::function<Page(int number)> read) {
  return {.read = std::move(read),
          .links = [&](const Text& page) { return TmallLinks(page, ItemStemAt(run.address())); },
          .sign = IsShopList,
          .total = ShopPageTotal,
          .asksUser = true};
}

Page ReadSearchPage(const LinkRun& run, int number) {
  return ReadTaobaoPage(run.address() + "/search.htm?search=y&pageNo=" + NumberText(number) +
                        "&orderType=" + run.Sort(kTmallSorts));
}

// For a shop whose widget cannot be drawn. The category page tells how many pages there are.
void WalkSearchPages(LinkRun& run, Page category) {
  const Text login = Piece(category.text, "window.location.href='", "'");
  if (ElementText(category.text, kTmallPageBar).empty() && !login.empty()) {
    category = BrowserPage(WantedPage::kTaobaoShop,
                           {.url = run.address() + "/search.htm?search=y", .check = login});
  }
  if (ElementText(category.text, kTmallPageBar).empty()) {
    return run.Fail(login.empty() ? WhyNoListOn(category) : Trouble::kLoginNeeded,
                    "网络超时，请清除COOKIES后重试！");
  }
  Listing listing = TmallListing(run, [&](int number) { return ReadSearchPage(run, number); });
  listing.total = [&](const Text&) { return ShopPageTotal(category.text); };
  run.Walk(listing);
}

}  // namespace

void WalkTaobaoShop(LinkRun& run, const Page& shopPage) {
  const Page category =
      Contains(shopPage.text, kShopWidget)
          ? shopPage
          : ReadUntil(kShopWidget, run.address() + "/category.htm?scene=taobao_shop",
                      {.encoding = Encoding::kDetected, .tries = 3});
  if (category.failed()) return run.Fail(category);

  const Text text = Remove(category.text, "\"");
  Text module = Piece(text, "/i/asynSearch.htm?mid=w-", "-0");
  if (module.empty()) module = UpTo(Piece(text, kShopWidget, ">"), " ");
  const Text wid = "&wid=" + GetTextBetween(text, "wid=", "&");
  Listing listing = TmallListing(run, [&](int number) {
    return ReadTaobaoPage(run.address() + "/i/asynSearch.htm?mid=w-" + module + "-0" + wid +
                          "&pageNo=" + NumberText(number) + "&wid=" + wid +
                          "&orderType=" + run.Sort(kTmallSorts) + "&path=/search.htm&search=y");
  });
  listing.first = listing.read(1);
  if (Contains(listing.first->text, kRenderError)) return WalkSearchPages(run, category);
  run.Walk(listing);
}

void WalkTmallHkShop(LinkRun& run) {
  Listing listing = TmallListing(run, [&](int number) { return ReadSearchPage(run, number); });
  listing.first =
      ReadUntil("<div class=\"J_TItems\">",
                run.address() + "/search.htm?search=y&orderType=" + run.Sort(kTmallSorts),
                {.encoding = Encoding::kDetected, .tries = 2});
  // A shop that shows its list only after a login is collected like those of tmall.com.
  if (listing.first->failed()) return CollectTmallShop(run);
  run.Walk(listing);
}

}  // namespace vantorel

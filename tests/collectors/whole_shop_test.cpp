#include <gmock/gmock.h>

#include <atomic>

#include "collectors/shop_address.h"
#include "collectors/shops/shops.h"
#include "collectors/whole_shop_window.h"
#include "tests/support/batch/started_batch.h"
#include "tests/support/ui.h"
#include "toolkit/search.h"

namespace vantorel {
namespace {

using namespace std::chrono_literals;

TEST(ShopAt, GivesEachAddressItsFormAndItsWalker) {
  const struct {
    TextView typed, address;
    void (*walk)(LinkRun&);
  } cases[] = {
      {" HTTPS://Red.taobao.com/search.htm?from=a.tmall.com ", "http://red.taobao.com",
       CollectTaobaoShop},
      {"红店 https://red.taobao.com/ 好看 20", "http://red.taobao.com", CollectTaobaoShop},
      {"mytmall.taobao.com?next=http://a.com", "http://mytmall.taobao.com", CollectTaobaoShop},
      {"red.jd.com/view.html", "http://red.jd.com", WalkJdShop},
      {"mall.jd.hk/index-7.html?a=1/b", "http://mall.jd.hk/index-7.html?a=1", WalkJdShop},
      {"ru.aliexpress.com/store/55/", "http://www.aliexpress.com/store/55", WalkAliExpressStore},
      {"aliexpress.com/store/55/search/2.html", "http://www.aliexpress.com/store/55",
       WalkAliExpressStore},
      {"aliexpress.com/store/top-rated-products/55.html?a=1", "http://www.aliexpress.com/store/55",
       WalkAliExpressStore},
      {"aliexpress.com/store/group/Bags/55_7.html",
       "http://aliexpress.com/store/group/Bags/55_7.html", CollectAliExpressGroup},
      {"items.taobao.com/?keyword=item", "http://items.taobao.com", CollectTaobaoShop},
      {"red.m.tmall.hk/?x=7", "http://red.tmall.hk", WalkTmallHkShop},
      {"list.vip.com/123", "http://list.vip.com/123", WalkVipStore},
      {"shop.m.jd.com/shop/home?venderId=8&shopId=7", "http://mall.jd.com/index-7.html",
       WalkJdShop},
      {"mall.jd.com/view_search-3-7-99-1-20-1.html",
       "http://mall.jd.com/view_search-3-7-99-1-20-1.html", WalkJdShop},
      {"winport.m.1688.com/page/index.html?memberId=b2b-7a&x=8",
       "http://sale.1688.com/factory/card.html?memberId=b2b-7a", Collect1688ShopOfferLinks},
      {"m.1688.com/winport/b2b-7a.html", "http://sale.1688.com/factory/card.html?memberId=b2b-7a",
       Collect1688ShopOfferLinks},
      {"store.taobao.com/shop/view_shop.htm?x=8&shop_id=7", "http://shop7.taobao.com",
       CollectTaobaoShop},
      {"m.1688.com/winport/company/b2b-7a.html?offerId=8",
       "http://sale.1688.com/factory/card.html?memberId=b2b-7a", Collect1688ShopOfferLinks},
      {"shop.m.taobao.com/shop/shop_index.htm?user_id=7&item_id=8",
       "http://shop.m.taobao.com/shop/shop_index.htm?user_id=7&item_id=8", CollectTaobaoShop},
      {"ebay.tmall.com", "http://ebay.tmall.com", CollectTmallShop},
      {"aliexpress.ru/store/55?spm=a", "http://www.aliexpress.com/store/55", WalkAliExpressStore},
      {"m.aliexpress.com/store/v3/home.html?shopId=55&sellerId=8",
       "http://www.aliexpress.com/store/55", WalkAliExpressStore},
      {"m.aliexpress.com/store/storeHome.htm?sellerAdminSeq=8"},
      {"www.taobao.com/markets/red"},
      {"s.1688.com/selloffer/offer_search.htm?keywords=red"},
      {"www.aliexpress.com/category/1.html"},
      {"pages.tmall.com/wow/red"},
      {"item.jd.com/1.html"},
      {"detail.1688.com/offer/1.html"},
      {"a.com/red.1688.com"},
  };
  for (const auto& c : cases) {
    const Shop shop = ShopAt(WithHttp(c.typed)).value_or(Shop{});
    EXPECT_EQ(shop.address, c.address);
    EXPECT_EQ(shop.walk, c.walk) << c.address;
  }
}

// A shop of three pages. The second one, and a batch's picture, come only when the test says so.
class WholeShop : public StartedBatch {
 protected:
  WholeShop() {
    web.AnswerFirstWith([this](const HttpRequest& request) -> std::optional<HttpReply> {
      const Text index = Piece(request.url, "fromIndex=", "&");
      if (index == "200") Hold(page);
      if (Contains(request.url, "held.jpg")) Hold(picture);
      if (index.empty()) return std::nullopt;
      return PageReply("{\"pageCount\":3,\"products\":[1" + index + "]}");
    });
    Open();
  }

  struct Gate {
    std::atomic<bool> reached, open;
  };
  static void Hold(Gate& gate) {
    for (gate.reached = true; !gate.open;) Pause(5ms);
  }
  void CollectUpToTheGate() {
    shop.Open();
    shop.滑块条1.SetPosition(1);
    TypeAnew(shop.编辑框1, "list.vip.com/5.html");
    Click(shop.按钮1);
    ASSERT_TRUE(WaitUntil([&] { return page.reached.load(); }));
  }

  Gate page, picture;
  WholeShopLinksWindow& shop = TheWindow<WholeShopLinksWindow>();
};

TEST_F(WholeShop, GoesOnWhenABatchBesideItIsStopped) {
  Start("http://a.com/held.jpg\r\nhttp://a.com/2.jpg");
  ASSERT_TRUE(WaitUntil([&] { return picture.reached.load(); }));
  CollectUpToTheGate();
  Click(window.按钮2);
  picture.open = true;
  WaitForEnd();
  EXPECT_THAT(Saved(), testing::Not(testing::HasSubstr("a.com/2.jpg")));
  EXPECT_EQ(shop.标签4.text(), "共获得 1 个宝贝链接！");
  EXPECT_FALSE(shop.按钮2.enabled());

  page.open = true;
  ASSERT_TRUE(WaitUntil([&] { return shop.按钮2.enabled(); }));
  EXPECT_EQ(shop.标签4.text(), "共获得 3 个宝贝链接！");
  shop.Close();
}

TEST_F(WholeShop, ClosingItEndsItsWalkAndNotTheBatch) {
  Start("http://a.com/held.jpg\r\nhttp://a.com/2.jpg");
  ASSERT_TRUE(WaitUntil([&] { return picture.reached.load(); }));
  CollectUpToTheGate();
  AskToClose(shop);
  shop.Open();
  page.open = picture.open = true;
  WaitForEnd();
  EXPECT_THAT(Saved(), testing::AllOf(testing::HasSubstr("a.com/held.jpg"),
                                      testing::HasSubstr("a.com/2.jpg")));
  EXPECT_THAT(web.requests(), testing::Not(testing::Contains(testing::HasSubstr("fromIndex=400"))));
  EXPECT_EQ(shop.编辑框2.text() + shop.标签4.text(), "");
  EXPECT_TRUE(shop.按钮1.enabled());
  shop.Close();
}

TEST_F(WholeShop, ThePageInItsOwnBrowserServesThatShopAndNoOther) {
  HttpReply login = PageReply("", 302);
  login.headers = "HTTP/1.1 302 Found\r\nLocation: http://red.tmall.com/home\r\n";
  web.On("https://login.tmall.com/?redirectURL=*", login);
  web.On("http://red.tmall.com/home", PageReply("<a href='/?sellerId=1'>店</a>"));
  web.On("http://blue.tmall.com", PageReply("<a href='/?sellerId=2'>店</a>"));
  web.On("https://red.m.tmall.com/*?suid=1&*", PageReply("{\"item_id\":11}"));
  web.On("https://blue.m.tmall.com/*?suid=2&*", PageReply("{\"item_id\":22}"));
  shop.Open();
  TypeAnew(shop.编辑框1, "http://red.tmall.com/home");
  Click(shop.按钮4);
  BrowserView& browser = shop.超文本浏览框1;
  ASSERT_TRUE(WaitUntil([&] { return browser.loaded() && EndsWith(browser.url(), "/home"); }));
  for (const TextView address : {"red.tmall.com", "blue.tmall.com"}) {
    TypeAnew(shop.编辑框1, address);
    Click(shop.按钮1);
    ASSERT_TRUE(WaitUntil([&] { return shop.按钮1.enabled(); }));
  }
  EXPECT_EQ(shop.编辑框2.text(),
            "https://item.taobao.com/item.htm?id=11\r\nhttps://item.taobao.com/item.htm?id=22\r\n");
  shop.Close();
}

}  // namespace
}  // namespace vantorel

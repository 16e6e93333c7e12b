// What an item's link and page tell of it.
#include <gtest/gtest.h>

#include "sites/taobao/item_names.h"
#include "sites/taobao/listing_table.h"
#include "sites/taobao/main_video.h"

namespace vantorel {
namespace {

TEST(ItemLink, TellsTheNumber) {
  const std::pair<Text, Text> cases[] = {
      {"http://item.taobao.com/item.htm?spm=a.id=1&id=42&x=7", "42"},
      {"http://detail.1688.com/offer/42.html?x=7", "42"},
      {"http://www.aliexpress.com/item/Red-Dress/42.html", ""},
  };
  for (const auto& [link, id] : cases) EXPECT_EQ(ItemIdOf(link), id) << link;
}

TEST(ItemPage, TellsTitleShopAndNumber) {
  const struct {
    Text page, title, shop, number;
  } kRows[] = {
      {R"(<title>红裙-淘宝网</title><style>.shop-name-link { color: red }</style>
          <a class="shop-name-link" href="/">小红</a>
          <li title="A 7">货号:&nbsp;A 7</li><li>型号: M</li>)",
       "红裙", "小红", "A 7"},
      {R"(<title>冰箱-tmall.com天猫</title><a class="slogo-shopname" href="/"><strong>大冰</strong></a>
          <li>型号: BCD-2</li>)",
       "冰箱", "大冰", "BCD-2"},
      {R"(<title>布料 - 阿里巴巴</title>{"companyName":"布厂"}<td class="f">货号</td>
          <td class="v">b1</td>)",
       "布料", "布厂", "b1"},
      {R"(<title>Aliexpress.com : Buy Red Dress</title>
          <span>Model Number:</span><span title="x">R1</span>)",
       "Red Dress", "", "R1"},
      {"<title>布料尽在阿里巴巴</title>", "布料", "", ""},
      {"<title>空</title>货号 见描述", "空", "", ""},
  };
  for (const auto& row : kRows) {
    EXPECT_EQ(ItemTitleOn(row.page), row.title);
    EXPECT_EQ(ShopNameOn(row.page), row.shop);
    EXPECT_EQ(ItemNumberOn(row.page), row.number);
  }
}

TEST(ItemPage, TellsItsPriceInTheFirstPlaceThatHasOne) {
  EXPECT_EQ(ListingPriceOn(R"({"DefaultItemPrice":"0.00"}<em class="tb-rmb-num">12.50-15.80</em>)"),
            "12.50-15.80");
  EXPECT_EQ(ListingPriceOn(R"("price":"¥5"<b itemprop="price">面议</b>)"), "面议");
  EXPECT_EQ(ListingPriceOn(R"({"defaultItemPrice":"0"})"), "");
}

TEST(MainVideo, IsPlayedByItsNumberWhereItHasOne) {
  const Text kPlayed = "http://cloud.video.taobao.com/play/u/1/p/1/e/6/t/1/50096372.mp4";
  const struct {
    Text page, address;
  } kRows[] = {
      {R"({"videoId":"50096372","imgVedioUrl":"//v.com/1.mp4"})", kPlayed},
      {R"({"videoId":""}<div DATA-VID="50096372">)", kPlayed},
      {R"({"imgVedioUrl":"//v.com/play/50096372.mp4"})", kPlayed},
      {R"({"imgVedioUrl":"//v.com/play/abc.mp4"})", "//v.com/play/abc.mp4"},
      {R"({"videoId":50096372,"x":1})", kPlayed},
      {R"({"x":1,"videoId": "50096372"})", kPlayed},
      {R"({"videoId":null};x=1234;y=[1,2])", ""},
      {"<video>", ""},
  };
  for (const auto& row : kRows) EXPECT_EQ(MainVideoAddress(row.page), row.address) << row.page;
}

}  // namespace
}  // namespace vantorel

// Links that no other site takes.
#include "sites/site_table.h"
#include "sites/taobao/download_item.h"
#include "tests/support/batch/started_batch.h"

namespace vantorel {
namespace {

class Routes : public StartedBatch {};

TEST_F(Routes, OfAliExpressFollowTheMode) {
  const auto route = [](Text link) { return std::pair(RouteLink(link).scrape, link); };
  const Text kItem = "http://www.aliexpress.com/item/32801234567.html?spm=1";
  const Text kTitled = "http://www.aliexpress.com/item/Red-Dress/32801234567.html";
  const Text kOfStore = "http://www.aliexpress.com/store/product/Red/12_32801234567.html";

  Open();
  window.新模式.SetChecked(true);
  window.旧模式.SetChecked(false);
  EXPECT_NE(route(kItem).first, DownloadAlibabaFamilyItem);
  EXPECT_EQ(route(kTitled), std::pair(Scraper(DownloadAlibabaFamilyItem), kTitled));
  EXPECT_EQ(route(kOfStore), std::pair(Scraper(DownloadAlibabaFamilyItem), kOfStore));

  window.旧模式.SetChecked(true);
  for (const Text& link : {kItem, kTitled, kOfStore}) {
    EXPECT_TRUE(route(link).second.ends_with("-Chemise/32801234567.html")) << link;
  }
}

TEST_F(Routes, LeaveAlbumsToTheirTool) {
  Open();
  Download("http://shop.x.yupoo.com/albums/1");
  ASSERT_EQ(said.size(), 1u);
  EXPECT_EQ(said[0], "http://shop.x.yupoo.com/albums/1\r\n这是又拍相册，请用又拍相册下图功能！");
}

}  // namespace
}  // namespace vantorel

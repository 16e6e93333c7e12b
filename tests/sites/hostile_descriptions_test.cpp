/*
 * Downloads one JD item whose style sheet holds a huge picture address shared by many blocks, and
 * checks that the saved description stays small.
 */
#include <gtest/gtest.h>

#include "platform/disk.h"
#include "tests/support/batch/started_batch.h"
#include "toolkit/search.h"

namespace vantorel {
namespace {

TEST_F(StartedBatch, AHugeBackgroundAddressAtJdIsNotCopiedIntoEveryBlock) {
  const Text page = R"(<title>裙-京东</title><script>var pageConfig = { product: { skuid: 100,
      imageList: ["jfs/m.jpg"], desc: '//cd.jd.com/description/channel?skuId=100' } };</script>)";
  Text html = "<style>.A{background:url(//img30.360buyimg.com/sku/jfs/a.jpg)}";
  // One rule with an address of over 5000 characters applies to the hundred blocks below.
  html += ".B{background:url(//img30.360buyimg.com/sku/jfs/" + Text(5000, 'b') + ".jpg)}</style>";
  html += "<div class='A'></div>";
  for (int i = 0; i < 100; ++i) html += "<div class='B'></div>";
  web.AnswerFirstWith([&](const HttpRequest& request) {
    if (Contains(request.url, "cd.jd.com")) return PageReply(R"({"content":")" + html + "\"}");
    return Contains(request.url, "item.jd.com") ? PageReply(page) : PictureReply(request.url);
  });
  Open("xx13=是\r\nxx24=是\r\n文件夹标题=商品标题\r\n下载手机详情=否\r\n导出CSV数据包=否");
  Download("https://item.jd.com/100.html");

  const Text remote = TextOfBytes(ReadFile(saveFolder + "\\裙\\细节图\\远程详情页.html"));
  // The short address must still be filled in, so dropping background pictures altogether would
  // fail.
  EXPECT_TRUE(Contains(remote, "jfs/a.jpg"));
  // The source has about 7,000 characters, so the limit is near 14,000; a copy in each block would
  // need over 500,000.
  EXPECT_LT(remote.size(), 2 * html.size());
}

}  // namespace
}  // namespace vantorel

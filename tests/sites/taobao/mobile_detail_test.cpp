// The description for phones where only Taobao's interface tells it.
#include "tests/support/batch/started_batch.h"
#include "toolkit/search.h"

namespace vantorel {
namespace {

class MobileDetail : public StartedBatch {};

TEST_F(MobileDetail, ComesFromTheInterfaceWhenThePageHasNone) {
  web.On("http://item.taobao.com/item.htm?id=523456789012",
         PageReply(R"(<meta charset="utf-8"><title>红裙</title>
      <ul id="J_UlThumb"><img src="//a.com/m.jpg"></ul>)"));
  web.On("https://detail.m.tmall.com/item.htm?id=523456789012", PageReply("<html></html>"));
  int asked = 0;
  web.AnswerFirstWith([&](const HttpRequest& request) -> std::optional<HttpReply> {
    if (!Contains(request.url, "mtop.taobao.detail.getdesc")) return {};
    EXPECT_TRUE(Contains(request.url, "%22id%22%3A%22523456789012%22")) << request.url;
    if (++asked == 1) return PageReply("", 502);
    return PageReply(
        R"(mtopjsonp1({"pages" : [ "<txt>\"红\"</txt>", "<img size=620x9>//a.com/1.jpg</img>",)"
        R"("<img size=620x9>https://a.com/2.gif</img>"],"x":1}))");
  });
  Open("下载主图=否\r\n下载细节图=否\r\n智能分类保存=否\r\nxx19=是\r\n");
  Download("http://item.taobao.com/item.htm?id=523456789012");
  EXPECT_EQ(Saved(),
            Text(R"(523456789012_Vantorel_红裙\手机详情页_01_523456789012.jpg = http://a.com/1.jpg
523456789012_Vantorel_红裙\手机详情页_02_523456789012.gif = http://a.com/2.gif
)"));
  EXPECT_EQ(asked, 2);
}

TEST_F(MobileDetail, IsAskedForOnceWhereTheSiteRefuses) {
  web.On("http://item.taobao.com/item.htm?id=5", PageReply(R"(<title>Dress</title>
      <ul id="J_UlThumb"><img src="//a.com/m.jpg"></ul>)"));
  int asked = 0;
  web.AnswerFirstWith([&](const HttpRequest& request) -> std::optional<HttpReply> {
    if (!ContainsAny(request.url, {"detail.m.tmall.com", "api.m.taobao.com"})) return {};
    ++asked;
    if (Contains(request.url, "tmall")) return PageReply("<title>login</title>", 403);
    return PageReply(R"(mtopjsonp1({"ret":["FAIL_SYS_USER_VALIDATE::x"],"data":[]}))");
  });
  Open("下载细节图=否\r\n下载手机详情=是\r\n导出CSV数据包=否\r\n");
  Download("http://item.taobao.com/item.htm?id=5");
  EXPECT_EQ(asked, 2);
  EXPECT_TRUE(Contains(window.标签1.text(), "1 个商品缺少手机详情")) << window.标签1.text();
}

}  // namespace
}  // namespace vantorel

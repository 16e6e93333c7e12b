// Descriptions that come again into the old folder, late or not at all.
#include <algorithm>

#include "platform/disk.h"
#include "tests/support/batch/started_batch.h"
#include "toolkit/search.h"

namespace vantorel {
namespace {

class DescriptionAgain : public StartedBatch {};

TEST_F(DescriptionAgain, SavesWhatWasMissingAndKeepsTheLocalPage) {
  const Text link = "http://item.taobao.com/item.htm?id=1", picture = "http://a.com/late.jpg";
  web.On(link, PageReply(R"(<meta charset="utf-8"><title>红裙</title>
      {"tfsUrl":"//a.com/desc"}<!-- begin:自定义代码 -->欢迎光临<!-- end:自定义代码 -->)"));
  const HttpReply description =
      PageReply(R"(<img src="//a.com/1.jpg"><img src="//a.com/late.jpg">)");
  for (const HttpReply& reply : {description, description, PageReply("", 404)}) {
    web.On("http://a.com/desc", reply);
  }
  web.On(picture, PageReply("", 404));
  web.On(picture, PictureReply(picture));
  Open("xx13=是\r\nxx23=是\r\n下载主图=否\r\n下载手机详情=否\r\n导出CSV数据包=否\r\n");

  Download(link);
  EXPECT_EQ(Saved(), Text(R"(1_Vantorel_红裙\细节图\A0.jpg = http://a.com/1.jpg
1_Vantorel_红裙\细节图\详情.html
  <meta charset="gbk">
  <img src="file:///1_Vantorel_红裙\细节图\A0.jpg"><img src="http://a.com/late.jpg">
)"));
  Download(link);
  const Text whole = R"(1_Vantorel_红裙\细节图\A0.jpg = http://a.com/1.jpg
1_Vantorel_红裙\细节图\A1.jpg = http://a.com/late.jpg
1_Vantorel_红裙\细节图\详情.html
  <meta charset="gbk">
  <img src="file:///1_Vantorel_红裙\细节图\A0.jpg"><img src="file:///1_Vantorel_红裙\细节图\A1.jpg">
)";
  EXPECT_EQ(Saved(), whole);
  Download(link);
  EXPECT_EQ(Saved(), whole) << "the description didn't come again";
  EXPECT_EQ(std::ranges::count(web.requests(), Text("http://a.com/1.jpg")), 1);
}

TEST_F(DescriptionAgain, StaysInTheDataPackWhenItDoesNotCome) {
  const Text link = "http://item.taobao.com/item.htm?id=1";
  web.On(link, PageReply(R"(<meta charset="utf-8"><title>红裙</title>{"tfsUrl":"//a.com/desc"}
      <ul id="J_UlThumb"><li><img data-src="//a.com/m.jpg"></li></ul>)"));
  web.On("http://a.com/desc", PageReply("var desc='<p>cotton</p>';"));
  web.On("http://a.com/desc", PageReply("", 503));
  Open("xx13=是\r\nxx23=是\r\n独立包=是\r\n复合包=否\r\n下载手机详情=否\r\n");
  Download(link);
  const Text saved = Saved();
  EXPECT_TRUE(Contains(saved, "\"NOW\",\"<p>cotton</p>\"")) << saved;
  Download(link);
  EXPECT_EQ(Saved(), saved);
}

TEST_F(DescriptionAgain, LosesItsScriptsInTheLocalPageAlone) {
  const Text link = "http://item.taobao.com/item.htm?id=1", html = "<b onclick=go()>cotton</b>";
  web.On(link, PageReply(R"(<meta charset="utf-8"><title>红裙</title>{"tfsUrl":"//a.com/desc"}
      <ul id="J_UlThumb"><li><img data-src="//a.com/m.jpg"></li></ul>)"));
  web.On("http://a.com/desc", PageReply("var desc='" + html + "';"));
  Open("xx13=是\r\nxx23=是\r\nxx24=是\r\n独立包=是\r\n复合包=否\r\n下载手机详情=否\r\n");
  Download(link);
  const Text local = TextOfBytes(ReadFile(saveFolder + "\\1_Vantorel_红裙\\细节图\\详情.html"));
  EXPECT_TRUE(Contains(UpTo(local, "<b>cotton</b>"), "script-src 'none'")) << local;
  EXPECT_FALSE(Contains(local, "onclick")) << local;
  EXPECT_EQ(CountOccurrences(Saved(), html), 2u) << "the remote page and the pack:\n" << Saved();
}

TEST_F(DescriptionAgain, IsNotMissedWhereTheSellerHasWrittenNone) {
  const Text link = "http://item.taobao.com/item.htm?id=1";
  web.On(link, PageReply(R"(<meta charset="utf-8"><title>红裙</title>{"tfsUrl":"//a.com/desc"}
      <ul id="J_UlThumb"><li><img data-src="//a.com/m.jpg"></li></ul>)"));
  web.On("http://a.com/desc", PageReply("var desc='';"));
  Open();
  Download(link);
  EXPECT_EQ(window.标签1.text(), "（1/1）全部下载完毕！");
}

// They gave their numbers to the pictures behind them, which must not show up in their place.
TEST_F(DescriptionAgain, TellsFilteredPicturesFromOthers) {
  const Text link = "http://item.taobao.com/item.htm?id=1";
  web.On(link, PageReply(R"(<meta charset="utf-8"><title>红裙</title>{"tfsUrl":"//a.com/desc"}
      <ul id="J_UlThumb"><li><img data-src="//a.com/m.jpg"></li></ul>)"));
  web.On("http://a.com/desc", PageReply(R"(<img src="//a.com/1.jpg"><img src="//a.com/1again.jpg">
<img src="//a.com/line.jpg"><img src="//a.com/2.jpg">
<img src="//a.com/3.jpg">)"));
  web.On("http://a.com/1again.jpg", PictureReply("http://a.com/1.jpg"));
  web.On("http://a.com/line.jpg", PictureReply("http://a.com/line.jpg", 300, 2));
  web.On("http://a.com/2.jpg", PictureReply("http://a.com/2.jpg"));
  web.On("http://a.com/2.jpg", PageReply("", 404));
  Open(
      "xx13=是\r\nxx23=是\r\nxx35=是\r\nnl35=5\r\n过滤重复=是\r\n下载主图=否\r\n下载手机详情=否\r\n"
      "导出CSV数据包=否\r\n");

  const Text saved = R"(1_Vantorel_红裙\细节图\A0.jpg = http://a.com/1.jpg
1_Vantorel_红裙\细节图\A1.jpg = http://a.com/2.jpg
1_Vantorel_红裙\细节图\A2.jpg = http://a.com/3.jpg
1_Vantorel_红裙\细节图\详情.html
  <meta charset="gbk">
  <img src="file:///1_Vantorel_红裙\细节图\A0.jpg"><img src="file:///1_Vantorel_红裙\细节图\A0.jpg">
  <img src="http://a.com/line.jpg"><img src="file:///1_Vantorel_红裙\细节图\A1.jpg">
  <img src="file:///1_Vantorel_红裙\细节图\A2.jpg">
)";
  Download(link);
  EXPECT_EQ(Saved(), saved);
  Download(link);
  EXPECT_EQ(Saved(), saved) << "a picture that is on disk need not come again";
}

}  // namespace
}  // namespace vantorel

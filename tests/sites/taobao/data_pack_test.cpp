#include "shell/maker.h"
#include "tests/support/batch/started_batch.h"
#include "toolkit/search.h"

namespace vantorel {
namespace {

class DataPack : public StartedBatch {};

TEST_F(DataPack, NamesPropertiesByTheCodesThatTheServiceKnows) {
  const Text link = "http://item.taobao.com/item.htm?id=1", codes = "http://maker.com/codes";
  web.On(
      link,
      PageReply(
          R"(<meta charset="utf-8"><title>红裙</title>cid%5f5&descUrl<input name="region" value="">
      <ul id="J_UlThumb"><li><img data-src="//a.com/m.jpg"></li></ul>
      <ul class="attributes-list"><li title="">材质: 棉</li><li title="">款式: 长</li><li title="">风格: 新</li></ul>)"));
  web.On(codes + "?cid=5&name=%E6%9D%90%E8%B4%A8&value=%E6%A3%89", PageReply("20021:28383\r\n"));
  web.On(codes + "?cid=5&name=%E6%AC%BE%E5%BC%8F&value=%E9%95%BF", PageReply("<p>1:2</p>"));
  web.On(codes + "?cid=5&name=%E9%A3%8E%E6%A0%BC&value=%E6%96%B0", PageReply("1:2;\"3:4"));
  g_maker.propertyCodes = codes;
  Open("下载手机详情=否\r\n类目属性=是\r\n");
  Download(link);
  g_maker.propertyCodes = "";
  EXPECT_TRUE(Contains(Saved(), "\"NOW\",\"\",\"20021:28383;\",")) << Saved();
}

TEST_F(DataPack, HasThePlaceAndEveryColourOfTodaysPages) {
  const Text link = "http://item.taobao.com/item.htm?id=1";
  web.On(link, PageReply(R"(<meta charset="utf-8"><title>红裙</title><script>
      var a = window.__ICE_APP_CONTEXT__;var b = {"loaderData":{"home":{"data":{"res":{
      "item":{"title":"红裙","images":["//a.com/m.jpg"]},
      "componentsVO":{"deliveryVO":{"deliveryFromAddr":"广东深圳"}},
      "skuBase":{"props":[{"pid":"1","name":"颜色","values":[{"vid":"4","name":"蓝&amp;白"},
      {"vid":"5","name":"红","image":"//a.com/s.jpg"}]}]}}}}}};</script>
      <div id="imageTextInfo-content"><img src="//a.com/d.jpg"></div>)"));
  Open("下载手机详情=否\r\n");
  Download(link);
  const Text saved = Saved();
  EXPECT_TRUE(Contains(saved, "\"广东\",\"深圳\"")) << saved;
  EXPECT_TRUE(Contains(saved, "\"1:4:蓝&白;1:5:红;\"")) << saved;
}

TEST_F(DataPack, GoesWithoutThePlaceThatASiteRefuses) {
  const Text link = "http://detail.tmall.com/item.htm?id=1";
  web.On(link, PageReply(R"(<meta charset="utf-8"><title>冰箱</title>{"descUrl":"//a.com/desc"}
      <ul id="J_UlThumb"><li><img data-src="//a.com/m.jpg"></li></ul>)"));
  web.On("http://a.com/desc", PageReply("var desc='<img src=\"//a.com/d.jpg\">';"));
  web.On("http://hws.m.taobao.com/cache/wdetail/5.0/?id=1&ttid=2013@taobao_h5_1.0.0",
         PageReply(R"({"ret":["FAIL_SYS_USER_VALIDATE::x"]})"));
  Open("下载手机详情=否\r\n");
  Download(link);
  EXPECT_TRUE(Contains(window.标签1.text(), "1 个商品的数据包缺少发货地")) << window.标签1.text();
}

}  // namespace
}  // namespace vantorel

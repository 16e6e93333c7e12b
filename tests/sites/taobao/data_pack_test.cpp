#include "shell/maker.h"
#include "tests/support/batch/started_batch.h"
#include "toolkit/search.h"

namespace vantorel {
namespace {

class DataPack : public StartedBatch {};

TEST_F(DataPack, NamesPropertiesByTheCodesThatTheServiceKnows) {
  const Text link = "http://item.taobao.com/item.htm?id=1", codes = "http://maker.com/codes";
  web.On(link,
         PageReply(R"(<meta charset="utf-8"><title>红裙</title>cid%5f5&descUrl region" value=""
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

}  // namespace
}  // namespace vantorel

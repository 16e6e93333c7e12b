#include "platform/disk.h"
#include "tests/support/batch/started_batch.h"
#include "toolkit/search.h"

namespace vantorel {
namespace {

class TaobaoTables : public StartedBatch, public testing::WithParamInterface<Text> {};

TEST_P(TaobaoTables, ThatCannotBeWrittenAreTold) {
  const Text link = "http://item.taobao.com/item.htm?id=1";
  web.On(link, PageReply(R"(<title>Dress</title><ul id="J_UlThumb"><img src="//a.com/1.jpg"></ul>
      propertyMemoMap: {"1:2":"Red"})"));
  Open("xx14=是\r\ndd10=是\r\n下载手机详情=否\r\n导出CSV数据包=否\r\n");
  web.AnswerFirstWith([&](const HttpRequest&) {
    // A folder takes the table's place, as soon as the batch has made its own.
    CreateFolder(saveFolder + "\\" + ListFolders(saveFolder).at(0) + "\\" + GetParam() + "\\");
    return std::nullopt;
  });
  Download(link);
  EXPECT_TRUE(Contains(window.标签1.text(), "文件无法保存")) << window.标签1.text();
}

INSTANTIATE_TEST_SUITE_P(Both, TaobaoTables, testing::Values("Vantorel.xls", "SKU记录.xls"));

}  // namespace
}  // namespace vantorel

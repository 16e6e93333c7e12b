#include "tests/support/batch/started_batch.h"

namespace vantorel {
namespace {

class Routes : public StartedBatch {};

TEST_F(Routes, LeaveAlbumsToTheirTool) {
  Open();
  Download("http://shop.x.yupoo.com/albums/1");
  ASSERT_EQ(said.size(), 1u);
  EXPECT_EQ(said[0], "http://shop.x.yupoo.com/albums/1\r\n这是又拍相册，请用又拍相册下图功能！");
}

}  // namespace
}  // namespace vantorel

#include "albums/qq/qq_space.h"
#include "tests/support/batch/started_batch.h"
#include "toolkit/encoding.h"
#include "tools/download_run.h"

namespace vantorel {
namespace {

using namespace std::string_literals;

using QqPhotos = StartedBatch;

TEST_F(QqPhotos, ALockInPlaceOfAPhotoIsNoFile) {
  const std::string gif =
      "GIF89a\x60\0\x60\0\x80\0\0\0\0\0\0\0\0,\0\0\0\0\x60\0\x60\0\0\x02\x01\x44\0;"s;
  web.On("http://m.qpic.cn/a", {.status = 200, .complete = true, .body = Bytes(gif)});
  web.On("http://m.qpic.cn/b", PictureReply("http://m.qpic.cn/b", 96, 96));
  Open();
  DownloadRun run;
  run.CommonFolder({"相册"}).Save({{"http://m.qpic.cn/a"}, {"http://m.qpic.cn/b"}},
                                  {.isStandIn = IsLockedQqPhoto});
  EXPECT_EQ(Saved(), "相册\\2.jpg = http://m.qpic.cn/b\n");
}

// The site cuts descriptions after so many bytes.
TEST_F(QqPhotos, ADescriptionThatEndsInHalfACharacterSpoilsNoName) {
  std::string page(GbkToUtf8(R"({"photoList":[{"name":"照片","url":"u","desc":"好看"}]})").raw());
  page.erase(page.size() - 5, 1);
  web.On("*/GetRoute?*", {.status = 404, .complete = true});
  web.On("*/cgi_list_photo?*", {.status = 200, .complete = true, .body = Bytes(page)});
  Open();
  const QqPhotoPage photos = ReadQqPhotoPage({.owner = "12345"}, "V1", 1);
  ASSERT_EQ(photos.photos.size(), 1u);
  EXPECT_EQ(photos.photos[0].name, "照片");
}

}  // namespace
}  // namespace vantorel

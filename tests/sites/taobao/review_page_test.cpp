#include "sites/taobao/review_page.h"

#include <gmock/gmock.h>

#include "batch/batch.h"
#include "platform/application.h"
#include "platform/worker.h"
#include "tests/support/batch/started_batch.h"
#include "toolkit/search.h"

namespace vantorel {
namespace {

TEST(ReviewPage, OfTmall) {
  EXPECT_EQ(ReviewPageAddress("http://detail.tmall.com/item.htm?id=7", "7", "520", 2, false),
            "https://rate.tmall.com/list_detail_rate.htm?itemId=7&sellerId=520&order=3"
            "&currentPage=2&picture=1");
  const std::vector<Review> reviews = ReviewsIn(
      R"(jsonp1({"rateDetail":{"paginator":{"items":2},"rateList":[{"appendComment":{"commentTime":"2019-03-08 01:02:03",
      "content":"还行","pics":["//img.alicdn.com/2.jpg"]},"auctionSku":"颜色:红","displayUserNick":"t**3",
      "pics":["//img.alicdn.com/1.jpg_400x400.jpg"],"rateContent":"<b>好</b>\n用","rateDate":"2019-03-05 15:47:09",
      "reply":"谢谢"},{"appendComment":"","pics":"","rateContent":"差","rateDate":"2019-03-06 08:00:00"}]}}))");
  ASSERT_EQ(reviews.size(), 2u);
  const Review& review = reviews[0];
  EXPECT_EQ(review.time + review.buyer + review.sku + review.comment,
            "2019-03-05 15:47:09t**3颜色:红好 用");
  EXPECT_EQ(review.laterTime + review.laterComment, "2019-03-08 01:02:03还行");
  EXPECT_THAT(review.pictures,
              testing::UnorderedElementsAre("//img.alicdn.com/1.jpg", "//img.alicdn.com/2.jpg"));
  EXPECT_EQ(reviews[1].comment + reviews[1].laterComment, "差");
}

TEST(ReviewPage, ThatIsALoginOrCutOffIsNone) {
  EXPECT_FALSE(IsReviewPage(R"({"rgv587_flag":"sm","url":"https://login.taobao.com"})"));
  EXPECT_FALSE(IsReviewPage(R"({"comments":[{"date":"2019","content":"cut o)"));
  EXPECT_TRUE(IsReviewPage(R"(({"maxPage":0,"comments":null}))"));
}

class Reviews : public StartedBatch {
 protected:
  // Downloads the item; its reviews come once the user has pressed stop.
  void StopAtReviews(TextView link, TextView host, const Text& reviews) {
    web.AnswerFirstWith([=, this](const HttpRequest& request) -> std::optional<HttpReply> {
      if (!Contains(request.url, host)) return {};
      ++pages;
      Answer<bool> pressed;
      PostToWindowThread([pressed]() mutable {
        StartBatchDownload();
        pressed.Give(true);
      });
      pressed.Wait(std::chrono::seconds(10));
      return PageReply(reviews);
    });
    Open(
        "下载主图=否\r\n下载细节图=否\r\n下载手机详情=否\r\n下载评论图=是\r\n"
        "删除已下载=是\r\n");
    Download(link);
  }

  int pages = 0;
};

TEST_F(Reviews, AreKeptWhenTheUserStopsTheBatchAndTheOthersToldAsMissing) {
  const Text link = "http://item.taobao.com/item.htm?id=7";
  web.On(link, PageReply(R"(<meta charset="utf-8"><title>红裙</title>
      <ul id="J_UlThumb"><img src="//a.com/m.jpg"></ul>)"));
  StopAtReviews(link, "rate.taobao.com",
                R"({"charset":"utf-8","comments":[{"date":"2019","content":"料子很好"},
                {"date":"2019","content":"好看的裙子"}]})");
  EXPECT_EQ(pages, 1);
  const Text saved = Saved();
  EXPECT_TRUE(Contains(saved, "评论内容.txt\n  2019（1_1）料子很好\n")) << saved;
  EXPECT_TRUE(Contains(saved, "评论表格7.xls")) << saved;
  EXPECT_TRUE(Contains(window.标签1.text(), "评论未下载到")) << window.标签1.text();
  EXPECT_TRUE(Contains(window.编辑框4.text(), link));
}

TEST_F(Reviews, AreWholeWhenTheUserStopsAtTheLastOne) {
  const Text link = "https://item.jd.com/7.html";
  web.On("http*://item.jd.com/7.html", PageReply(R"(<script>var pageConfig = { product: {
      skuid: 7, name: 'a', imageList: ["jfs/a.jpg"] } };</script>)"));
  StopAtReviews(link, "club.jd.com",
                R"({"maxPage":1,"comments":[{"creationTime":"2020","content":"料子很好"}]})");
  EXPECT_EQ(pages, 1);
  EXPECT_TRUE(Contains(window.标签1.text(), "已停止下载！")) << window.标签1.text();
  EXPECT_EQ(window.编辑框4.text(), "");
}

}  // namespace
}  // namespace vantorel

// What all fixtures rely on: a web and a comparison that notice what is wrong.
#include <gmock/gmock.h>

#include "browser/ask_browser.h"
#include "tests/support/batch/fixture.h"
#include "tests/support/ui.h"
#include "toolkit/gzip.h"
#include "toolkit/search.h"

namespace vantorel {
namespace {

using testing::ElementsAre;
using testing::StartsWith;

class Web : public StartedBatch {
 protected:
  Web() { LoadFixture(TEST_DATA, "made_up_web", web); }
};

TEST_F(Web, AnswersOnlyWhatIsAskedForAsDemanded) {
  const auto post = [](TextView body, const Text& referer) {
    return Fetch({.url = "http://a.com/list?t=123&v=1",
                  .method = "POST",
                  .headers = {"Referer: " + referer},
                  .body = BytesOfText(body),
                  .sendBody = true});
  };
  EXPECT_EQ(TextOfBytes(post("page=2", "http://a.com/").body), "second");
  const Bytes packed = post("page=1", "http://a.com/").body;
  EXPECT_NE(TextOfBytes(packed), "first");
  EXPECT_EQ(TextOfBytes(GzipCodec::Decompress(packed)), "first");
  EXPECT_EQ(SourceOf(Fetch({.url = "http://a.com/file/7"}).body), "http://a.com/file/7");
  EXPECT_THAT(web.unknown(), testing::IsEmpty());

  post("page=3", "http://a.com/");
  post("page=1", "http://b.com/");
  Fetch({.url = "http://a.com/list?t=123&v=2"});
  EXPECT_THAT(web.unknown(),
              ElementsAre(StartsWith("POST"), StartsWith("POST"), "http://a.com/list?t=123&v=2"));
}

TEST_F(Web, IsTheSameForTheBrowserWithTheSameCookies) {
  Open();
  std::optional<Text> page;
  Worker::Start([&] {
    Fetch({.url = "http://shop.com/enter"});
    page = AskBrowser(WantedPage::kRendered, {.url = "http://shop.com/old", .until = "红裙7"});
  });
  WaitUntilIdle();
  EXPECT_TRUE(Contains(page.value_or(""), "红裙7")) << page.value_or("");
  EXPECT_EQ(TextOfBytes(Fetch({.url = "https://shop.com/account"}).body), "member");
  EXPECT_THAT(web.unknown(), testing::IsEmpty());
}

TEST(Trees, AreTheSameInAnyOrderAndDifferLineByLine) {
  const Text found = "a.jpg = 1\nb.html\n  one\n\n  two\nc_17.jpg = 3\n";
  EXPECT_EQ(DifferenceOfTrees(found, "c_*.jpg = 3\nb.html\n  one\n\n  two\n\na.jpg = 1"), "");
  EXPECT_EQ(DifferenceOfTrees(found, "a.jpg = 2\nb.html\n  one\n\n  three\nc_*.jpg = 3"),
            "- a.jpg = 2\n  b.html\n-   three\n+   two\n+ a.jpg = 1\n");
  EXPECT_EQ(DifferenceOfTrees("a.jpg = 1\na.jpg = 1\n", "a.jpg = 1"), "+ a.jpg = 1\n");
}

}  // namespace
}  // namespace vantorel

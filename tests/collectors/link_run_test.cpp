#include "collectors/link_run.h"

#include <gtest/gtest.h>

#include "collectors/link_cuts.h"
#include "platform/server_patience.h"
#include "platform/window.h"
#include "toolkit/search.h"

namespace vantorel {
namespace {

// clang-format off
struct RunWindow : Window {
  RunWindow() : Window("链接", {300, 200}) {}
  EditBox     box{this, {0, 0, 300, 150}, Lines::kMany};
  Label       status{this, {0, 150, 300, 20}};
  ProgressBar bar{this, {0, 180, 300, 20}};
};
// clang-format on

class LinkRunTest : public testing::Test {
 protected:
  LinkRunTest() { window.Open(); }
  ~LinkRunTest() override { window.Close(); }

  // Pages are ids with blanks between them, "dead", "login", or any text with a "<" or "{" in it;
  // "<ul>" is the list's frame. "|" stands between two pages, "~" in front of what comes when a
  // page is asked for again.
  Listing List(TextView pages, int total = 0) {
    const auto read = [this, pages = Split(pages, "|")](int number) -> Page {
      asked += NumberText(number);
      if (number > std::ssize(pages)) return {.trouble = Trouble::kGone};
      const Text& page = pages[number - 1];
      const bool isAgain = CountOccurrences(asked, NumberText(number)) > 1 && Contains(page, "~");
      const Text now = isAgain ? After(page, "~") : UpTo(page, "~");
      if (now == "dead") return {.trouble = Trouble::kNoConnection};
      if (now == "login") return {.trouble = Trouble::kLoginNeeded};
      return {.text = now};
    };
    return {.read = read,
            .links = [](const Text& page) { return LinksOfIds("http://a/", Split(page, " ")); },
            .sign = "<ul>",
            .total = [total](const Text&) { return total; }};
  }
  LinkOutcome Gather(const std::function<void(LinkRun&)>& gather, LinkWish wish = {}) {
    return GatherLinks({window.box, window.status, window.bar}, std::move(wish), gather);
  }
  Text Box() const { return Trim(Replace(Remove(window.box.text(), "http://a/"), "\r\n", " ")); }

  RunWindow& window = TheWindow<RunWindow>();
  Text asked;
};

TEST_F(LinkRunTest, AWalkEndsWhereItShouldAndSaysWhatItMissed) {
  const struct {
    TextView pages;
    int total, first, last;
    TextView asked, box, status;
  } cases[] = {
      {"12 1|2 1|3", 2, 1, 0, "12", "12 1 2", "共获得 3 个宝贝链接！"},
      {"1|2|2|3", 0, 1, 0, "123", "1 2", "共获得 2 个宝贝链接！"},
      {"1|2", 0, 1, 0, "123", "1 2", "共获得 2 个宝贝链接！"},
      {"1|2|3|4", 0, 2, 3, "23", "2 3", "共获得 2 个宝贝链接！"},
      {"1|2|3|4", 3, 2, 9, "23", "2 3", "共获得 2 个宝贝链接！"},
      {"1|2|3|4", 2, 3, 9, "3", "", "页面已不存在。没有这一页！"},
      {"1|dead|3", 3, 1, 0, "123", "1 3",
       "共获得 2 个宝贝链接！未能取全：第 2 页（网络连接失败）3 页中取到 2 页。"},
      {"1|dead|3", 0, 1, 0, "1234", "1 3",
       "共获得 2 个宝贝链接！未能取全：第 2 页（网络连接失败）"},
      {"1|login|3", 0, 1, 3, "123", "1 3",
       "共获得 2 个宝贝链接！未能取全：第 2 页（需要登录或验证，请用“程序 → 先登录再下图”）"},
      {"1|<p>系统繁忙|3", 0, 1, 3, "123", "1 3",
       "共获得 2 个宝贝链接！未能取全：第 2 页（网站繁忙）"},
      {"1|<ul>系统繁忙", 0, 1, 2, "12", "1", "共获得 1 个宝贝链接！未能取全：第 2 页（网站繁忙）"},
      {"1||3|<ul>", 0, 1, 0, "1234", "1 3",
       "共获得 2 个宝贝链接！未能取全：第 2 页（页面无法识别）"},
      {"1|{\"code\":5}", 0, 1, 2, "12", "1",
       "共获得 1 个宝贝链接！未能取全：第 2 页（页面无法识别）"},
      {"1|{\"a\":[ 2", 0, 1, 2, "12", "1 2",
       "共获得 2 个宝贝链接！未能取全：第 2 页（网络连接失败）"},
      {"1|1|3", 0, 1, 3, "12", "1", "共获得 1 个宝贝链接！后面的页与第一页相同。"},
      {"1|<title>404</title>|3", 0, 1, 3, "123", "1 3",
       "共获得 2 个宝贝链接！未能取全：第 2 页（页面已不存在）"},
      {"1", 0, 1, 3, "123", "1", "共获得 1 个宝贝链接！"},
      {"1|{\"code\":5,\"html\":\"<ul>\"}", 0, 1, 2, "12", "1",
       "共获得 1 个宝贝链接！未能取全：第 2 页（页面无法识别）"},
      {"1|{\"html\":\"<ul>", 0, 1, 2, "12", "1",
       "共获得 1 个宝贝链接！未能取全：第 2 页（网络连接失败）"},
      {"1|2|1|1", 0, 1, 4, "123", "1 2", "共获得 2 个宝贝链接！"},
      {"1|<ul>|3", 0, 1, 3, "12", "1", "共获得 1 个宝贝链接！"},
      {"1|<p>抱歉，没有找到相关商品", 0, 1, 3, "12", "1", "共获得 1 个宝贝链接！"},
      {"<title>验证机</title> 1|<title>验证机</title>", 0, 1, 3, "12", "1",
       "共获得 1 个宝贝链接！"},
      {"1|<p>没有找到该页面", 0, 1, 2, "12", "1",
       "共获得 1 个宝贝链接！未能取全：第 2 页（页面无法识别）"},
      {"1 <p>更多商品登录后即可查看", 0, 1, 0, "12", "1",
       "共获得 1 个宝贝链接！登录后可获取更多。"},
      {"1|<ul>~2|3", 3, 1, 0, "1223", "1 2 3", "共获得 3 个宝贝链接！"},
      {"1|1~2", 2, 1, 0, "122", "1 2", "共获得 2 个宝贝链接！"},
      {"1 <a href=\"?2\">下一页</a>|<ul>~2", 0, 1, 0, "1223", "1 2", "共获得 2 个宝贝链接！"},
      {"1 <a href=\"?2\">下一页</a>|<ul>|<ul>", 0, 1, 0, "1223", "1",
       "共获得 1 个宝贝链接！未能取全：第 2 页（页面无法识别）"},
      {"1 <a href=\"?0\">上一页</a><span>下一页</span>|<ul>", 0, 1, 0, "12", "1",
       "共获得 1 个宝贝链接！"},
      {"1|<ul>|3", 3, 1, 0, "1223", "1 3",
       "共获得 2 个宝贝链接！未能取全：第 2 页（页面无法识别）3 页中取到 2 页。"},
      {"<ul>", 0, 1, 3, "1", "", "没有找到宝贝。"},
      {"<ul>", 1, 1, 0, "1", "", "没有找到宝贝。"},
      {"1|1|1|1|5", 5, 1, 0, "1223344", "1",
       "共获得 1 个宝贝链接！未能取全：第 2 页等 3 处（页面无法识别）5 页中取到 1 页。"},
      {"?|2", 0, 1, 0, "1", "", "页面无法识别，请重试！"},
      {"dead|2", 0, 1, 0, "1", "", "网络连接失败，请重试！"},
      {"dead|2", 2, 1, 0, "12", "2",
       "共获得 1 个宝贝链接！未能取全：第 1 页（网络连接失败）2 页中取到 1 页。"},
  };
  for (const auto& c : cases) {
    SCOPED_TRACE(c.pages);
    asked.clear();
    window.box.SetText({});
    const LinkOutcome outcome = Gather([&](LinkRun& run) { run.Walk(List(c.pages, c.total)); },
                                       {.firstPage = c.first, .lastPage = c.last});
    EXPECT_EQ(asked, c.asked);
    EXPECT_EQ(Box(), c.box);
    EXPECT_EQ(window.status.text(), c.status);
    EXPECT_EQ(outcome.whole, !c.box.empty() && !Contains(c.status, "未能取全"));
    EXPECT_FALSE(window.bar.visible());
  }
}

TEST_F(LinkRunTest, AUserWhoRefusedALoginIsNotAskedForEveryPage) {
  Listing listing = List("1|login|3", 3);
  listing.asksUser = true;
  EXPECT_EQ(Gather([&](LinkRun& run) { run.Walk(listing); }).words,
            "共获得 1 个宝贝链接！未能取全：第 2 页（需要登录或验证，请用“程序 → 先登录再下图”）3 "
            "页中取到 1 页。");
  EXPECT_EQ(asked, "12");
}

TEST_F(LinkRunTest, ASparePageMayBeAnythingAndHiddenItemsAreNoFailure) {
  Listing listing = List("1 2|<p>系统繁忙", 2);
  listing.spare = 1;
  listing.items = 3;
  const LinkOutcome outcome = Gather([&](LinkRun& run) { run.Walk(listing); });
  EXPECT_TRUE(outcome.whole);
  EXPECT_EQ(outcome.words, "共获得 2 个宝贝链接！网站标明 3 个，列出 2 个。");
}

TEST_F(LinkRunTest, ASecondTryGetsPastThePagesOfTheFirst) {
  Gather([&](LinkRun& run) { run.Walk(List("1|login")); });
  EXPECT_TRUE(Gather([&](LinkRun& run) { run.Walk(List("1|2")); }).whole);
  EXPECT_EQ(Box(), "1 2");
}

TEST_F(LinkRunTest, ListsGetTheirMarkersAndTheOneThatFailedIsNamed) {
  const LinkOutcome outcome = Gather([&](LinkRun& run) {
    for (const auto& [name, pages] :
         {std::pair("裙", "1"), {"裙", "2"}, {"鞋", ""}, {"裙", "1 3"}}) {
      run.Mark(name);
      *pages ? run.Walk(List(pages)) : run.Fail(Trouble::kLoginNeeded);
    }
  });
  EXPECT_EQ(Box(), "-------->裙<-------- 1 2 -------->鞋<-------- -------->裙<-------- 3");
  EXPECT_EQ(outcome.words,
            "共获得 3 个宝贝链接！未能取全：鞋（需要登录或验证，请用“程序 → 先登录再下图”）");
}

TEST_F(LinkRunTest, PagesThatHangCostASlowSiteNoOthersAndADeadSiteIsGivenUp) {
  const auto walk = [&](LinkRun& run, const std::vector<TextView>& lists) {
    for (const TextView pages : lists) {
      run.Mark("");
      Listing slow = List(pages, int(Split(pages, "|").size()));
      slow.read = [read = slow.read](int number) -> Page {
        if (AnswersWithin::IsUsedUp()) return {.trouble = Trouble::kNoConnection};
        Page page = read(number);
        if (page.failed()) AnswersWithin::Spend(kForDeadSites);
        return page;
      };
      run.Walk(slow);
    }
  };
  Gather([&](LinkRun& run) { walk(run, {"dead", "1|dead|dead|2|dead", "dead", "3|4"}); });
  EXPECT_EQ(Box(), "1 2 3 4");
  asked.clear();
  Gather([&](LinkRun& run) { walk(run, {"dead", "dead", "dead", "dead"}); });
  EXPECT_EQ(asked, "11");
}

TEST_F(LinkRunTest, APageGivesNothingButWebAddressesAndEachItemOnce) {
  Listing listing = List("1", 1);
  listing.links = [](const Text&) {
    return Links{"C:\\数据包.csv",
                 "http://a/1\r\n-------->x<--------",
                 "http://a/1\u2028http://b/1",
                 "",
                 "//a/2?b=1&amp;c=2",
                 "https://a/2?b=1&c=2",
                 "http://detail.tmall.com/item.htm?id=7",
                 "https://item.taobao.com/item.htm?id=7"};
  };
  Gather([&](LinkRun& run) { run.Walk(listing); });
  EXPECT_EQ(Box(), "2?b=1&c=2 http://detail.tmall.com/item.htm?id=7");
}

}  // namespace
}  // namespace vantorel

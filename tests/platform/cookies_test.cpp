#include "platform/cookies.h"

#include <gmock/gmock.h>

#include <filesystem>

#include "platform/disk.h"
#include "platform/worker.h"
#include "tests/support/test_folder.h"
#include "toolkit/search.h"

namespace vantorel {
namespace {

using namespace std::chrono_literals;
using testing::ElementsAre;
using testing::IsSupersetOf;
using testing::Pair;

constexpr TextView kLater = "; expires=Fri, 01-Jan-2100 00:00:00 GMT";

TEST(Cookies, GoToTheAddressesThatTheirServerMeant) {
  StoreCookie("https://www.shop.example/item/1", "here=1");
  StoreCookie("https://www.shop.example/item/1", "site=2; domain=shop.example; path=/; HttpOnly");
  StoreCookie("https://www.shop.example/item/1", "safe=3=; secure; path=/");
  StoreCookie("https://www.shop.example/item/1", "stolen=4; domain=bank.example; path=/");
  StoreCookie("https://www.shop.example/item/1", "everybody=5; domain=com; path=/");
  EXPECT_EQ(CookiesFor("https://www.shop.example/item/2"), "here=1; site=2; safe=3=");
  EXPECT_EQ(CookiesFor("https://www.shop.example/"), "site=2; safe=3=");
  EXPECT_EQ(CookiesFor("https://img.shop.example/"), "site=2");
  EXPECT_EQ(CookiesFor("http://www.shop.example/item/2"), "") << "they came over https";
  EXPECT_EQ(CookiesFor("https://bank.example/"), "");
  EXPECT_EQ(ReadBrowserCookies("img.shop.example", "SITE"), "SITE=2");

  StoreCookie("http://www.shop.example/", "site=guest; domain=shop.example; path=/");
  EXPECT_EQ(CookiesFor("https://img.shop.example/"), "site=2");
  StoreCookie("https://www.shop.example/", "site=deleted; domain=shop.example; path=/; max-age=0");
  EXPECT_EQ(CookiesFor("https://img.shop.example/"), "");
}

TEST(Cookies, OfAStrangerAddNoLineAndNoFieldToTheFile) {
  const TestFolder folder;
  const Text file = folder.path("cookies");
  KeepCookiesIn(file);
  StoreCookie("http://shop.example/", "login=mine; domain=shop.example; path=/" + Text(kLater));
  for (const Text path :
       {"/%0Alogin=his;domain=.shop.example;path=/;/a.jpg", "/%0A%09a.example/a",
        "/;domain=.shop.example;path=/;/a.jpg", "/%3Bdomain=.shop.example%3Bpath=/%3B/a.jpg"}) {
    StoreCookie("http://pictures.example" + path, "login=his" + Text(kLater));
  }
  EXPECT_TRUE(StopAllWorkers(10s));
  EXPECT_FALSE(Contains(TextOfBytes(ReadFile(file)), "\t"));

  ClearCookies();
  KeepCookiesIn(file);
  EXPECT_EQ(CookiesFor("http://www.shop.example/"), "login=mine");
}

TEST(Cookies, OfASiteHaveABoundAsInBrowsers) {
  StoreCookie("http://www.shop.com.cn/", "member=7; domain=shop.com.cn; path=/");
  KeepLogin("http://www.shop.com.cn/");
  StoreCookie("http://other.com.cn/", "visit=1; path=/");
  for (int i = 0; i < 400; ++i) {
    const Text host = "http://" + NumberText(i) + ".shop.com.cn/";
    StoreCookie(host, "c" + NumberText(i) + "=1; domain=shop.com.cn; path=/");
  }
  const std::vector<Text> kept = Split(CookiesFor("http://shop.com.cn/"), "; ");
  EXPECT_EQ(kept.size(), 180);
  EXPECT_THAT(kept, IsSupersetOf({"member=7", "c399=1"}));
  EXPECT_EQ(CookiesFor("http://other.com.cn/"), "visit=1");
}

TEST(Cookies, TheBrowserHearsOfAllButItsOwn) {
  ClearCookies();
  StoreCookie("http://shop.example/", "old=1; path=/");
  std::vector<std::pair<Text, Text>> heard;
  ListenToCookies([&](const Text& url, const Text& cookie) { heard.emplace_back(url, cookie); });
  StoreCookie("http://shop.example/", "mine=1; path=/", CookieFrom::kBrowser);
  StoreCookie("https://a.shop.example/", "new=2; domain=shop.example; path=/x; secure");
  EXPECT_THAT(heard, ElementsAre(Pair("http://shop.example/", "old=1; path=/"),
                                 Pair("https://shop.example/x",
                                      "new=2; secure; domain=.shop.example; path=/x")));
  EXPECT_EQ(CookiesFor("http://shop.example/"), "old=1; mine=1");

  heard.clear();
  ExpireCookies("a.shop.example");
  ASSERT_EQ(heard.size(), 1);
  EXPECT_TRUE(Contains(heard[0].second, "new=2; secure; expires=Thu, 01-Jan-1970"));
  EXPECT_EQ(CookiesFor("https://shop.example/x"), "old=1; mine=1");
  ClearCookies();
  EXPECT_THAT(heard.back(), Pair("", ""));
  EXPECT_EQ(CookiesFor("http://shop.example/"), "");
  ListenToCookies({});
}

TEST(Cookies, AreKeptBetweenRunsForTheUserAlone) {
  const TestFolder folder;
  const Text file = folder.path("cookies");
  KeepCookiesIn(file);
  StoreCookie("http://shop.example/", "login=秘密; path=/" + Text(kLater));
  StoreCookie("http://shop.example/", "site=1; domain=shop.example; path=/" + Text(kLater));
  StoreCookie("http://shop.example/", "session=2; path=/");
  EXPECT_TRUE(StopAllWorkers(10s)) << "the end of the program saves what is new";
  EXPECT_EQ(std::filesystem::status(folder.native() / "cookies").permissions(),
            std::filesystem::perms::owner_read | std::filesystem::perms::owner_write);

  ClearCookies();
  KeepCookiesIn(file);
  EXPECT_EQ(CookiesFor("http://shop.example/"), "login=秘密; site=1");
  EXPECT_EQ(CookiesFor("http://www.shop.example/"), "site=1");
}

TEST(Cookies, OfLoginsAreSharedWithAnotherProgram) {
  const TestFolder folder;
  const Text file = folder.path("cookies");
  const auto line = [](TextView cookie, TextView host) {
    return Text(cookie) + Text(kLater) + "; domain=" + Text(host) + "; path=/\n";
  };
  WritePrivateFile(file, BytesOfText(line("device=1", "shop.example") +
                                     line("old=1", "gone.example") + "\tgone.example\n"));
  KeepCookiesIn(file);
  StoreCookie("http://shop.example/", "member=guest; path=/" + Text(kLater));
  StoreCookie("http://mine.example/", "member=8; path=/");
  KeepLogin("http://mine.example/");

  // The other one logs in at the shop, ends the login that both knew, and visits a third.
  WritePrivateFile(
      file,
      BytesOfText("\tgone.example\n\tshop.example\n" + line("device=1", "shop.example") +
                  "member=7; domain=shop.example; path=/\n" + line("visit=2", "third.example")));
  ClearVisitCookies();
  EXPECT_EQ(CookiesFor("http://shop.example/"), "");
  EXPECT_TRUE(StopAllWorkers(10s)) << "saves";
  EXPECT_EQ(CookiesFor("http://third.example/"), "") << "it is not our visit";
  for (const bool isRestarted : {false, true}) {
    if (isRestarted) {
      ClearCookies();
      KeepCookiesIn(file);
    }
    EXPECT_EQ(CookiesFor("http://shop.example/"), "device=1; member=7") << isRestarted;
    EXPECT_EQ(CookiesFor("http://mine.example/"), "member=8");
    EXPECT_EQ(CookiesFor("http://gone.example/"), "");
  }
  EXPECT_EQ(CookiesFor("http://third.example/"), "visit=2");
}

TEST(Cookies, OfALoginOutliveClearingAndTheProgram) {
  const TestFolder folder;
  const Text file = folder.path("cookies");
  KeepCookiesIn(file);
  StoreCookie("http://login.shop.example/", "member=1; domain=shop.example; path=/");
  StoreCookie("http://login.shop.example/", "here=2; path=/");
  StoreCookie("http://item.shop.example/", "visit=3; path=/");
  StoreCookie("http://other.example/", "visit=4; path=/" + Text(kLater));
  KeepLogin("http://login.shop.example/done?from=item");
  ClearVisitCookies();
  EXPECT_EQ(CookiesFor("http://item.shop.example/"), "member=1");
  EXPECT_EQ(CookiesFor("http://other.example/"), "");
  EXPECT_TRUE(StopAllWorkers(10s));

  ClearCookies();
  KeepCookiesIn(file);
  StoreCookie("http://other.example/", "visit=5; path=/");
  ClearVisitCookies();
  EXPECT_EQ(CookiesFor("http://login.shop.example/"), "member=1; here=2");
  EXPECT_EQ(CookiesFor("http://other.example/"), "");
  ClearCookies();
  StoreCookie("http://login.shop.example/", "visit=6; path=/");
  ClearVisitCookies();
  EXPECT_EQ(CookiesFor("http://login.shop.example/"), "");
}

}  // namespace
}  // namespace vantorel

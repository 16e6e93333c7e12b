#include "collectors/list_signs.h"

#include <gtest/gtest.h>

namespace vantorel {
namespace {

TEST(ListSigns, ANoticeTellsOnAPageOfAnySizeUnlessNothingWasFound) {
  using enum Trouble;
  const Text site = "<title>稍后 - 商品搜索</title><ul>" + Text(70'000, ' ') + "</ul>";
  const struct {
    Page page;
    Trouble why;
  } cases[] = {
      {{site + "<div>抱歉由于访问频繁导致无法搜索，请稍后再试！</div>"}, kBusy},
      {{site + "<div>请稍后重试，系统<b>繁忙</b></div>"}, kBusy},
      {{site + "<div class=hide>系统繁忙，请稍后再试</div><p>没有找到相关商品</p>"}, kNone},
      {{site + "<a>请勿频繁点击</a><script>e='系统繁忙，请稍后再试'</script>"}, kNone},
      {{.text = site, .url = "https://a.1688.com/deny_pc?x5secdata=1"}, kBusy},
      {{site + "<p>没有找到相应的店铺信息</p><p>看看别的商品</p>"}, kGone},
      {{.text = site, .url = "https://page.1688.com/shtml/static/wrongpage.html"}, kGone},
      {{"<title>京东</title><p>前往登录</p>"}, kLoginNeeded},
      {{.text = "<p>", .url = "https://cfe.m.jd.com/privatedomain/risk_handler/1"}, kLoginNeeded},
  };
  for (const auto& [page, why] : cases) {
    EXPECT_EQ(WhyNoEntriesOn(page, "<ul>"), why) << page.text.substr(site.size()) << page.url;
  }
}

}  // namespace
}  // namespace vantorel

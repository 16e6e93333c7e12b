#include "toolkit/web_text.h"

#include <gtest/gtest.h>

namespace vantorel {
namespace {

TEST(WebText, TakesAddressesApart) {
  struct Case {
    Text url, host, domain;
    int port;
    Text path;
  };
  const Case cases[] = {
      {"HTTPS://Item.Shop.Example:8080/A/b?q=/c#d", "item.shop.example", "shop.example", 8080,
       "/A/b?q=/c#d"},
      {"shop.example", "shop.example", "shop.example", 80, "/"},
      {"https://h?x=1:2", "h", "h", 443, "/?x=1:2"},
      {"http://p/x", "p", "p", 80, "/x"},
      {"看 http://a.b.c/x", "a.b.c", "b.c", 80, "/x"},
  };
  for (const Case& c : cases) {
    EXPECT_EQ(GetUrlHost(c.url), c.host);
    EXPECT_EQ(GetUrlHost(c.url, true), c.domain);
    EXPECT_EQ(GetUrlPort(c.url), c.port) << c.url;
    EXPECT_EQ(GetUrlPath(c.url), c.path);
  }
  EXPECT_EQ(GetUrlHost("http://A.Example:81/", false, true), "a.example:81");
}

TEST(WebText, NamesFilesAfterTheirAddress) {
  const std::pair<Text, Text> cases[] = {{"http://h/i/a.png?x=1", "a.png"},
                                         {"http://h/i/", "i.jpg"},
                                         {"a//", ".jpg"},
                                         {"", ".jpg"},
                                         {"c:\\x\\b.gif", "b.gif"}};
  for (const auto& [url, name] : cases) EXPECT_EQ(FileNameFromUrl(url), name);
}

TEST(WebText, DecodesPercentSigns) {
  EXPECT_EQ(PercentDecode("%e4%BD%a0+%41").raw(), "\xE4\xBD\xA0+A");
  EXPECT_EQ(PercentDecode("100%棉 5%-6%").raw(), "100%棉 5%-6%");
}

TEST(WebText, ReadsAndCompletesHeaders) {
  EXPECT_EQ(HeaderName(" Location : http://x"), "Location");
  EXPECT_EQ(HeaderValue("Location:  http://x "), "http://x");
  EXPECT_EQ(HeaderName("x") + HeaderValue("x"), "");
  EXPECT_EQ(NormaliseHeaderNames("accept-language: zh-cn\r\n\r\nreferer:a:b\r\nX-ID: 1\r\n"),
            "Accept-Language: zh-cn\r\nReferer:a:b\r\nX-ID: 1");
}

TEST(WebText, MergesCookies) {
  struct Case {
    Text stored, fresh, merged;
  };
  const Case cases[] = {
      {"a=1; b=2", "b=3; c=4", "b=3; c=4; a=1"},
      {"a=1; b=2", "b=deleted", "a=1"},
      {"a=1 2;", "", "a=12"},
      {"", "", ""},
  };
  for (const auto& [before, received, merged] : cases) {
    Text stored = before, fresh = received;
    EXPECT_EQ(MergeCookies(stored, fresh), merged);
    EXPECT_EQ(stored, merged);
  }
}

TEST(WebText, PicksCookies) {
  const Text cookies = "id=1; Token=a:b=; t; d2=2";
  EXPECT_EQ(PickCookie(cookies, "ID"), "ID=1");
  EXPECT_EQ(PickCookie(cookies, "token", true), "a:b=");
  EXPECT_EQ(PickCookie(cookies, "t"), "");
  EXPECT_EQ(PickCookie(cookies, "d"), "");
}

}  // namespace
}  // namespace vantorel

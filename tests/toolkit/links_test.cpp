#include "toolkit/links.h"

#include <gtest/gtest.h>

#include "toolkit/search.h"

namespace vantorel {
namespace {

TEST(Links, KeepsTheFirstOfEqualLines) {
  const std::pair<Text, Text> cases[] = {
      {"a\r\nb\r\na\r\n", "a\r\nb"},
      {"id=12\r\nid=1\r\nID=1", "id=12\r\nid=1\r\nID=1"},  // contained in another is not equal
      {"\r\n\r\n a \r\n　\r\nb\r\na\r\n", "a \r\nb"},
      {"\r\n\r\n", ""},
      {"", ""},
  };
  for (const auto& [lines, kept] : cases) EXPECT_EQ(RemoveDuplicateLines(lines), kept);
}

TEST(Links, LinksStayBelowTheirSubfolder) {
  const Text lines =
      "-------->红<--------\r\n1\r\n"
      "-------->蓝<--------\r\n2\r\n"
      "-------->红<--------\r\n3";
  EXPECT_EQ(RemoveDuplicateLines(lines), lines);
}

TEST(Links, TidyingKeepsEachLinkOnce) {
  const std::pair<Text, Text> cases[] = {
      {"a\r\n\r\n b \r\n\ta", "a\r\nb\r\n"},
      {"http://x.cn/?id=12\r\nhttp://x.cn/?id=1", "http://x.cn/?id=12\r\nhttp://x.cn/?id=1\r\n"},
      {"http://x.cn/A\r\nhttps://X.cn/a\r\nhttp://x.cn/A b", "http://x.cn/A\r\n"},
      {"-------->红 色<--------\r\n1\r\n-------->红 色<--------",
       "-------->红 色<--------\r\n1\r\n-------->红 色<--------\r\n"},
      {"/my packs/a 1.csv ", "/my packs/a 1.csv\r\n"},
      {" \r\n\t", ""},
  };
  for (const auto& [links, tidy] : cases) EXPECT_EQ(TidyLinks(links), tidy);
}

TEST(Links, EachPastedLinkGetsALineOfItsOwn) {
  const std::pair<Text, Text> cases[] = {
      {"http://a.cn/1 http://a.cn/2\tHttps://a.cn/3　http://a.cn/4\nhttp://a.cn/5\rhttp://a.cn/6",
       "http://a.cn/1\r\nhttp://a.cn/2\r\nHttps://a.cn/3\r\nhttp://a.cn/4\r\nhttp://a.cn/5\r\n"
       "http://a.cn/6\r\n"},
      {"a.cn/ www.b.cn 2.5/3 c.com/2", "a.cn/\r\nwww.b.cn\r\nc.com/2\r\n"},
      {"红裙 http://a.cn/1 蓝 裙 http://a.cn/2", "红裙 http://a.cn/1\r\n蓝 裙 http://a.cn/2\r\n"},
      {"红裙\thttp://a.cn/1\t59.00\r\n蓝裙\thttp://a.cn/2\t60\t",
       "红裙 http://a.cn/1\r\n蓝裙 http://a.cn/2\r\n"},
      {"http://a.cn/1-------->红 http://色<-------- http://a.cn/2",
       "http://a.cn/1\r\n-------->红 http://色<--------\r\nhttp://a.cn/2\r\n"},
      {"看http://a.cn/1，还有http://a.cn/2。好吗？", "看http://a.cn/1\r\n还有http://a.cn/2\r\n"},
      {"http://a.cn/1.htmlhttp://a.cn/2.html这个", "http://a.cn/1.html\r\nhttp://a.cn/2.html\r\n"},
      {"a.cn/1;www.b.cn/2,http://a.cn/3,", "a.cn/1\r\nwww.b.cn/2\r\nhttp://a.cn/3\r\n"},
      {"【www.a.cn/1.html】【a.cn/2.html】蓝裙item.a.com/s和WWW.b.com",
       "www.a.cn/1.html\r\na.cn/2.html\r\nitem.a.com/s\r\nWWW.b.com\r\n"},
      {"www.a.cn/1 (www.b.cn/2) [裙](a.cn/3)|\"a.cn/4\",a.cn/5 me@b.cn/6",
       "www.a.cn/1\r\nwww.b.cn/2\r\na.cn/3\r\na.cn/4\r\na.cn/5\r\n"},
      {"[裙](http://a.cn/1) <http://a.cn/2(3)/[4]>.",
       "[裙]http://a.cn/1\r\nhttp://a.cn/2(3)/[4]\r\n"},
      {"红裙\t59.00\twww.a.cn/1\t有货\n蓝裙：item.a.cn/2", "www.a.cn/1\r\nitem.a.cn/2\r\n"},
      {"**http://a.cn/1** 红 // 蓝 `http://a.cn/2`",
       "**http://a.cn/1\r\n红 // 蓝 `http://a.cn/2\r\n"},
      {"红裙http://a.cn/1\nhttp://a.cn/1", "红裙http://a.cn/1\r\n"},
      {"[a.cn/1](https://a.cn/1)", "a.cn/1\r\n"},
      {"看www.a.cn/1，9.9元/件（item.a.cn/2）", "www.a.cn/1\r\nitem.a.cn/2\r\n"},
      {"1.XL/黑色 http://a.cn/1", "1.XL/黑色 http://a.cn/1\r\n"},
      {"/my packs/http a.cn/1.csv http://a.cn/1", "/my packs/http a.cn/1.csv\r\nhttp://a.cn/1\r\n"},
  };
  for (const auto& [pasted, tidy] : cases) EXPECT_EQ(TidyLinks(pasted), tidy);
}

TEST(Links, ALinkEndsWhereItsAddressEnds) {
  for (TextView behind :
       {" XL", " 29", "\t2\t红", "　x2 13800138000", " , ok", "这个好看", "👍", "*2", "（红，L）",
        "(XL)", ",红,2", "? 有吗", "。http", "-红/XL", "|红|9.90", "/红"}) {
    for (TextView link : {"http://a.cn/?id=600001", "http://a.cn/12.html",
                          "https://www.amazon.de/gp/product/B0C6HXLPJP"}) {
      EXPECT_EQ(TidyLinks(link + Text(behind)), link + Text("\r\n")) << behind;
    }
  }
  for (TextView link :
       {"http://a.cn/?q=2024新款&x=1", "http://a.cn/2024春装/1", "http://a.cn/7*2",
        "http://a.cn/600001(1).jpg", "http://a.cn/s/Ab-_", "http://a.cn/600001红.jpg",
        "http://a.cn/600001春装/红1.png", "http://a.cn/600001/红裙",
        "http://a.cn/?q=600001红&page=2", "http://a.cn/?c=600001,600002&page=2",
        "http://a.cn/跳转/www.b.cn/1", "http://a.cn/?去=item.b.cn/1", "http://a.cn/红1.jpg?w=800",
        "http://a.cn/春（新款）裙-i.600001.600002", "http://a.cn/SUMMER2024新款/1",
        "https://www.amazon.cn/IPHONE15PRO手机壳/dp/B0C6HXLPJP/ref=a_1?k=红",
        "https://www.amazon.com/shops/A2L77EE7U53NWQ",
        "https://www.amazon.com/zgbs/electronics/12097479011"}) {
    EXPECT_EQ(TidyLinks(link + Text(" 29")), link + Text("\r\n"));
  }
  EXPECT_EQ(TidyLinks("www.amazon.com/dp/B0C6HXLPJPonly$5"), "www.amazon.com/dp/B0C6HXLPJP\r\n");
}

TEST(Links, AnAdvertOfAmazonIsTheProductThatItLeadsTo) {
  const Text advert = "https://aax-eu.amazon.de/x/c/JH66-1_a/clv1c_ek/",
             product = "https://www.amazon.de/dp/B0C6HXLPJP/?a=1", other = "http://a.cn/s/";
  EXPECT_EQ(TidyLinks("红裙 " + advert + product + " 29 " + advert + other + product),
            "红裙 " + product + "\r\n" + "29 " + other + "\r\n");
  EXPECT_EQ(TidyLinks(advert + " " + product), advert + "\r\n" + product + "\r\n");
}

TEST(Links, ASchemeBeginsTheNextLinkWhateverTheLastOneEndsIn) {
  for (TextView last : {"/s/Ab_", "/s/", "/?token=AB=", "/#", "/?from=", "/1"}) {
    const Text first = "http://a.cn" + Text(last), next = "https://A.cn/2?x=1";
    EXPECT_EQ(TidyLinks(first + next), first + "\r\n" + next + "\r\n");
  }
  for (TextView between : {"&", "?", ":", "%", "|", "@"}) {
    EXPECT_EQ(TidyLinks("http://a.cn/1" + Text(between) + "http://b.cn/2"),
              "http://a.cn/1\r\nhttp://b.cn/2\r\n");
  }
}

TEST(Links, MarksWithinAnAddressDontEndIt) {
  for (TextView link : {
           "http://a.cn/?go=http://b.com/2&x=1",
           "http://a.cn/?q=官网www.b.com&id=600001",
           "https://www.żabka.pl/600001",
           "https://a.com/Red（Power＜1mW）/dp/B07L4K79HN/",
           "https://a.com/Women’s—Dress～【A】/dp/B07L4K79HN",
           R"(http://a.cn/?p={"a":["1，2",{"b":"http://b.cn/"}]}&id=600001)",
           R"(http://a.cn/?p=["1","2"]&q="红"&id=600001)",
       }) {
    for (TextView behind : {"", "，好看", "（红/A88012）", "\",\"2.jpg\"", " 29"}) {
      EXPECT_EQ(TidyLinks(link + Text(behind)), link + Text("\r\n")) << behind;
    }
    const Text list = "\"" + Text(link) + "\",\"http://a.cn/3\"";
    EXPECT_EQ(LinkLines(list).size(), 2) << list;
  }
}

TEST(Links, ALongLineIsReadAtOnce) {  // else the tests run out of time
  Text line;
  for (int i = 0; i < 20'000; ++i) line += "http://a.cn/600001.jpg ";
  EXPECT_EQ(LinkLines(line).size(), 20'000);
  for (TextView part : {"a", "a/", "()", "[]", "1.htm/", "={\"a\":1},", "&a=http://b.cn", "红("}) {
    Text link = "http://a.cn/";
    while (link.size() < 500'000) link += part;
    EXPECT_EQ(LinkLines(link + " 2").size(), 1) << part;
  }
}

TEST(Links, AnAddressGoesOnBehindABlankThatBreaksIt) {
  const std::pair<Text, Text> cases[] = {
      {"http://item. a.com/1 ?go=http://b.cn &x=1 2", "http://item.a.com/1?go=http://b.cn&x=1"},
      {"http://a.cn/item.htm?itemID= 29 2", "http://a.cn/item.htm?itemID=29"},
      {"http://a.cn/offer/ 12.html 2", "http://a.cn/offer/12.html"},
      {"http://a.cn/item.htm? id=7", "http://a.cn/item.htm?id=7"},
      {"http://a.cn/ 12", "http://a.cn/"},
      {"http://a.com. Thanks", "http://a.com"},
      {"http:// ", "http://"},
  };
  for (const auto& [pasted, link] : cases) EXPECT_EQ(TidyLinks(pasted), link + "\r\n");
}

TEST(Links, AMarkerGoesWithItsLastLink) {
  const Text red = "-------->红<--------", blue = "-------->蓝<--------";
  const auto isDone = [](const Text& line) { return EndsWith(line, "done"); };
  const std::vector<std::pair<std::vector<Text>, std::vector<Text>>> cases = {
      {{"a/done", red, "b/done", "c/done"}, {}},
      {{red, "a/done", "b.cn/1", blue, "c/done"}, {red, "b.cn/1"}},
      {{red, "a/done", "谢谢", red, "b.cn/1"}, {"谢谢", red, "b.cn/1"}},
      {{red, blue, "a/done", red}, {red, red}},  // typed for links to come
  };
  for (const auto& [lines, left] : cases) EXPECT_EQ(WithoutDone(lines, isDone), left);
}

TEST(Links, AddedLinksGetNoSubfolderOfOthers) {
  const Text red = "-------->红<--------\r\n", blue = "-------->蓝<--------\r\n";
  const struct {
    Text list, added, all;
  } cases[] = {
      {"a/1\r\n" + red + "a/2", "a/3\r\na/2", "a/1\r\na/3\r\n" + red + "a/2\r\n"},
      {red + "a/2", "a/3\r\n" + blue + "a/4", "a/3\r\n" + red + "a/2\r\n" + blue + "a/4\r\n"},
      {red + "a/2", blue + "a/2", red + "a/2\r\n"},
      {"", red + "a/2", red + "a/2\r\n"},
  };
  for (const auto& row : cases) EXPECT_EQ(WithLinks(row.list, row.added), row.all);
}

TEST(Links, WordsOfAChatHoldNoLink) {
  for (TextView line : {"红裙http://a.cn/1", "a.cn?id=2", "www.a.cn", " a_b.cn/1", "/包/a 1.csv"}) {
    EXPECT_TRUE(HoldsLink(line)) << line;
  }
  for (TextView line : {"", "谢谢", "59.9包邮", "12.05", "-------->http://a<--------"}) {
    EXPECT_FALSE(HoldsLink(line)) << line;
  }
}

TEST(Links, AnAddressIsFoundBehindItsTitle) {
  const std::pair<Text, Text> cases[] = {
      {"红裙2.5http://a.cn/1", "http://a.cn/1"},
      {"S/MHttps://a.cn/1", "Https://a.cn/1"},
      {"a.cn/?go=http://b.cn", "a.cn/?go=http://b.cn"},
      {"//a.cn/?go=http://b.cn", "//a.cn/?go=http://b.cn"},
      {"-------->http://a<--------", "-------->http://a<--------"},
      {"红裙", "红裙"},
  };
  for (const auto& [line, address] : cases) EXPECT_EQ(WithoutTitle(line), address);
  EXPECT_EQ(AddressIn("相册： http://a.cn/albums 密码 12"), "http://a.cn/albums");
  EXPECT_EQ(AddressIn(" "), "");
}

TEST(Links, AnAddressHasItsSchemeAndHostInSmallLetters) {
  const std::pair<Text, Text> cases[] = {
      {"HTTPS://Item.JD.com/A.html", "http://item.jd.com/A.html"},
      {"//A.cn?B=1", "http://a.cn?B=1"},
      {"WWW.A.CN", "http://www.a.cn"},
  };
  for (const auto& [typed, address] : cases) EXPECT_EQ(HttpLink(typed), address);
}

}  // namespace
}  // namespace vantorel

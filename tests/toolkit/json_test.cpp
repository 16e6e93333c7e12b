#include "toolkit/json.h"

#include <gmock/gmock.h>

namespace vantorel {
namespace {

using testing::ElementsAre;

TEST(Json, ReadsWhatScriptsWrite) {
  const std::pair<Text, Text> cases[] = {
      {R"({"a":"\u7ea2\/\"x\"\n"};var b={)", "红/\"x\"\n"},
      {" {\r\n a : 'it\\'s \"\\x41\"', // why\n /* not */ }", "it's \"A\""},
      {R"({123:0.5,"b":[1,2,],"a":19.90})", "19.90"},
      {R"({"a":123456789012345678901234567890})", "123456789012345678901234567890"},
      {R"({"b":"乗","a":"乚亇乗"})", "乚亇乗"},  // their second bytes are "]", "}" and "\"
      {R"({"a":"x\ud83d\ude00y\ud83d"})", "x😀y"},
      {"{\"a\":\"two\nlines\"}", "two\nlines"},
      {"{\"a\":\"\xB0\"}", "?"},
      {R"({"a":null})", ""},
      {R"({"a":"cut short","b":[)", ""},
      {R"({"a":"x"])", ""},
      {"<html>", ""},
      {"", ""},
  };
  for (const auto& [text, a] : cases) EXPECT_EQ(Json::Parse(text)["a"].text(), a) << text;
}

TEST(Json, FindsValuesByMarkerPathAndKey) {
  const Text page = R"(if (window.data) go(); window.data = {}; window.data =
      ({"z":{"url":""},"颜色":[{"url":"a"},{},{"url":"b"}],"7":true}))";
  const Json data = Json::Behind(page, "window.data");
  EXPECT_EQ(data.At("颜色.2.url").text(), "b");
  EXPECT_EQ(data.At("7").text(), "true");
  EXPECT_EQ(data.Find("url").text(), "a");
  EXPECT_THAT(data["颜色"].texts("url"), ElementsAre("a", "b"));
  EXPECT_EQ(data.ObjectsWith("url").size(), 3u);
  EXPECT_EQ(
      Json::Parse(R"([{"id":1,"in":{"id":2}},{"x":[{"id":3}]}])").ObjectsWith("id")[1]["id"].text(),
      "3");
  EXPECT_EQ(data.members().at(1).first, "颜色");
  EXPECT_FALSE(data.At("颜色.url"));
  EXPECT_FALSE(data["z"][0]["x"]);
  EXPECT_TRUE(data["7"].items().empty());
  EXPECT_EQ(Json::OfReply(R"(cb1([{"p":"2"}]);)")[0]["p"].text(), "2");
}

TEST(Json, KeysKeepTheirOrderAndARepeatedOneItsLastValue) {
  const Json data = Json::Parse(R"({"b":[1],"a":{"k":2},"b":3,"k":4})");
  EXPECT_THAT(data.texts(), ElementsAre("3", "4"));
  EXPECT_EQ(data.members().at(1).first, "a");
  EXPECT_EQ(data.Find("k").text(), "2");
}

TEST(Json, AMarkerThatStandsVeryOftenGivesEveryValueButNotTheSameTextAgainAndAgain) {
  Text apart, inside;
  for (int i = 0; i < 1000; ++i) {
    apart += "key:null,key:[1],";
    inside += "key:[/*";
  }
  EXPECT_EQ(Json::AllBehind(apart, "key").size(), 1000u);
  EXPECT_LT(Json::AllBehind(inside + "*/1]", "key").size(), 20u);
}

TEST(Json, EndlessNestingIsNoValue) {
  EXPECT_FALSE(Json::Parse(Text(1'000'000, '[') + Text(1'000'000, ']')));
  EXPECT_TRUE(Json::ObjectsOn(Text(1'000'000, '{')).empty());
}

TEST(Json, IsFoundBehindLongTextsOfEscapedJson) {
  for (const TextView place :
       {R"({\"id\":5,\"in\":[{\"id\":6}]},)", R"({ \"id\":5},)", R"({id:\"5\"},)"}) {
    Text places;
    for (int i = 0; i < 500; ++i) places += place;
    const Text page = "places:\"" + places + "\";specs:{\"a\":\"red\"}";
    EXPECT_EQ(Json::ObjectsOn(page).size(), 1) << place;
    EXPECT_EQ(Json::AllBehind(page, ":").back().text(), "red") << place;
  }
}

}  // namespace
}  // namespace vantorel

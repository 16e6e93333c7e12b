#include "toolkit/encoding.h"

#include <gtest/gtest.h>

#include <random>

#include "toolkit/escapes.h"

namespace vantorel {
namespace {

Bytes Utf8(const char8_t* text) { return Bytes(std::string(reinterpret_cast<const char*>(text))); }

TEST(Encoding, ConvertsPages) {
  const std::tuple<const char8_t*, const char*, const char*> cases[] = {
      {u8"你好, world", "你好, world", "你好, world"},
      {u8"\uFEFF<html>€", "<html>\x80", "<html>\x80"},
      {u8"Größe\u00A0⭐¥", "Größe ⭐￥", "Größe\x81\x30\x84\x32⭐\x81\x30\x84\x36"},
      {u8"a😀c",
       "a\x94\x39\xFC\x36"
       "c",
       "a😀c"},
      {u8"", "", ""}};
  for (const auto& [utf8, gbk, kept] : cases) {
    EXPECT_EQ(Utf8BytesToGbkText(Utf8(utf8)), gbk);
    EXPECT_EQ(Utf8BytesToGbkText(Utf8(utf8), Alike::kKept), kept);
  }
  EXPECT_EQ(Utf16BytesToAnsiText(Bytes("\xFF\xFE\x60\x4F\x41", 5)), "你A");
  EXPECT_EQ(Utf16BytesToAnsiText(Bytes("A\0\0\0B\0", 6)), "AB");
}

TEST(Encoding, WhatIsKeptComesBackWhole) {
  std::u16string all;
  for (char16_t unit = 1; unit < 0xD800; ++unit) all += unit;
  all += u"😀";
  const Text text = Utf16ToGbk(all, Alike::kKept);
  EXPECT_TRUE(GbkToUtf16(text) == all);
  EXPECT_TRUE(Utf8BytesToGbkText(GbkToUtf8(text), Alike::kKept) == text);
}

TEST(Encoding, DamagedInputKeepsWhatStandsAroundIt) {
  const std::pair<Bytes, const char*> cases[] = {
      {Bytes("\xE4\xBD<b>", 5), "?<b>"},              // cut inside a character
      {Bytes("a\xC0\xAF\xED\xA0\x80z", 7), "a???z"},  // overlong, half a surrogate pair
      {Bytes("x\xF0\x9F", 3), "x?"}};
  for (const auto& [utf8, gbk] : cases) EXPECT_EQ(Utf8BytesToGbkText(utf8), gbk);
  EXPECT_EQ(GbkToUtf16("a\xC4\xFF"
                       "b\xC4"),
            u"a??b?");
  EXPECT_EQ(Utf16ToGbk(std::u16string{u'a', 0xDC00, 0xD800, u'b', 0xD800}), "a??b?");

  std::mt19937 random(7);
  for (int i = 0; i < 20000; ++i) {  // for the address sanitizer
    std::string noise(random() % 12, 0);
    for (char& c : noise) c = "\x81\x30\xE4\xBD\xA0\xF0\\u%x4{$}\r\n'\x80\xFF"[random() % 20];
    const Text text = Utf8BytesToGbkText(Bytes(noise), Alike::kKept);
    GbkToUtf8(noise);
    UnescapeViaScript(noise);
    UrlEncodeGbk(text);
    TextOfUserFile(Bytes(noise));
  }
}

TEST(Encoding, UserFilesAreGbkUnlessTheyAreUtf8) {
  const std::pair<Bytes, const char*> cases[] = {
      {Utf8(u8"红色\r\n小"), "红色\r\n小"},
      {Utf8(u8"\uFEFFa"), "a"},
      {Bytes(std::string(Utf8(u8"红色，").raw()) + "\xE5\xB0"),
       "红色，?"},  // cut in its last character
      {BytesOfText("红色\r\n蓝色\n\n小"), "红色\r\n蓝色\r\n\r\n小"},
      {BytesOfText("小"), "小"}};  // two bytes that are a letter in UTF-8 as well
  for (const auto& [content, text] : cases) EXPECT_EQ(TextOfUserFile(content), text);
}

TEST(Encoding, EncodersKeepWhatTheirSitesAreUsedTo) {
  EXPECT_EQ(UrlEncodeGbk("中 a-b_c.d~"), "%D6%D0%20a-b_c.d%7E");
  EXPECT_EQ(UrlEncodeGbk("丂"), "%81%40");
  EXPECT_EQ(UrlEncodeGbk(GbkToUtf8("中")), "%E4%B8%AD");
  EXPECT_EQ(UrlEncodeText("中 a-b_c", {.keepSafe = true, .utf8 = true}), "%E4%B8%AD%20a-b%5Fc");
  EXPECT_EQ(UrlEncodeText("中 a-"), "%D6%D0%20%61%2D");
}

TEST(Encoding, Base64PadsToGroupsOfFour) {
  const std::pair<const char*, const char*> cases[] = {
      {"", ""}, {"f", "Zg=="}, {"fo", "Zm8="}, {"foo", "Zm9v"}, {"user:密码", "dXNlcjrD3MLr"}};
  for (const auto& [plain, encoded] : cases) EXPECT_EQ(EncodeBase64(BytesOfText(plain)), encoded);
}

TEST(Encoding, UnescapesTextsOfScripts) {
  const std::pair<const char*, const char*> cases[] = {
      {"", ""},
      {"%u4F60%u597d", "你好"},
      {R"(\u4f60\u597D)", "你好"},
      {R"(\\u4f60)", "你"},  // escaped twice
      {R"(http:\/\/a.com\/b%20c)", "http://a.com/b c"},
      {R"(<img src=\"a\">\n\x41)", "<img src=\"a\">\nA"},
      {"it's ’", "it's '"},
      {"a\r\nb{$}c", "a\r\nb\r\nc"},
      {"\ra", "a"},
      {R"(100% \u12 %u12)", "100% %u12 %u12"},
      {"乗\\\\", "乗\\"},  // the first character ends in the byte of a backslash
      {"\\u00a599\\u00a9", "￥99©"},
      {R"(a%u0000b\u0000c%00d)", "abcd"},
      {"%ud83d%ude00", "😀"},
      // A script engine refuses these as a whole.
      {"a\nb\rc", "a\nb\rc"},
      {"C:\\", "C:\\"},
      {R"(\xyz)", "xyz"}};
  for (const auto& [escaped, plain] : cases) {
    EXPECT_EQ(UnescapeViaScript(escaped), plain) << escaped;
  }
}

}  // namespace
}  // namespace vantorel

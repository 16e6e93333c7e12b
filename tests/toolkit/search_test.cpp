#include "toolkit/search.h"

#include <gmock/gmock.h>

#include <random>

namespace vantorel {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;

// The rule as it is told: from character to character, comparing at each.
size_t FindStepByStep(TextView text, TextView what, size_t from, Letters letters) {
  const auto size = [](TextView in, size_t at) {
    const auto byte = [&](size_t i) { return static_cast<uint8_t>(in[i]); };
    const auto isFirst = [&](size_t i) { return byte(i) > 0x80 && byte(i) < 0xFF; };
    const auto isDigit = [&](size_t i) { return byte(i) >= '0' && byte(i) <= '9'; };
    if (!isFirst(at) || at + 1 >= in.size()) return 1;
    if (byte(at + 1) >= 0x40 && byte(at + 1) != 0x7F) return 2;
    const bool isFour = at + 3 < in.size() && isDigit(at + 1) && isFirst(at + 2) && isDigit(at + 3);
    return isFour ? 4 : 1;
  };
  const auto folded = [&](TextView in) {
    std::string result(in);
    if (letters == Letters::kExact) return result;
    for (size_t at = 0; at < in.size(); at += size(in, at)) {
      if (in[at] >= 'A' && in[at] <= 'Z') result[at] += 'a' - 'A';
    }
    return result;
  };
  for (size_t at = from; at + what.size() <= text.size(); at += size(text, at)) {
    if (folded(text.substr(at, what.size())) == folded(what)) return at;
  }
  return kNotFound;
}

TEST(Search, FindsWhatAWalkFromCharacterToCharacterFinds) {
  std::mt19937 random(7);
  // Bytes that are letters, first and second bytes at once, digits as in "⭐", or none of these.
  const std::string bytes = "Aa\"3\xB0\xC1\xA1\x80\xFF\x7F";
  const auto text = [&](size_t most) {
    std::string result(random() % most, ' ');
    for (char& c : result) c = bytes[random() % bytes.size()];
    return result;
  };
  for (int round = 0; round < 50'000; ++round) {
    const std::string page = text(80), what = text(5) + "aA3\xA1\xC1"[random() % 5];
    const size_t from = random() % 4;
    for (const Letters letters : {Letters::kExact, Letters::kAnyCase}) {
      ASSERT_EQ(Find(page, what, from, letters), FindStepByStep(page, what, from, letters))
          << testing::PrintToString(page) << " " << testing::PrintToString(what) << " " << from;
    }
  }
}

TEST(Search, StaysQuickWhereEveryCharacterLooksLikeAMatch) {
  Text page;
  while (page.size() < 2'000'000) page += "啊";  // B0 A1
  EXPECT_EQ(CountOccurrences(page, "\xA1\xB0"), 0u);
  EXPECT_EQ(FindLast(page, "啊"), page.size() - 2);
}

TEST(Search, LetterCaseIsThatOfLatinLettersOnly) {
  const Text small = "\x81\x61", capital = "\x81\x41";  // two different characters
  EXPECT_FALSE(Contains(small, capital, Letters::kAnyCase));
  EXPECT_FALSE(SameText(small, capital));
  EXPECT_EQ(LowerCase("ABZ" + capital), "abz" + capital);
  EXPECT_EQ(UpperCase("abz" + small), "ABZ" + small);
  EXPECT_TRUE(SameText("Href=中", "hREF=中"));
  EXPECT_FALSE(SameText("[", "{"));
}

TEST(Search, StartsEndsAndCounts) {
  EXPECT_TRUE(StartsWith("HTTP://x", "http", Letters::kAnyCase));
  EXPECT_FALSE(StartsWith("ht", "http"));
  EXPECT_TRUE(EndsWith("图.JPG", ".jpg", Letters::kAnyCase));
  EXPECT_FALSE(EndsWith("\x81\x5C", "\\"));  // the second byte of a character
  EXPECT_EQ(FindLast("a/b/c", "/", 3), 1u);
  EXPECT_EQ(CountOccurrences("aaaa", "aa"), 2u);
  EXPECT_EQ(CountOccurrences("aAbA", "a"), 3u);
  EXPECT_EQ(CountOccurrences("aAbA", "a", true), 1u);
  EXPECT_EQ(CountOccurrences("abc", ""), 0u);
}

TEST(Search, ReplacesFromLeftToRight) {
  EXPECT_EQ(Replace("aaa", "aa", "a"), "aa");
  EXPECT_EQ(Replace("<BR>x<br>", "<br>", "，", Letters::kAnyCase), "，x，");
  EXPECT_EQ(Replace("abc", "", "x"), "abc");
  EXPECT_EQ(Remove("C:\\\x81\x5C\\", "\\"), "C:\x81\x5C");
}

TEST(Search, SplitsAndJoins) {
  EXPECT_THAT(Split("a||b|", "|"), ElementsAre("a", "", "b"));
  EXPECT_THAT(Split("|a", "|"), ElementsAre("", "a"));
  EXPECT_THAT(Split("", "|"), IsEmpty());
  EXPECT_THAT(Split("a|b", ""), ElementsAre("a|b"));
  EXPECT_EQ(Join({"a", "", "b"}, "\r\n"), "a\r\n\r\nb");
}

TEST(Search, TrimsBothKindsOfBlanks) {
  EXPECT_EQ(Trim(" 　 a　b\t　 "), "a　b\t");
  EXPECT_EQ(Trim("　 "), "");
  EXPECT_EQ(Trim("啊　"), "啊");  // B0 A1 A1 A1
  EXPECT_EQ(RemoveBlanks(" a　b c "), "abc");
}

TEST(Cuts, BetweenMarkers) {
  const Text page = "<b>one</b><b>two</b>";
  EXPECT_EQ(GetTextBetween("a=\"x\";", "a=#引号", "#引号"), "x");
  EXPECT_EQ(GetTextBetween(page, "<B>", "</B>"), "one");
  EXPECT_EQ(GetTextBetween(page, "<b>", "</b>", 9), "two");
  EXPECT_EQ(GetTextBetween(page, "<B>", "</b>", 0, Letters::kExact), "");
  EXPECT_EQ(GetTextBetween(page, "<b>", "<i>"), "");
  EXPECT_EQ(GetTextBetween(page, "", "</b>", 9), "<b>one");
  EXPECT_EQ(GetTextBetween(page, "<b>", ""), "");
}

TEST(Cuts, PiecesEndAtTheNextStartMarkerToo) {
  const Text page = "head,id=1;a,id=2,ID=;id=3";
  EXPECT_EQ(Piece(page, "id=", ";"), "1");
  EXPECT_EQ(Piece(page, "id=", ";", 2), "2,ID=");
  EXPECT_EQ(Piece(page, "id=", "a"), "1;");
  EXPECT_EQ(Piece(page, "id=", "|"), "1;a,");
  EXPECT_EQ(Piece(page, "id=", ";", 3), "3");
  EXPECT_EQ(Piece(page, "id=", ";", 4), "");
  EXPECT_THAT(Pieces(page, "id=", ";"), ElementsAre("1", "2,ID=", "3"));
  EXPECT_THAT(Pieces("id=", "id=", ";"), IsEmpty());
}

TEST(Cuts, EverythingBetweenTwoMarkers) {
  EXPECT_THAT(CutAllBetween("A1A2B A3", "A", "B"), ElementsAre("1A2", "2"));
  EXPECT_THAT(CutAllBetween("\"a\"b\"c\"", "\"", "\""), ElementsAre("a", "b", "c"));
  EXPECT_THAT(CutAllBetween("a1b a2b", "A", "B"), IsEmpty());
  EXPECT_THAT(CutAllBetween("a1b a2b", "A", "B", {.letters = Letters::kAnyCase, .from = 1}),
              ElementsAre("2"));
  EXPECT_THAT(
      CutAllBetween(
          "(1)(12)()", "(", ")",
          {.prefix = "<", .suffix = ">", .keepLeft = true, .keepRight = true, .lengthLimit = 6}),
      ElementsAre("(<1>)", "(<>)"));
}

TEST(Cuts, OverlappingTextsStayInProportionToThePage) {
  const Text page = Text(20'000, '{') + "a}{b}";
  const std::vector<Text> texts = CutAllBetween(page, "{", "}");
  EXPECT_LT(Join(texts, "").size(), 10 * page.size());
  EXPECT_THAT(texts, testing::IsSupersetOf({Text("a"), Text("b")}));
}

TEST(Cuts, ALongMarkerIsFoundLikeAShortOne) {
  const Text run(300, 'a');
  EXPECT_EQ(Find("红" + run + "aaB红", run + "b红", 0, Letters::kAnyCase), 4u);
  EXPECT_EQ(Find(run + "B", run + "b"), kNotFound);
  EXPECT_EQ(Find("\x81" + run, run), kNotFound);  // its first "a" is half of a character
}

TEST(Cuts, BeforeAndBehindAMarker) {
  EXPECT_EQ(UpTo("连衣裙-达令-达令", "-达令"), "连衣裙");
  EXPECT_EQ(UpTo("连衣裙", "-达令"), "连衣裙");
  EXPECT_EQ(After("a/b/c", "/"), "b/c");
  EXPECT_EQ(AfterLast("a/b/c", "/"), "c");
  EXPECT_EQ(AfterLast("abc", "/"), "");
}

TEST(Cuts, FromTheEnd) {
  const std::tuple<const char*, const char*, const char*, const char*> cases[] = {
      {"http://a/1.mp4 http://a/2.mp4 http", ".mp4", "http", "://a/2"},
      {"<b>1</b><a <b>25</b><a ", "</b><a ", ">", "25"},
      {"a.mp4 http", ".mp4", "http", ""},
      {"http://a", ".mp4", "http", ""},
      {"http://a", "", "http", ""},
      {"ab.mp4", ".mp4", "", "ab"}};
  for (const auto& [text, end, start, cut] : cases) {
    EXPECT_EQ(CutBetweenFromEnd(text, end, start), cut) << text;
  }
}

TEST(Search, KeepsTheFirstOfEqualParts) {
  EXPECT_EQ(RemoveDuplicateParts("a=1; b=2; a=1", "; "), "a=1; b=2");
  EXPECT_EQ(RemoveDuplicateParts("ab; b; AB; ", "; "), "ab; b; AB");
  EXPECT_EQ(RemoveDuplicateParts("x,,y,", ","), "x,,y");
}

}  // namespace
}  // namespace vantorel

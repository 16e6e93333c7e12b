// Without a batch folder, later batches meet the folders and files of earlier ones.
#include <gmock/gmock.h>

#include <fstream>

#include "platform/disk.h"
#include "platform/settings.h"
#include "platform/shared.h"
#include "platform/system.h"
#include "tests/pictures/pixels.h"
#include "tests/support/batch/started_batch.h"
#include "toolkit/search.h"

namespace vantorel {
namespace {

class OwnFolders : public StartedBatch {
 protected:
  // A letter is a picture; "!" behind it keeps it from arriving, so it is asked for twice, and a
  // capital is another address of the same picture.
  void Get(TextView link, TextView main, TextView description = {}, TextView title = "裙") {
    const auto tags = [](TextView letters) {
      Text html;
      for (const char letter : letters) {
        if (letter != '!') html += " <img src=\"//a.com/" + Text(1, letter) + ".jpg\" />";
      }
      return html;
    };
    const Text page = "<title>" + Text(title) + "-达令</title><ul da-detail" + tags(main) +
                      "\"><!--商品展示-->" + tags(description) + "<!--用户评论-->";
    const Text letters = Text(main) + description;
    fetched = Text();
    web.AnswerFirstWith([=, this](const HttpRequest& request) -> std::optional<HttpReply> {
      if (Contains(request.url, "daling")) return PageReply(page);
      const Text letter = Piece(request.url, "a.com/", ".");
      fetched.Change([&](Text& all) { all += letter; });
      if (Contains(letters, letter + "!")) return PageReply("", 503);
      return PictureReply(LowerCase(request.url), kWidthOfA + LowerCase(letter).at(0) - 'a');
    });
    Download("http://www.daling.com/" + Text(link));
  }
  // The pictures of a folder in the order of their names.
  Text In(TextView below) const {
    const Text path = saveFolder + "\\" + below + "\\";
    Text letters;
    for (const Text& name : ListFiles(path)) {
      letters += Piece(SourceOf(ReadFile(path + name)), "a.com/", ".");
    }
    return letters;
  }
  // The same with the colour of the mark behind each: "aR".
  Text Marked(TextView below) const {
    const Text path = saveFolder + "\\" + below + "\\";
    Text letters;
    for (const Text& name : ListFiles(path)) {
      const Picture picture = Picture::Read(path + name);
      const Color color = Pixels(picture).at(picture.width() / 2, picture.height() / 2);
      const bool isRed = (color & 0xFF) > 200, isBlue = color >> 16 > 200;
      letters += char('a' + picture.width() - kWidthOfA);
      letters += isRed == isBlue ? '-' : isRed ? 'R' : 'B';
    }
    return letters;
  }
  // None: the disk with its file is away.
  void UseMark(TextView color) {
    const Text file = folder.path("mark.bmp");
    const std::pair<TextView, TextView> settings[] = {
        {"开启图片水印", "是"}, {"主图水印", "是"}, {"水印文件", file}, {"水印模式", "a"}};
    for (const auto& [key, value] : settings) StoreSetting("下图水印", key, value);
    if (color.empty()) return static_cast<void>(RemoveFile(file));
    WriteFile(file, EncodeBmp(Canvas(50, 50, color == "R" ? 0xFF : 0xFF0000).picture()));
  }
  Text Folders() const {
    std::vector<Text> all;
    for (const Text& name : ListFolders(saveFolder))
      all.push_back(name + "=" + In(name + "\\主图"));
    return Join(all, " ");
  }
  void StartAnew(TextView settings = {}) {
    std::filesystem::remove_all(Path(""));
    CreateFolder(saveFolder);
    Open(Text(settings) + "\r\nxx13=是\r\nxx23=是\r\n文件夹标题=商品标题\r\n");
  }
  static constexpr int kWidthOfA = 20;
  std::filesystem::path Path(TextView below) const { return NativePath(saveFolder + "\\" + below); }

  Shared<Text> fetched;
};

TEST_F(OwnFolders, AnItemIsKnownByWhatItsLinkSaysOfIt) {
  const struct {
    TextView first, second;
    bool isSame;
  } cases[] = {{"detail-1", "detail-2", false},
               {"detail-1", "detail-1?spm=a1.2&utm_source=x#top", true},
               {"detail-x?itemID=1&wfr=c", "detail-x?ifr=share&itemId=1", true},
               {"detail-x?itemID=1", "detail-x?itemID=12", false},
               {"detail-x?g=1", "detail-x?g=2", false},
               {"detail-2#/goods/1", "detail-2#/goods/2", false},
               {"detail-x?from=a&data-gid=7", "detail-x?from=b&data-gid=7", true}};
  for (const auto& [first, second, isSame] : cases) {
    StartAnew();
    Get(first, "ab");
    Get(second, isSame ? "ab" : "cd");
    EXPECT_EQ(Folders(), isSame ? "裙=ab" : "裙=ab 裙_2=cd") << second;
    EXPECT_EQ(fetched.get().empty(), isSame) << second;
  }
}

// By the default names, by the line's number, and by a number that is made of it.
TEST_F(OwnFolders, AnItemKeepsTheFolderThatIsNamedAfterItsFirstBatch) {
  for (const Text fields : {"商品ID或日期", "行号_商品标题", "货号"}) {
    StartAnew("下载细节图=否\r\n下载属性图=否\r\n文件夹标题=" + fields);
    const auto download = [&](TextView links) {
      fetched = Text();
      Download(links);
      return fetched.get();
    };
    web.AnswerFirstWith([this](const HttpRequest& request) -> std::optional<HttpReply> {
      const Text picture = Piece(request.url, "a.com/", ".");
      fetched.Change([&](Text& all) { all += picture; });
      const Text id = Piece(request.url, "product-", ".");
      return picture.empty()
                 ? PageReply("<title>裙</title>hznzcn.com<img src='a.jpg' id='//a.com/" + id +
                             ".jpg'>")
                 : PictureReply(request.url);
    });
    const Text first = "http://www.hznzcn.com/product-1.html";
    EXPECT_EQ(download(first), "1") << fields;
    const std::vector<Text> before = ListFolders(saveFolder);
    setenv("TZ", "Asia/Tokyo", 1);
    tzset();
    EXPECT_EQ(download("http://www.hznzcn.com/product-2.html\r\n" + first), "2") << fields;
    const std::vector<Text> after = ListFolders(saveFolder);
    EXPECT_THAT(after, testing::SizeIs(2));
    EXPECT_THAT(after, testing::IsSupersetOf(before));
  }
}

TEST_F(OwnFolders, ADatedBatchLeavesNoRecords) {
  StartAnew("xx13=否");
  Get("detail-1\r\nhttp://www.daling.com/detail-1", "ab");
  EXPECT_EQ(fetched.get().size(), 2u);
  EXPECT_THAT(ListFiles(ProgramFolder() + "\\AlbumRecords"), testing::IsEmpty());
}

TEST_F(OwnFolders, ARetryGoesOnInTheItemsOwnFolder) {
  StartAnew();
  Get("detail-1", "ab");
  Get("detail-2", "x!");
  EXPECT_EQ(Folders(), "裙=ab");
  Get("detail-3", "cd!");
  std::filesystem::remove_all(Path("裙"));
  Get("detail-3", "cd");
  EXPECT_EQ(Folders(), "裙_2=cd");
  EXPECT_EQ(fetched.get(), "d");
}

TEST_F(OwnFolders, AFolderThatTheUserHasRenamedIsNotTakenForItsNamesake) {
  StartAnew();
  Get("detail-1", "ab");
  Get("detail-2", "cd");
  std::filesystem::remove_all(Path("裙"));
  std::filesystem::rename(Path("裙_2"), Path("裙"));
  Get("detail-1", "ab");
  EXPECT_EQ(Folders(), "裙=cd 裙_2=ab");
}

TEST_F(OwnFolders, AFolderWithoutARecordIsTheItemsOnlyWhenItsShortcutSaysSo) {
  for (const bool hasShortcut : {true, false}) {
    StartAnew(hasShortcut ? "xx9=是" : "xx9=否");
    Get("detail-x?data-gid=17", "ab");
    Get("detail-x?data-gid=7", "cd");
    std::filesystem::remove_all(NativePath(ProgramFolder() + "\\AlbumRecords"));
    Get("detail-x?spm=1&data-gid=7", "ncd");
    EXPECT_EQ(Folders(), hasShortcut ? "裙=ab 裙_2=ncd" : "裙=ab 裙_2=cd 裙_3=ncd");
  }
}

TEST_F(OwnFolders, AChangedGalleryEndsAsItIsNow) {
  const struct {
    TextView before, now, onDisk, fetched;
  } cases[] = {{"ab", "nab", "nab", "n"}, {"abc", "cba", "cba", ""},  {"abc", "bc", "bc", ""},
               {"abc", "ab", "abc", ""},  // what the site no longer has is not deleted
               {"ab", "n!b", "ab", "nn"}, {"ab", "na!b!", "nab", "n"}};
  for (const auto& [before, now, onDisk, wanted] : cases) {
    StartAnew();
    Get("detail-1", before);
    Get("detail-1", now);
    EXPECT_EQ(In("裙\\主图"), onDisk) << now;
    EXPECT_EQ(fetched.get(), wanted) << now;
  }
}

TEST_F(OwnFolders, TheLocalPageFollowsItsPicturesPastTheFilterForRepeats) {
  StartAnew("过滤重复=是");
  Get("detail-1", "m", "aAb");
  Get("detail-1", "m", "nbaA");
  EXPECT_EQ(In("裙\\细节图"), "nba");
  EXPECT_EQ(fetched.get(), "n");
  const Text page = TextOfBytes(ReadFile(saveFolder + "\\裙\\细节图\\详情.html"));
  EXPECT_EQ(Join(Pieces(page, "/00", ".jpg"), ""), "1233");
}

TEST_F(OwnFolders, PicturesComeAgainForAnotherMarkAlone) {
  StartAnew();
  const auto fetchedWith = [&](TextView key, TextView value) {
    StoreSetting("下图水印", key, value);
    Get("detail-1", "a", "c");
    return fetched.get();
  };
  StoreSetting("下图水印", "文字主图水印", "是");
  EXPECT_EQ(fetchedWith("文字水印内容左", "旧店"), "ac");
  EXPECT_EQ(fetchedWith("开启文字水印", "是"), "a");
  EXPECT_EQ(fetchedWith("开启文字水印", "是"), "");
  EXPECT_EQ(fetchedWith("文字水印内容左", "新店"), "a");
  EXPECT_EQ(ListFolders(saveFolder).size(), 1u);
}

TEST_F(OwnFolders, AnotherMarkReplacesThePicturesThatComeWithIt) {
  const struct {
    TextView before, now, mark, onDisk, fetched;
  } cases[] = {{"abcd", "acd", "B", "aBcBdB", "acd"},
               {"abc", "ab", "B", "aBbBcR", "ab"},  // the site may not have c any more
               {"abc", "nab!c", "B", "nBaBbRcB", "abbcn"},
               {"aAb", "aAb", "B", "aBbB", "Aab"},
               // While its file is away, there is nothing better than what is there.
               {"abc", "abc", "", "aRbRcR", ""},
               {"aAb", "nbaA", "", "n-bRaR", "n"}};
  for (const auto& [before, now, mark, onDisk, wanted] : cases) {
    StartAnew("过滤重复=是");
    UseMark("R");
    Get("detail-1", before);
    UseMark(mark);
    Get("detail-1", now);
    EXPECT_EQ(Marked("裙\\主图"), onDisk) << now;
    Text letters = fetched.get();
    std::ranges::sort(letters);
    EXPECT_EQ(letters, wanted) << now;
    UseMark("B");
    Get("detail-1", now);
    EXPECT_FALSE(Contains(Marked("裙\\主图"), "-")) << now;
  }
}

// One that has the marks or the width limit of its kind, and one that stays as it comes.
TEST_F(OwnFolders, APictureThatAnItemHasTwiceIsKnownUnderBothNames) {
  const struct {
    TextView link, page, otherPage, settings;
  } cases[] = {
      {"http://www.xiaomiyoupin.com/detail?gid=1",
       R"({"name":"裙","img800":"https://a.com/a.jpg","album":["https://a.com/a.jpg"]})"},
      {"http://www.amazon.com/dp/B01",
       R"(<link href="/dp/B01" rel="canonical"><span id="productTitle">裙</span>'colorImages': [
          {"hiRes":"https://a.com/b.jpg"}]
          <li id="color_name_0" data-dp-url="/dp/B02"><img alt="Red" src="https://a.com/a.jpg">)",
       R"(<link href="/dp/B02" rel="canonical">'colorImages': [{"hiRes":"https://a.com/a.jpg"}])",
       "xx19=是\r\nxx30=是\r\nnl30=15"},
      {"http://item.taobao.com/item.htm?id=523456789012",
       R"(<title>裙-淘宝网</title><ul id="J_UlThumb"><img src="//a.com/b.jpg"></ul>)",
       R"(<img data-src="//a.com/a.jpg">mdv-cfg='[{"img":"//a.com/a.jpg"}]')",
       "xx19=是\r\nxx31=是\r\nnl31=15"},
  };
  for (const auto& [link, page, otherPage, settings] : cases) {
    StartAnew("下载细节图=否\r\n导出CSV数据包=否\r\n" + Text(settings));
    UseMark("R");
    web.AnswerFirstWith([=, this](const HttpRequest& request) -> std::optional<HttpReply> {
      const Text letter = Piece(request.url, "a.com/", ".");
      fetched.Change([&](Text& all) { all += letter; });
      if (!letter.empty()) return PictureReply(request.url);
      return PageReply(ContainsAny(request.url, {"B02", "m.tmall"}) ? otherPage : page);
    });
    Download(link);
    const Text saved = Saved();
    fetched = Text();
    Download(link);
    EXPECT_EQ(fetched.get(), "") << link;
    EXPECT_EQ(Saved(), saved);
  }
}

TEST_F(OwnFolders, AnItemKeepsTheNumberInItsMarks) {
  StartAnew("下载细节图=否");
  for (const TextView key : {"开启文字水印", "文字主图水印"}) StoreSetting("下图水印", key, "是");
  StoreSetting("下图水印", "文字水印内容中", "b");
  Get("detail-1\r\nhttp://www.daling.com/detail-2", "ab!");
  Get("detail-2", "ab");
  EXPECT_EQ(fetched.get(), "b");
}

TEST_F(OwnFolders, AFileThatHoldsSomethingElseIsFetchedAgain) {
  StartAnew();
  Get("detail-1", "abc");
  CopyFileTo(saveFolder + "\\裙\\主图\\1.jpg", saveFolder + "\\裙\\主图\\2.jpg");
  Get("detail-1", "abc");
  EXPECT_EQ(Folders(), "裙=abc");
  EXPECT_EQ(fetched.get(), "b");
}

TEST_F(OwnFolders, ABatchNeverDrawsTheTagOfAnEarlierTable) {
  StartAnew("xx14=是");
  const Text stem = "下图记录_" + NumberText(Now().day);
  constexpr int kTags = 1 << 15;  // all that can be drawn
  for (int n = 0; n < kTags; ++n) std::ofstream(Path(stem + NumberText(100 + n) + ".xls"));
  web.AnswerFirstWith([](const HttpRequest& request) {
    return Contains(request.url, "/dp/")
               ? PageReply(
                     R"(<link href="/dp/B01" rel="canonical"><span id="productTitle">Cup</span>
                   'colorImages': {'initial': [{"hiRes":"https://m.amazon.com/a.jpg"}]})")
               : PictureReply(request.url);
  });
  Download("http://www.amazon.com/dp/B01");
  const std::vector<Text> files = ListFiles(saveFolder);
  ASSERT_EQ(files.size(), kTags + 1u);
  const Text tag = AfterLast(UpTo(files.front(), "."), "_");  // of "Vantorel_亚马逊主图外链"
  EXPECT_FALSE(FileExists(saveFolder + "\\下图记录_" + tag + ".xls")) << files.front();
}

}  // namespace
}  // namespace vantorel

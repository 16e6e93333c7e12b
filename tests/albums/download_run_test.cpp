#include "tools/download_run.h"

#include <gmock/gmock.h>

#include <thread>

#include "albums/album_pages.h"
#include "platform/disk.h"
#include "tests/support/batch/started_batch.h"
#include "toolkit/encoding.h"
#include "toolkit/search.h"

namespace vantorel {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;
using testing::StartsWith;

// "a b" stands for http://p.com/a.jpg and http://p.com/b.jpg.
std::vector<PictureToSave> Pictures(TextView names) {
  std::vector<PictureToSave> pictures;
  for (const Text& name : Split(names, " ")) pictures.push_back({"http://p.com/" + name + ".jpg"});
  return pictures;
}

class DownloadRunTest : public StartedBatch {
 protected:
  DownloadRunTest() { Open(); }

  // One run; its closing text.
  static Text DownloadAlbum(TextView name, TextView key, TextView pictures) {
    DownloadRun run;
    run.AlbumFolder({"店", name}, key).Save(Pictures(pictures));
    return run.ClosingText();
  }
  Text Source(TextView path) const {
    return GetTextBetween(SourceOf(ReadFile(saveFolder + "\\" + path)), "p.com/", ".");
  }
  std::vector<Text> Files(TextView path) const { return ListFiles(saveFolder + "\\" + path); }
  std::vector<Text> Folders(TextView path) const { return ListFolders(saveFolder + "\\" + path); }
};

TEST_F(DownloadRunTest, AlbumsOfOneNameKeepApartInOneRunAndAcrossRuns) {
  DownloadRun run;
  run.AlbumFolder({"店", "春装"}, "1").Save(Pictures("a"));
  run.AlbumFolder({"店", "春装"}, "2").Save(Pictures("b"));
  EXPECT_EQ(DownloadAlbum("春装", "3", "c"), "下载完成！成功 1 个");
  EXPECT_EQ(Source("店\\春装\\1.jpg") + Source("店\\春装_2\\1.jpg") + Source("店\\春装_3\\1.jpg"),
            "abc");
}

TEST_F(DownloadRunTest, TheSameAlbumAgainFetchesOnlyWhatIsMissing) {
  web.On("http://p.com/b.jpg", PageReply("<html>忙</html>"));
  web.On("http://p.com/b.jpg", PictureReply("http://p.com/b.jpg"));
  EXPECT_EQ(DownloadAlbum("1_春装", "7", "a b c"),
            "下载结束。成功 2 个，失败 1 个：部分图片或视频未下载到");
  EXPECT_THAT(Files("店\\1_春装"), ElementsAre("1.jpg", "3.jpg"));

  EXPECT_EQ(DownloadAlbum("2_春装", "7", "a b c"), "下载完成！成功 1 个，已存在 2 个");
  EXPECT_THAT(Folders("店"), ElementsAre("1_春装"));
  EXPECT_EQ(Source("店\\1_春装\\2.jpg"), "b");
  EXPECT_EQ(web.requests().size(), 4u);
}

TEST_F(DownloadRunTest, AnAlbumKeepsItsFolderWithinARunAndSharesNoneThatWasEmptied) {
  DownloadAlbum("春装", "old", "a");
  RemoveFile(saveFolder + "\\店\\春装\\1.jpg");
  DownloadRun run;
  run.AlbumFolder({"店", "春装"}, "new").Save(Pictures("b"));
  run.AlbumFolder({"店", "春装"}, "old").Save(Pictures("a"));
  run.AlbumFolder({"店", "2_春装"}, "new").Save(Pictures("b"));
  EXPECT_THAT(Folders("店"), ElementsAre("春装", "春装_2"));
  EXPECT_EQ(run.ClosingText(), "下载完成！成功 2 个，已存在 1 个");
}

TEST_F(DownloadRunTest, APictureAddedInFrontIsNotTakenForTheOneThatHadItsNumber) {
  DownloadAlbum("春装", "7", "a b");
  DownloadAlbum("春装", "7", "new a b");
  EXPECT_THAT(Files("店\\春装"), ElementsAre("1.jpg", "1_2.jpg", "2.jpg"));
  EXPECT_EQ(Source("店\\春装\\1.jpg") + Source("店\\春装\\1_2.jpg"), "anew");
}

TEST_F(DownloadRunTest, AFileThatWasDeletedAndWhoseNameWasTakenComesAgain) {
  DownloadAlbum("春装", "7", "a");
  RemoveFile(saveFolder + "\\店\\春装\\1.jpg");
  DownloadAlbum("春装", "7", "b");
  EXPECT_EQ(DownloadAlbum("春装", "7", "a"), "下载完成！成功 1 个");
  EXPECT_EQ(Source("店\\春装\\1.jpg") + Source("店\\春装\\1_2.jpg"), "ba");
}

TEST_F(DownloadRunTest, OutsideNamesStayInsideTheirFolder) {
  DownloadRun run;
  DownloadFolder album = run.AlbumFolder({"..", "../a\\b"}, "7");
  album.Save({{"http://p.com/a.jpg", "../../x"}, {"http://p.com/b.jpg", "con"}},
             {.fileName = OwnNames()});
  album.SaveText("...txt", "说明");
  EXPECT_THAT(Files("未命名\\ab"), ElementsAre("2.jpg", "x.jpg", "未命名.txt"));
  EXPECT_THAT(Files(""), IsEmpty());
}

TEST_F(DownloadRunTest, PicturesThatStayAsTheyCameThoughAWidthLimitWasWantedAreCounted) {
  constexpr std::string_view kFrame{",\0\0\0\0\1\0\1\0\0\2\2D\1\0", 15};
  const std::string moving =
      std::string("GIF89a\0\3\0\1\0\0\0", 13).append(kFrame).append(kFrame) + ";";
  web.On("http://p.com/a.jpg", PageReply(moving));
  web.On("http://p.com/c.jpg", PageReply(moving));
  DownloadRun run;
  run.AlbumFolder({"店"}, "1").Save(Pictures("a b c"), {.finishing = {.widthLimit = 10}});
  EXPECT_EQ(run.ClosingText(), "下载完成！成功 3 个，2 张动图保持原样，未加水印或缩小");
  EXPECT_EQ(ReadFile(saveFolder + "\\店\\1.jpg").raw(), moving);
}

TEST_F(DownloadRunTest, ASitesIconIsNoPictureButASmallOrRepeatedOneIs) {
  const auto bytes = [](std::string_view raw) { return Bytes(std::string(raw)); };
  const Bytes icon = bytes({"\0\0\1\0\1\0\x10\x10\0\0\1\0\x20\0\4\0\0\0\x16\0\0\0data", 26});
  const Bytes gif = bytes({"GIF89a\1\0\1\0\0\0\0,\0\0\0\0\1\0\1\0\0\2\2D\1\0;", 29});
  const Bytes small = PictureReply("same", 300, 40).body, large = PictureReply("same", 800, 9).body;
  const struct {
    std::vector<Bytes> pictures;
    Text said;
    size_t files;
  } cases[] = {
      {{icon}, "下载结束。成功 0 个，失败 1 个", 0},
      {{gif, small}, "下载结束。成功 1 个，失败 1 个", 1},
      {{small}, "下载完成！成功 1 个", 1},
      {{small, small}, "下载完成！成功 2 个", 2},
      {{small, small, small}, "下载结束。成功 0 个，失败 3 个", 0},
      {{small, small, small, large}, "下载完成！成功 4 个", 4},
      {{large, large, large}, "下载完成！成功 3 个", 3},
  };
  for (const auto& c : cases) {
    const Text album = NumberText(&c - cases);
    Text names;
    for (size_t i = 0; i < c.pictures.size(); ++i) {
      const Text name = album + "_" + NumberText(i);
      names += name + " ";
      web.On("http://p.com/" + name + ".jpg",
             {.status = 200, .complete = true, .body = c.pictures[i]});
    }
    EXPECT_THAT(DownloadAlbum(album, album, names), StartsWith(c.said));
    EXPECT_EQ(Files("店\\" + album).size(), c.files) << album;
  }
}

TEST_F(DownloadRunTest, ATextReplacesOnlyItsOwnEarlierSelf) {
  for (const Text version : {"旧", "新"}) {
    DownloadRun run;
    DownloadFolder shop = run.CommonFolder({"店"});
    shop.SaveText("春装.txt", "草稿", "1");
    shop.SaveText("春装.txt", version + "一", "1");
    run.CommonFolder({"店"}).SaveText("春装.txt", version + "二", "2");
  }
  EXPECT_THAT(Files("店"), ElementsAre("春装.txt", "春装_2.txt"));
  EXPECT_EQ(TextOfBytes(ReadFile(saveFolder + "\\店\\春装.txt")), "新一");
  EXPECT_EQ(TextOfBytes(ReadFile(saveFolder + "\\店\\春装_2.txt")), "新二");
}

TEST_F(DownloadRunTest, APartialTextReplacesItsEarlierSelfOnlyWhenNoLineIsLost) {
  const std::pair<Text, Text> runs[] = {{"a\r\nb\r\n", "a\r\nb\r\n"},
                                        {"a\r\n", "a\r\nb\r\n"},
                                        {"x\r\ny\r\na\r\n", "a\r\nb\r\n"},
                                        {"x\r\na\r\nb\r\n", "x\r\na\r\nb\r\n"}};
  for (const auto& [text, stands] : runs) {
    DownloadRun().CommonFolder({"店"}).SavePartialText("表.xls", text);
    EXPECT_EQ(TextOfUserFile(ReadFile(saveFolder + "\\店\\表.xls")), stands);
  }
}

TEST_F(DownloadRunTest, TheWalkThroughAnAlbumEndsAndTellsOfPagesThatFail) {
  constexpr TextView kGone = "<title>404</title>";
  const Text kMore = R"(={"more":true})", kNone = R"(={"more":false,"list":[]})",
             kNoneButMore = R"(={"more":true,"list":[]})";
  const struct {
    int count;
    // Of two pictures. "[]" is the album's page without any, "<p>" a notice; "!" does not arrive,
    // nor does any behind these. What follows a "|" comes when the page is asked for again.
    std::vector<Text> pages;
    Text pictures;  // "-" keeps a number free
    int read, failed;
    Text said;
  } cases[] = {
      {2, {"a b"}, "ab", 3, 0, "下载完成！"},
      {2, {"a b", "<p>|c"}, "abc", 3, 0, "下载完成！"},
      {2, {"a b", "c d", "e"}, "abcde", 3, 0, "下载完成！"},
      {2, {"a b", "c d", "c d"}, "abcd", 3, 0, "下载完成！"},
      {4, {"a b", "c d", "!"}, "abcd", 4, 0, "下载完成！"},
      {0, {"a b", "c", "c"}, "abc", 4, 0, "下载完成！"},
      {0, {"a b", "[]"}, "ab", 3, 0, "下载完成！"},
      {0, {"a b", "[]|c d", "<p>|e", "[]"}, "abcde", 7, 0, "下载完成！"},
      {0, {"a b" + kMore, kNone}, "ab", 3, 0, "下载完成！"},
      {0, {"a b" + kMore, "[]|c" + kMore, kNone}, "abc", 5, 0, "下载完成！"},
      {0, {"a b" + kMore, kNoneButMore, "e", "[]"}, "ab--e", 6, 1, "【春装 第 2 页】网站繁忙"},
      {0, {"a b" + kMore, "a b" + kMore, "e", "[]"}, "ab--e", 6, 1, "【春装 第 2 页】网站繁忙"},
      {0, {"a b", kGone, kGone}, "ab", 3, 0, "下载完成！"},
      {0, {"a b", kGone, "e", "[]"}, "ab--e", 5, 1, "【春装 第 2 页】页面已不存在"},
      {0, {"a b", kGone, "[]"}, "ab", 4, 1, "【春装 第 2 页】页面已不存在"},
      {0, {"a b", "<p>", "e", "[]"}, "ab--e", 6, 1, "：【春装 第 2 页】页面无法识别"},
      {0, {"a b"}, "ab", 5, 2, "网络连接失败"},
      {5, {"a b", "!|c d", "e"}, "abcde", 4, 0, "下载完成！"},
      {5, {"a b", "!", "e"}, "ab--e", 4, 1, "网络连接失败；【春装】共 5 张，只找到 3 张"},
      {6, {"a b", "a b|c d", "e f", "[]"}, "abcdef", 5, 0, "下载完成！"},
      {5, {"a b", "[]", "e"}, "ab--e", 4, 1, "【春装 第 2 页】网站繁忙；【春装】共 5 张"},
      {3, {"a b", "[]"}, "ab", 3, 0, "成功 0 个：【春装】共 3 张，只找到 2 张"},
      {99, {"a b", "[]", "[]"}, "ab", 5, 0, "成功 0 个：【春装】共 99 张，只找到 2 张"},
      {6, {"a b", "c", "c", "[]"}, "abc", 5, 0, "成功 0 个：【春装】共 6 张，只找到 3 张"},
      {3, {"a b", "<p>"}, "ab", 3, 1, "【春装 第 2 页】页面无法识别；【春装】共 3 张"},
      {9, {"", ""}, "", 4, 2, "【春装】页面无法识别"},
      {9, {kGone}, "", 1, 1, "【春装】页面已不存在"},
      {9, {"<p>该相册已加密</p>"}, "", 1, 1, "【春装】未公开"},
      {9, {R"({"success":false,"msg":"\u9700\u8981\u5bc6\u7801"})"}, "", 1, 1, "【春装】未公开"},
  };
  ShortenPauses(100);
  for (const auto& c : cases) {
    DownloadRun run;
    DownloadFolder album = run.CommonFolder({"店"});
    int read = 0;
    std::map<int, size_t> asked;
    const auto readPage = [&](int number) -> Page {
      ++read;
      if (size_t(number) > c.pages.size()) return {.trouble = Trouble::kNoConnection};
      const std::vector<Text> answers = Split(c.pages[size_t(number) - 1] + "|", "|");
      const Text text = answers[std::min(asked[number]++, answers.size() - 1)];
      return text == "!" ? Page{.trouble = Trouble::kNoConnection} : Page{text};
    };
    const auto cut = [](const Text& page) {
      return Pictures(page.substr(0, TextView(page).find_first_of("<[={")));
    };
    Text found;
    for (const PictureToSave& picture :
         PicturesOfAlbum({"春装", c.count, 2, readPage, "[]", cut}, album)) {
      found += picture.address.empty() ? "-" : GetTextBetween(picture.address, "p.com/", ".");
    }
    SCOPED_TRACE(Join(c.pages, "，"));
    EXPECT_EQ(found, c.pictures);
    EXPECT_EQ(read, c.read);
    EXPECT_EQ(run.counts().failedPages, c.failed);
    EXPECT_TRUE(Contains(run.ClosingText(), c.said)) << run.ClosingText();
  }
  ShortenPauses(1);
}

TEST(LineThatIsAway, CostsFewAlbumsAndNoChainThatHasBegunButASilentServerIsNotAskedAgain) {
  ShortenPauses(100);
  int read = 0;
  const auto takes = [&](PageWalk& walk, int number, int losses,
                         std::chrono::milliseconds each = {}) {
    read = 0;
    return walk.Takes(number, [&] {
      std::this_thread::sleep_for(each);
      const bool isLost = ++read <= losses;
      return ListPage{
          {.trouble = isLost ? Trouble::kNoConnection : Trouble::kNone, .url = "http://away.com/"},
          isLost ? std::vector<Text>() : std::vector{NumberText(number)}};
    });
  };
  const auto lost = [](int, Trouble) {};
  PageWalk first("[]", lost), second("[]", lost, PageWalk::kChain), third("[]", lost);
  EXPECT_FALSE(takes(first, 1, 99));
  EXPECT_TRUE(takes(second, 1, 1));
  EXPECT_TRUE(takes(second, 2, 15));
  EXPECT_FALSE(takes(first, 1, 99));
  EXPECT_FALSE(takes(third, 1, 99, std::chrono::milliseconds(5100)));
  EXPECT_EQ(read, 1);
  ShortenPauses(1);
}

TEST(CutJson, IsToldThoughItsFirstEntriesAreTaken) {
  for (const auto& [reply, isCut] : {std::pair<Text, bool>{R"({"list":[{"a":1},{"a")", true},
                                     {R"(var list={"list":[{"a":1})", true},
                                     {"cb({\"list\":[\"{\"]}) \t\n", false},
                                     {"<script>f({</script>", false}}) {
    PageWalk walk(IsOrderlyJson, [](int, Trouble) {});
    EXPECT_TRUE(walk.Takes(1, [&] { return ListPage{{reply}, {"a"}}; }));
    EXPECT_EQ(walk.lostAny(), isCut) << reply;
  }
}

TEST(OrderlyJson, IsNoErrorAndSaysThatThereIsNothing) {
  for (const Text reply :
       {"[]", R"(var list1={"isSuccess":true,"dataList":[]};)", R"({"errcode":0})",
        R"({"status":1,"data":{"object_list":[]}})", R"({"result":"SUCCESS","error":null})",
        R"({"code":1,"msg":"success","products":[]})", R"({"msg":"没有更多了","data":[]})",
        R"({"code":"100000","msg":"","data":""})"}) {
    EXPECT_TRUE(IsOrderlyJson(reply)) << reply;
  }
  for (const Text reply :
       {"", "{}", R"({"success":false,"list":[]})", R"({"code":500,"data":[]})", R"({"status":0})",
        R"({"msg":"系统繁忙","data":[]})", R"({"error":{"id":3},"data":[]})",
        R"({"msg":"人太多了","data":[]})", R"({"ok":0,"data":[]})", R"({"retCode":-1,"data":[]})",
        R"({"errcode":0,"list":[{"a")", "<script>var ads = []</script>"}) {
    EXPECT_FALSE(IsOrderlyJson(reply)) << reply;
  }
}

}  // namespace
}  // namespace vantorel

#include "albums/wechat/window.h"
#include "platform/disk.h"
#include "tests/support/batch/started_batch.h"
#include "tests/support/ui.h"
#include "toolkit/search.h"

namespace vantorel {
namespace {

// A shop with one album on each page: the one of page N has the pictures "Na" and "Nb" and a video.
class WechatWindow : public StartedBatch {
 protected:
  static constexpr int64_t kNewest = 1'551'783'600'000;

  WechatWindow() {
    ShortenPauses(100);
    web.On("https://www.szwego.com/*", PageReply(""));
    for (int page = 1; page <= 6; ++page) {
      const Text n = NumberText(page);
      Answer(page, PageReply("{\"shop_name\":\"店\",\"share_time\":0,\"time_stamp\":" +
                             NumberText(kNewest - page) + ",\"title\":\"鞋\",\"link\":\"g/0000" +
                             n + "\",\"videoURL\":\"http://v.szwego.com/" + n +
                             ".mp4\",\"imgsSrc\":[\"//p.com/" + n + "a.jpg\",\"//p.com/" + n +
                             "b.jpg\"]}"));
    }
    Open(
        "[下图水印]\r\n图片品质=90\r\n文字主图水印=是\r\n开启文字水印=是\r\n文字水印内容中="
        "b\r\n字号=8");
    tool.Open();
    tool.编辑框1.SetText(kLine);
    for (CheckBox* record : {&tool.选择框7, &tool.选择框8, &tool.选择框9})
      record->SetChecked(false);
  }
  ~WechatWindow() override {
    tool.Close();
    ShortenPauses(1);
  }

  static Text AddressOf(int page) {
    return "https://www.szwego.com/service/*page_index=1" +
           (page == 1 ? Text() : "&time_stamp=" + NumberText(kNewest - page + 1)) + "&_=*";
  }
  void Answer(int page, HttpReply reply) { web.On(AddressOf(page), std::move(reply)); }
  void Run(int first, int last) {
    tool.编辑框2.SetText(NumberText(first));
    tool.编辑框3.SetText(NumberText(last));
    Click(tool.按钮1);
    ASSERT_TRUE(WaitUntil([&] { return tool.按钮1.enabled(); }));
  }

  const Text kLine = "https://www.szwego.com/#/shop_detail/A1";
  WechatAlbumWindow& tool = TheWindow<WechatAlbumWindow>();
};

TEST_F(WechatWindow, PagesThreeToFourAreThoseWithTheirVideosBesideThePictures) {
  tool.选择框2.SetChecked(true);
  tool.选择框10.SetChecked(false);
  Run(4, 3);
  EXPECT_EQ(Saved(),
            "店\\图片及视频\\1_鞋00003\\00003.mp4 = http://v.szwego.com/3.mp4\n"
            "店\\图片及视频\\1_鞋00003\\1.jpg = http://p.com/3a.jpg\n"
            "店\\图片及视频\\1_鞋00003\\2.jpg = http://p.com/3b.jpg\n"
            "店\\图片及视频\\2_鞋00004\\00004.mp4 = http://v.szwego.com/4.mp4\n"
            "店\\图片及视频\\2_鞋00004\\1.jpg = http://p.com/4a.jpg\n"
            "店\\图片及视频\\2_鞋00004\\2.jpg = http://p.com/4b.jpg\n");
  EXPECT_EQ(tool.超级列表框1.cell(0, tool.kKind), "混合");
}

TEST_F(WechatWindow, VideosAloneComeWhereverTheyAreToLie) {
  ChooseItem(tool.组合框1, "一级分类");
  tool.选择框1.SetChecked(false);
  tool.选择框2.SetChecked(true);
  tool.选择框3.SetChecked(false);
  tool.选择框10.SetChecked(false);
  Run(1, 1);
  EXPECT_EQ(Saved(), "店\\鞋00001.mp4 = http://v.szwego.com/1.mp4\n");
}

TEST_F(WechatWindow, WithoutFoldersNumbersGoOnAndALaterRunOverwritesNothing) {
  ChooseItem(tool.组合框1, "不分类");
  Run(2, 3);
  Run(1, 2);
  EXPECT_EQ(Saved(),
            "店\\00001.jpg = http://p.com/2a.jpg\n"
            "店\\00001_2.jpg = http://p.com/1a.jpg\n"
            "店\\00002.jpg = http://p.com/2b.jpg\n"
            "店\\00002_2.jpg = http://p.com/1b.jpg\n"
            "店\\00003.jpg = http://p.com/3a.jpg\n"
            "店\\00004.jpg = http://p.com/3b.jpg\n");
  EXPECT_EQ(tool.状态条1.text(), "下载完成！成功 2 个，已存在 2 个");
}

TEST_F(WechatWindow, TheWatermarkNumbersThePicturesOfTheWholeRun) {
  web.On("http://p.com/*", PictureReply("http://p.com/same.jpg", 60, 40));
  tool.选择框5.SetChecked(true);
  Run(1, 2);
  const auto first = [&](TextView album) {
    return ReadFile(saveFolder + "\\店\\图片\\" + album + "\\1.jpg");
  };
  EXPECT_FALSE(first("2_鞋00002").empty());
  EXPECT_NE(first("1_鞋00001"), first("2_鞋00002"));
}

TEST_F(WechatWindow, ADescriptionWithQuotesIsWholeAndTheTableNamesAFolderOfThisSystem) {
  web.AnswerFirstWith([](const HttpRequest&) {
    return PageReply(R"({"shop_name":"店","share_time":0,"time_stamp":1,"link":"g/00001",)"
                     R"("title":"\"+真皮\" A\u0026B\ud83d\ude00\n价\u003d9"})");
  });
  tool.选择框6.SetChecked(true);
  tool.选择框8.SetChecked(true);
  Run(1, 1);
  const Text album = saveFolder + "\\店\\图片\\1_+真皮 A&B 价＝900001\\";
  EXPECT_EQ(TextOfBytes(ReadFile(album + "+真皮 A&B 价＝900001.txt")),
            "\"+真皮\" A&B 价＝9\r\n\r\n\r\n");
  const std::vector<Text> cells = Split(TextOfBytes(ReadFile(saveFolder + "\\店\\店.xls")), "\t");
  EXPECT_EQ(cells.at(5), R"("'""+真皮"" A&B 价＝9")");
  EXPECT_EQ(cells.at(6), "\"" + ShownPath(album) + "\"");
}

TEST_F(WechatWindow, AFeedIsReadHoweverItsJsonIsWritten) {
  web.AnswerFirstWith([](const HttpRequest& request) -> std::optional<HttpReply> {
    if (!Contains(request.url, "/service/")) return std::nullopt;
    return PageReply(R"({"result": {"shop": {"shop_name": "\u5e97"}, "goods_list": [
        {"imgsSrc": ["https:\/\/p.com\/a.jpg?v\u003d1", "https:\/\/p.com\/[b].jpg"],
         "tags": [{"title": "新款"}], "title": "鞋", "link": "g\/00001", "share_time": 0},
        {"imgsSrc": [ "//p.com/c.jpg" ], "title": "帽", "link": "g/00002", "share_time": 0}]}})");
  });
  web.On("http://p.com/*", PictureReply("http://p.com/same.jpg"));
  Run(1, 1);
  EXPECT_EQ(Remove(Saved(), " = http://p.com/same.jpg"),
            "店\\图片\\1_鞋00001\\1.jpg\n店\\图片\\1_鞋00001\\2.jpg\n店\\图片\\2_帽00002\\1.jpg\n");
  EXPECT_TRUE(Contains(Join(web.requests(), " "), "http://p.com/a.jpg?v=1"));
}

TEST_F(WechatWindow, ARunThatBreaksOffLeavesTheWholeTableOfAnEarlierOne) {
  const auto rows = [&] {
    return Split(TextOfBytes(ReadFile(saveFolder + "\\店\\店.xls")), "\r\n").size() - 1;
  };
  tool.选择框6.SetChecked(true);
  Run(1, 3);
  web.AnswerFirstWith([](const HttpRequest& request) -> std::optional<HttpReply> {
    if (Contains(request.url, "time_stamp=")) return PageReply("");
    return std::nullopt;
  });
  Run(1, 3);
  EXPECT_EQ(rows(), 3u);
  Run(1, 1);  // whole, and what the user has asked for
  EXPECT_EQ(rows(), 1u);
}

TEST_F(WechatWindow, TheFirstPageInPlaceOfTheThirdIsTold) {
  web.AnswerFirstWith([](const HttpRequest& request) -> std::optional<HttpReply> {
    if (!Contains(request.url, "time_stamp=" + NumberText(kNewest - 2))) return std::nullopt;
    return PageReply("{\"share_time\":0,\"time_stamp\":" + NumberText(kNewest - 1) + "}");
  });
  Run(1, 6);
  EXPECT_EQ(tool.状态条1.text(),
            "下载结束。成功 4 个，1 个页面未能下载：【店 第 3 页】页面无法识别");
}

TEST_F(WechatWindow, ALineWhosePagesFailSaysWhyAndStaysInTheBox) {
  const struct {
    int page;
    HttpReply reply;
    Text said;
  } cases[] = {
      {1, PageReply("{\"errcode\":0}"), "没有相册"},
      {1, PageReply("{\"errmsg\":\"系统优化成功，请重新登陆\"}"), "【A1 第 1 页】需要登录或验证"},
      {2, PageReply("", 502), "【店 第 2 页】网络连接失败"},
      {2, PageReply("{\"errcode\":9}"), "【店 第 2 页】页面无法识别"},
      {2, PageReply(R"({"success":false,"list":[]})"), "【店 第 2 页】页面无法识别"},
      {2, PageReply(R"({"list":[{"share_time":0,"time_stamp":1,"imgs)"), "【店 第 2 页】"},
  };
  tool.选择框11.SetChecked(true);
  for (const auto& test : cases) {
    web.AnswerFirstWith([test](const HttpRequest& request) -> std::optional<HttpReply> {
      const bool isLater = Contains(request.url, "time_stamp=");
      if (Contains(request.url, "/service/") && isLater == (test.page > 1)) return test.reply;
      return std::nullopt;
    });
    Run(1, 3);
    EXPECT_TRUE(Contains(tool.状态条1.text(), test.said)) << tool.状态条1.text();
    EXPECT_EQ(tool.编辑框1.text(), kLine);
  }
}

TEST_F(WechatWindow, OptionGroupsPopUpUnderTheirTickedBoxAndGoWithTheMouse) {
  const auto shownAt = [&](int left, int top) {
    MoveMouse(tool, left, top);
    return Text(tool.分组框1.visible() ? "1" : "") + (tool.分组框2.visible() ? "2" : "");
  };
  EXPECT_EQ(CaptionsWithoutRoom(tool), std::vector<Text>());
  EXPECT_EQ(shownAt(700, 300), "");
  EXPECT_EQ(shownAt(200, 90), "");
  EXPECT_EQ(shownAt(100, 90), "1");
  EXPECT_EQ(shownAt(300, 190), "1");
  tool.选择框2.SetChecked(true);
  EXPECT_EQ(shownAt(200, 90), "2");
  EXPECT_EQ(shownAt(200, 130), "2");
  EXPECT_EQ(shownAt(460, 130), "");
}

}  // namespace
}  // namespace vantorel

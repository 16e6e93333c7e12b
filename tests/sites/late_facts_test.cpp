// Today's pages of Taobao and AliExpress, whose scripts bring the description: a batch, the real
// browser, and shops that fill it in different ways.
#include <gmock/gmock.h>

#include <thread>

#include "browser/browser_windows.h"
#include "tests/support/batch/started_batch.h"
#include "tests/support/members_site.h"

namespace vantorel {
namespace {

using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;

// The description's frame lies far down, with an advert behind it.
Text Body(const Text& id, const Text& inFrame, const Text& script) {
  // The fixed heights keep the frame out of view until somebody scrolls, whether or not a picture
  // loads. The script that is passed in can use two names: `frame`, the description's element, and
  // `inView`, which calls back once when an element comes into view. The observer disconnects
  // before the callback, so a fill can't run twice.
  return "<style>img{display:block;height:500px}</style><div style='height:3000px'></div>"
         "<div id=\"" +
         id + "\">" + inFrame +
         "</div><img src='//a.com/advert.jpg'>"
         "<div style='height:2000px'></div><script>const frame = document.getElementById('" +
         id +
         "'); const inView = (element, then) => new IntersectionObserver((seen, observer) => {"
         "if (seen.some(one => one.isIntersecting)) observer.disconnect(), then();"
         "}).observe(element);" +
         script + "</script>";
}
Text TaobaoPage(const Text& inFrame, const Text& script) {
  return R"(<!doctype html><title>红裙-淘宝网</title><script>var a = window.__ICE_APP_CONTEXT__;
var b = {"loaderData":{"home":{"data":{"res":{"item":{"title":"红裙","images":["//a.com/main.jpg"]}}}}}};
</script>)" +
         Body("imageTextInfo-content", inFrame, script);
}
// The visible source is a placeholder and the real address sits in data-src, so the expected name
// is d1.jpg and never s.gif.
const Text kFill = "frame.innerHTML = '<img src=//a.com/s.gif data-src=//a.com/d1.jpg>'";

class LateFacts : public StartedBatch {
 protected:
  LateFacts() {
    // The setting outlives the test, so the destructor puts it back to 1.
    ShortenPauses(2);
    web.On({"*/piece"}, [](const HttpRequest&) {
      // Late enough that a description can look finished while a part of it is still on its way.
      std::this_thread::sleep_for(std::chrono::seconds(2));
      return PageReply("");
    });
    web.On("*/lost", {.status = 502});
    web.On("*/lost", PageReply(""));
  }
  ~LateFacts() override { ShortenPauses(1); }

  void OpenWith(const Text& settings = {}) {
    // The caller's lines come last, so they may open a section of their own, as the AliExpress
    // test does.
    Open("删除已下载=是\r\n下载手机详情=否\r\n" + settings);
  }
  Text Item(int id, const Text& page) {
    const Text link = "http://item.taobao.com/item.htm?id=" + NumberText(id);
    // Registers the page and returns its address as a line for the address box, so that links can
    // simply be added up.
    web.On(link, PageReply(page));
    return link + "\r\n";
  }
  // The names at the site of the pictures in that folder, item by item.
  std::vector<Text> Pictures(const Text& folder) const {
    std::vector<Text> names;
    for (const Text& line : Split(Saved(), "\n")) {
      // A line counts when its path runs through the folder and it names a web address; what
      // follows the last slash is the picture's name.
      if (Contains(line, "\\" + folder + "\\") && Contains(line, " = http")) {
        names.push_back(AfterLast(line, "/"));
      }
    }
    return names;
  }

  BrowserWindow& browser = TheWindow<ItemPageBrowserWindow>();
};

TEST_F(LateFacts, GivesExactlyTheDescriptionHoweverItComes) {
  OpenWith("导出CSV数据包=否\r\n");
  const auto addWith = [](Text piece, Text picture) {
    // Adds the picture only when the reply is ok, so a failed request leaves the description
    // without it.
    return "; fetch('/" + piece + "').then(reply => reply.ok && " +
           "frame.insertAdjacentHTML('beforeend', '<img src=//a.com/" + picture + ">'))";
  };
  // Fills itself without any scrolling: d1 replaces the loading picture after 2 seconds, and d2
  // follows when the slow piece has arrived.
  Text links = Item(
      1, TaobaoPage("<img src='//a.com/loading.gif'>",
                    "setTimeout(() => { " + kFill + addWith("piece", "d2.jpg") + "; }, 2000)"));
  // Waits for a scroll that brings the frame into the window, then shows three placeholders, each
  // of which becomes a picture only when it is seen itself. Jumping to the end of the page would
  // miss some.
  links += Item(2, TaobaoPage("加载中…", R"(onscroll = () => {
    if (frame.getBoundingClientRect().top > innerHeight) return;
    onscroll = null;
    frame.innerHTML = '<img src=//a.com/s.gif>'.repeat(3);
    [...frame.children].forEach((img, n) => inView(img, () => img.src = `/e${n}.jpg`));
  })"));
  // Each picture brings a spinner that, once seen, gives way to the next picture a second later.
  // As n runs from 0 to 2, the chain ends after f2 with no spinner left.
  links += Item(3, TaobaoPage("", R"(const add = n => {
    frame.insertAdjacentHTML('beforeend', `<img src=//a.com/f${n}.jpg><p class=spinner>.</p>`);
    const more = frame.lastChild;
    inView(more, () => setTimeout(() => (more.remove(), n < 2 && add(n + 1)), 1000));
  };
  inView(frame, () => add(0)))"));
  // Text alone is a complete description; it adds no name to the expected list.
  links += Item(4, TaobaoPage("", "inView(frame, () => frame.innerHTML = '<p>纯棉，均码</p>')"));
  // g2.jpg can appear only after an ok reply to this request.
  links += Item(
      5, TaobaoPage("", "inView(frame, () => { " + kFill + addWith("lost", "g2.jpg") + "; })"));
  Start(links);
  bool seen = false;
  // Looks at the browser again and again, because a window that showed up briefly would be gone by
  // the end. An empty address box means that the finished links were removed, which ends the wait
  // early.
  WaitUntil([&] { return (seen |= browser.visible()) || window.编辑框4.text().empty(); },
            std::chrono::seconds(60));
  WaitForEnd();
  EXPECT_FALSE(seen);
  // The names come in the order of the items: 1, 2, 3 and 5, as the fourth has none.
  EXPECT_THAT(Pictures("细节图"), ElementsAre("d1.jpg", "d2.jpg", "e0.jpg", "e1.jpg", "e2.jpg",
                                              "f0.jpg", "f1.jpg", "f2.jpg", "d1.jpg", "g2.jpg"));
  EXPECT_THAT(window.标签1.text(), HasSubstr("全部下载完毕"));
}

TEST_F(LateFacts, TakesADescriptionWithoutPicturesForAWholeOne) {
  OpenWith("导出CSV数据包=否\r\n");
  Text links;
  // The last text asks the reader to wait, much like a loading note, but it is the shop's own
  // finished description.
  for (const Text inFrame : {"<video src='//a.com/v.mp4' style='height:90px'></video>",
                             "<iframe src='//a.com/shop.htm'></iframe>", "<p>拍下后请稍候…</p>"}) {
    // The length of the list so far serves as the id. It grows with each link, so no two items
    // share an address.
    links += Item(int(links.size()),
                  TaobaoPage("", "inView(frame, () => frame.innerHTML = `" + inFrame + "`)"));
  }
  Download(links + Item(4, TaobaoPage("", kFill)));
  EXPECT_THAT(window.标签1.text(), HasSubstr("全部下载完毕"));
  EXPECT_THAT(Pictures("细节图"), ElementsAre("d1.jpg"));
}

TEST_F(LateFacts, TellsOneThatNeverComesAndStopsWaitingUntilTheNextBatch) {
  // Waiting for something that never comes has to run out quickly here.
  ShortenPauses(100);
  OpenWith("导出CSV数据包=否\r\n");
  // Three ways to stay unfinished: an empty frame, a skeleton with a caption, and a lone
  // placeholder picture.
  Text links = Item(1, TaobaoPage("", ""));
  links += Item(2, TaobaoPage("<div class=skeleton--Ab1>图文详情</div>", ""));
  links += Item(3, TaobaoPage("<img src='//a.com/TB1.gif'>", ""));
  const Text good = Item(4, TaobaoPage("", kFill));
  Download(links + good);
  EXPECT_THAT(window.标签1.text(), HasSubstr("详情没有加载出来"));
  EXPECT_THAT(window.标签1.tip(), HasSubstr("3 个地址：详情没有加载出来（等待超时）"));
  EXPECT_THAT(window.标签1.tip(), HasSubstr("不再等待"));
  // The good item stays in the box too. After three timeouts the batch waited no more, so its
  // description was not read either.
  EXPECT_EQ(window.编辑框4.text(), links + good);
  // The main pictures don't depend on the description and are saved for all four items.
  EXPECT_EQ(Pictures("主图").size(), 4u);
  EXPECT_THAT(Pictures("细节图"), IsEmpty());

  ShortenPauses(2);
  // Giving up holds for one batch only, so the same address now yields its picture.
  Download(good);
  EXPECT_THAT(Pictures("细节图"), ElementsAre("d1.jpg"));
}

TEST_F(LateFacts, ObeysStop) {
  OpenWith("导出CSV数据包=否\r\n");
  // The frame is never filled, so the batch is still waiting when the stop button is clicked.
  const Text link = Item(1, TaobaoPage("", ""));
  Start(link);
  ASSERT_TRUE(WaitUntil([&] { return browser.isOpen(); }));
  Click(window.按钮2);
  WaitForEnd();
  EXPECT_THAT(window.标签1.text(), HasSubstr("详情未读取（已停止）"));
  // A stopped item isn't finished, and its address is kept for another try.
  EXPECT_EQ(window.编辑框4.text(), link);
}

TEST_F(LateFacts, ShowsTheWindowForALoginOnlyAndKeepsIt) {
  OpenWith("导出CSV数据包=否\r\n");
  web.AnswerFirstWith([](const HttpRequest& request) -> std::optional<HttpReply> {
    const Text headers = Join(request.headers, "\n");
    // Only the built-in browser without the cookie gets the login page. An empty result passes the
    // request on to the pages registered below.
    if (!Contains(request.url, "item.htm") || !Contains(headers, "QtWebEngine") ||
        Contains(headers, "member=7")) {
      return {};
    }
    // The body fills the window, so a click anywhere logs in: it sets the cookie for the whole
    // domain and goes on to the home page.
    return PageReply(
        "<title>登录</title><body style='height:100vh' onclick=\""
        "document.cookie = 'member=7; domain=.taobao.com; path=/';"
        "location = 'http://www.taobao.com/'\">");
  });
  web.On("http*://www.taobao.com/", PageReply("<title>淘宝网 - 淘！我喜欢</title>"));
  const Text page = TaobaoPage("", "inView(frame, () => " + kFill + ")");
  Start(Item(1, page) + Item(2, page));
  ASSERT_TRUE(WaitUntil([&] { return browser.visible(); }, std::chrono::seconds(40)));
  // The window has to hide by itself once the login is done.
  ASSERT_TRUE(ClickPage(browser.超文本浏览框1, [&] { return !browser.visible(); }));
  WaitForEnd();
  // The second item gets through with the same cookie, without another login.
  EXPECT_THAT(Pictures("细节图"), ElementsAre("d1.jpg", "d1.jpg"));
}

TEST_F(LateFacts, NeedsNoLoginThatTheUserHasRefusedForAnotherItem) {
  OpenWith("导出CSV数据包=否\r\n");
  const Text login = "<title>登录</title><input id=\"fm-login-id\">";
  web.On("http*://login.taobao.com/*", PageReply(login));
  // This item's own page is the login form, so it can't be read without logging in.
  const Text barred = Item(1, login);
  Start(barred + Item(2, TaobaoPage("", "inView(frame, () => " + kFill + ")")));
  BrowserWindow& loginWindow = TheWindow<MemberLoginBrowserWindow>();
  ASSERT_TRUE(WaitUntil([&] { return loginWindow.visible(); }, std::chrono::seconds(40)));
  // Closing the login window counts as refusing, which must not stop the second item.
  AskToClose(loginWindow);
  WaitForEnd();
  EXPECT_EQ(window.编辑框4.text(), barred);
  EXPECT_THAT(Pictures("细节图"), ElementsAre("d1.jpg"));
}

TEST_F(LateFacts, AliExpressGetsItsSkuPicturesTooAndMayHaveNone) {
  OpenWith("[速卖通]\r\n下载模式=b\r\n");
  Text links;
  // Each text completes the class name that the script begins with sku-item--, so one choice has a
  // picture and the other only the size XL.
  for (const Text choice : {"image--A1><img alt=Red src=//a.com/red.jpg_220x220.jpg>", "text>XL"}) {
    const Text id = NumberText(links.size()),
               link = "http://www.aliexpress.com/item/" + id + ".html";
    // The price is there as soon as the script runs, but the choices follow only after the slow
    // piece, so they are easily missed by reading too early.
    web.On(link,
           PageReply(
               "<meta property=\"og:title\" content=\"Dress" + id +
               "\"><script>window._d_c_ = {}; window._d_c_.DCData = "
               "{\"imagePathList\":[\"https://a.com/main.jpg\"]};</script>" +
               Body("product-description", "",
                    "document.body.insertAdjacentHTML('afterbegin', '<b class=price--current>'); "
                    "fetch('/piece').then(() => document.body.insertAdjacentHTML('afterbegin', "
                    "'<div class=sku-item--" +
                        choice + "</div>')); inView(frame, () => " + kFill + ")")));
    links += link + "\r\n";
  }
  Download(links);
  EXPECT_THAT(Pictures("细节图"), ElementsAre("d1.jpg", "d1.jpg"));
  // The size ending _220x220.jpg is cut off, which leads to the full picture.
  EXPECT_THAT(Pictures("属性图"), ElementsAre("red.jpg"));
  EXPECT_THAT(window.标签1.text(), HasSubstr("全部下载完毕"));
}

// Its page names the choices, and a script draws them. One may be of sizes, which have no pictures.
TEST_F(LateFacts, JdGetsThePicturesOfItsChoicesOrTellsThatTheyAreMissing) {
  ShortenPauses(5);
  OpenWith("导出CSV数据包=否\r\n下载细节图=否\r\n");
  Text links;
  // One choice is drawn with a picture, one as plain text, and one never appears.
  for (const Text drawn :
       {"<img class=specification-item-sku-image src=//a.com/red.jpg>红", "XL", ""}) {
    const Text id = NumberText(links.size() + 1), link = "http://item.jd.com/" + id + ".html";
    // The star also covers https. The script draws into the panel, the first div of the page,
    // after 300 milliseconds.
    web.On("http*" + After(link, "http"),
           PageReply("<script>var pageConfig = {skuid: " + id + ", name: 'a', imageList: ['jfs/" +
                     id + ".jpg'], colorSize: [{\"skuId\":" + id +
                     "}]}</script><div id=specification-panel></div><script>setTimeout(() => "
                     "document.querySelector('div').innerHTML = '" +
                     drawn + "', 300)</script>"));
    links += link + "\r\n";
  }
  Download(links);
  EXPECT_EQ(Pictures("主图").size(), 3u);
  EXPECT_THAT(Pictures("属性图"), ElementsAre("red.jpg"));
  // Only the third address stays, as nothing was drawn there. XL is a complete answer, even though
  // it has no picture.
  EXPECT_EQ(window.编辑框4.text(), Split(links, "\r\n")[2] + "\r\n");
  EXPECT_THAT(window.标签1.text(), HasSubstr("属性图没有加载出来"));
}

}  // namespace
}  // namespace vantorel

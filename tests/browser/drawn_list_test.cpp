// Against made-up shops whose scripts draw their lists late.
#include "browser/drawn_list.h"

#include <gmock/gmock.h>

#include <QTimer>
#include <set>

#include "browser/browser_windows.h"
#include "platform/worker.h"
#include "tests/support/members_site.h"

namespace vantorel {
namespace {

using namespace std::chrono_literals;
using testing::HasSubstr;

// 70 items, 30 a page, with three titles and two pictures among them. `way` says how a click leads
// to an item, and `turn` what stands below the list and how it goes on.
constexpr TextView kShop = R"(<title>帆布包</title><div id=list></div><div id=bar></div><script>
const way = {
  open: id => window.open('//127.0.0.2/item/' + id + '?spm=1', '_blank'),
  blank: id => { const shown = window.open(''); shown.opener = null; shown.location.href = '//127.0.0.2/item/' + id; },
  jump: id => location.href = '//127.0.0.2/item/' + id,
  anchor: id => { const a = document.createElement('a'); a.href = '//127.0.0.2/item/' + id; a.target = '_blank'; a.click(); },
}['WAY'];
const list = document.getElementById('list'), bar = document.getElementById('bar');
let shown = 0;
const card = id => {
  const div = document.createElement('div');
  div.className = 'card--x1';
  div.style.height = '90px';
  div.innerHTML = `<img src="/${id % 2}.png"><p title="包${id % 3}">包${id % 3}</p>`;
  if (way) div.onclick = () => way(id);
  else div.innerHTML = `<a href="//127.0.0.2/item/${id}?spm=1">${div.innerHTML}</a>`;
  return div;
};
const more = replaced => {
  const next = [...Array(Math.min(30, 70 - shown)).keys()].map(i => card(shown + i + 1));
  shown += next.length;
  replaced ? list.replaceChildren(...next) : list.append(...next);
  drawBar();
};
const drawBar = () => {
  const isEnd = shown == 70;
  bar.innerHTML = {
    button: `<button disabled>&lt; 上一页</button><button ${isEnd ? 'disabled' : ''}>下一页 &gt;</button>`,
    numbers: '<i>1</i><i>2</i><i>3</i>',
    grows: isEnd ? '' : '<span>加载更多</span>',
    scrolls: `<p>${isEnd ? '没有更多商品' : '加载中'}</p>`,
  }['TURN'];
};
let busy = false;
const later = replaced => {
  if (busy || shown == 70) return;
  busy = true;
  setTimeout(() => { busy = false; more(replaced); }, 60);
};
setTimeout(() => more(true), 150);
bar.onclick = event => {
  const word = event.target.textContent;
  if (word == '2' || word == '3' || word.includes('下一页')) later(true);
  if (word == '加载更多') later(false);
};
if ('TURN' == 'scrolls') {
  new IntersectionObserver(seen => seen[0].isIntersecting && shown && later(false)).observe(bar);
}
</script>)";

Text Shop(TextView way, TextView turn) { return Replace(Replace(kShop, "WAY", way), "TURN", turn); }

class DrawnListTest : public testing::Test {
 protected:
  DrawnListTest() { ShortenPauses(10); }
  ~DrawnListTest() override { ShortenPauses(1); }

  // What a worker reads of the shop, page after page.
  std::vector<DrawnPage> Pages(ListLayout layout, int first = 1) {
    layout.card = "[class^=card--]";
    layout.link = [](const Text& card) { return UpTo(UpTo(After(card, "/item/"), "\""), "?"); };
    std::vector<DrawnPage> pages;
    const Worker worker = Worker::Start([&] {
      DrawnList list({.address = [&](int) { return site.Url("/shop"); },
                      .layouts = {layout},
                      .order = order,
                      .verdict = verdict});
      for (int number = first; number < first + 40; ++number) {
        const auto page = list.Read(number);
        if (!page) return;
        pages.push_back(*page);
        if (!page->hasNext) return;
      }
    });
    EXPECT_TRUE(WaitUntil([&] { return !worker.running(); }, 90s));
    return pages;
  }
  static Text Items(const std::vector<DrawnPage>& pages) {
    Text items;
    for (const DrawnPage& page : pages) {
      for (const Text& link : page.links) items += link + " ";
    }
    return items;
  }

  TestServer site;
  std::vector<Text> order;
  std::function<std::optional<Trouble>(const Page&)> verdict = {};
};

Text Numbers(int first, int last) {
  Text numbers;
  for (int n = first; n <= last; ++n) numbers += NumberText(n) + " ";
  return numbers;
}

TEST_F(DrawnListTest, ReadsAllPagesHoweverTheyAreTurnedAndLinked) {
  const ListLayout button{.next = "button", .nextSays = {"加载更多", "下一页"}};
  ListLayout clicked = button;
  clicked.isClicked = true;
  const struct {
    TextView way, turn;
    ListLayout layout;
  } cases[] = {
      {"open", "button", clicked},
      {"blank", "button", clicked},
      {"jump", "button", clicked},
      {"anchor", "button", clicked},
      {"", "numbers", {.next = "#bar *", .nextSays = {"#"}}},
      {"open", "grows", {.isClicked = true, .next = "#bar *", .nextSays = {"加载更多"}}},
      {"open", "scrolls", {.isClicked = true, .next = "#bar *", .scrolls = true}},
      {"", "scrolls", {.scrolls = true}},
  };
  for (const auto& c : cases) {
    SCOPED_TRACE(Text(c.way) + " " + c.turn);
    site.On("/shop", PageOf(Shop(c.way, c.turn)));
    EXPECT_EQ(Items(Pages(c.layout)), Numbers(1, 70));
  }
  for (const TestRequest& request : site.requests()) {
    EXPECT_THAT(request.target, testing::Not(HasSubstr("/item/")));
  }
}

// A shop whose cards, 20 at first, come by requests. `more` runs once they stand.
Text LateShop(TextView head, TextView more) {
  return "<title>帆布包</title>" + Text(head) + R"(<div id=list></div><script>
const add = (first, last) => {
  for (let id = first; id <= last; ++id) {
    list.insertAdjacentHTML('beforeend', `<p class="card--x1"><a href="/item/${id}?spm=1">包</a></p>`);
  }
};
add(1, 20);
)" + more +
         "</script>";
}

TEST_F(DrawnListTest, GivesOnlyThePagesThatAreWanted) {
  site.On("/shop", PageOf(Shop("", "button")));
  EXPECT_EQ(Items(Pages({.next = "button", .nextSays = {"下一页"}}, 2)), Numbers(31, 70));
  site.On("/shop", PageOf(Shop("", "scrolls")));
  EXPECT_EQ(Items(Pages({.scrolls = true}, 2)), Numbers(31, 70));
}

// "You may like": a feed of cards just like those of the shop, below its list.
TEST_F(DrawnListTest, TakesNothingFromAFeedBelowTheList) {
  constexpr TextView kFeed = R"(<script>let fed = 1000;
const feed = () => document.scrollingElement.scrollHeight - scrollY < 3 * innerHeight &&
                   document.body.append(card(++fed), card(++fed));
feed();
addEventListener('scroll', () => setTimeout(feed, 20));
</script>)";
  site.On("/shop", PageOf(Shop("", "button") + Text(kFeed)));
  EXPECT_EQ(Items(Pages({.next = "button", .nextSays = {"下一页"}})), Numbers(1, 70));
  site.On("/shop", PageOf(Shop("", "scrolls") + Text(kFeed)));
  EXPECT_EQ(Items(Pages({.next = "#bar *", .scrolls = true})), Numbers(1, 70));
}

// A spinner stands in place of list and bar while the page is turned or sorted.
TEST_F(DrawnListTest, ReadsAPageThatIsDrawnAnewAtEachTurn) {
  constexpr TextView kAnew =
      R"(<title>帆布包</title><main></main><p class=card--0>猜你喜欢</p><script>
const main = document.querySelector('main');
const draw = page => {
  main.innerHTML = '<i>加载中</i>';
  setTimeout(() => {
    const cards = [1, 2, 3, 4, 5].map(n => `<p class=card--1><a href="/item/${5 * page + n}?">包</a>`);
    main.innerHTML = `<b>综合</b> <b onclick=draw(0)>价格</b><div>${cards.join('')}</div>
                      <button ${page == 3 ? 'disabled' : `onclick=draw(${page + 1})`}>下一页</button>`;
  }, 60);
};
draw(0);
</script>)";
  const ListLayout layout{.next = "button", .nextSays = {"下一页"}};
  site.On("/shop", PageOf(Text(kAnew)));
  EXPECT_EQ(Items(Pages(layout)), Numbers(1, 20));
  order = {"价格"};
  EXPECT_EQ(Items(Pages(layout)), Numbers(1, 20));
}

TEST_F(DrawnListTest, ReadsAListThatKeepsOnlyTheCardsNearItsWindow) {
  constexpr TextView kShelf = R"(<title>帆布包</title><div id=list style="position:relative"></div>
<div id=foot>加载中</div><script>
const kHeight = 90;
let count = 30;
const draw = () => {
  const first = Math.max(0, Math.floor(scrollY / kHeight) - 2);
  const cards = [...Array(count).keys()].slice(first, first + Math.ceil(innerHeight / kHeight) + 4);
  list.style.height = count * kHeight + 'px';
  list.innerHTML = cards.map(id => `<p class="card--1" style="position:absolute; top:${id * kHeight}px">
                                    <a href="/item/${id + 1}?">包</a></p>`).join('');
};
draw();
addEventListener('scroll', draw);
new IntersectionObserver(seen => {
  if (seen.at(-1).isIntersecting) setTimeout(() => {
    count = Math.min(130, count + 50);
    if (count == 130) foot.textContent = '没有更多商品';
    draw();
  }, 60);
}).observe(foot);
</script>)";
  site.On("/shop", PageOf(Text(kShelf)));
  const std::vector<DrawnPage> pages = Pages({.next = "#foot", .scrolls = true});
  std::set<int> items;
  for (const Text& item : Split(Items(pages), " ")) items.insert(static_cast<int>(IntegerOf(item)));
  items.erase(0);
  EXPECT_EQ(items.size(), 130);
}

TEST_F(DrawnListTest, ReadsAGrowingListWhoseFirstItemStandsFurtherDownOnceMore) {
  site.On("/shop", PageOf(LateShop("<style>p { height: 1500px }</style>", R"(
list.replaceChildren();
list.insertAdjacentHTML('afterend', '<i id=end>.</i>');
let last = 10000000;
new IntersectionObserver(seen => {
  if (!seen.at(-1).isIntersecting || last == 10000100) return;
  if (last == 10000060) add(10000001, 10000001);
  add(last + 1, last += 20);
}).observe(end);)")));
  EXPECT_EQ(Items(Pages({.scrolls = true})), Numbers(10000001, 10000100));
}

// Below the list is a foot of some height.
TEST_F(DrawnListTest, RestsWhereAGrowingListLooksForMoreOnceTheScrollingHasEnded) {
  for (const auto& [foot, isAtEnd] :
       {std::pair("400", "page.scrollHeight - page.scrollTop - innerHeight < 50"),
        std::pair("2500", "top > 0 && top < innerHeight")}) {
    SCOPED_TRACE(isAtEnd);
    const Text shop = LateShop("<style>p { height: 90px }</style>", R"(
list.insertAdjacentHTML('afterend', '<i id=end>.</i><p style="height:FOOTpx">');
const page = document.scrollingElement;
let last = 20, timer;
addEventListener('scroll', () => {
  clearTimeout(timer);
  timer = setTimeout(() => {
    const {top} = end.getBoundingClientRect();
    if (last < 80 && IS_AT_END) add(last + 1, last += 20);
  }, 25);
});)");
    site.On("/shop", PageOf(Replace(Replace(shop, "FOOT", foot), "IS_AT_END", isAtEnd)));
    EXPECT_EQ(Items(Pages({.scrolls = true})), Numbers(1, 80));
  }
}

// Neither is a sure sign of how the list goes on.
TEST_F(DrawnListTest, ReadsAGrowingListWhateverIsSaidAboutIt) {
  const ListLayout layout{.next = "#bar *", .scrolls = true, .count = "b"};
  for (const TextView end : {"", "我是有底线的"}) {
    for (const TextView count : {"1.2万件", "近7天上新 70", "70"}) {
      SCOPED_TRACE(Text(end) + count);
      std::atomic<int> reads = 0;
      const Text shop = Replace(Shop("", "scrolls"), "没有更多商品", end);
      site.On("/shop", [&](const TestRequest&) {
        ++reads;
        return PageOf("<b>" + Text(count) + "</b>" + shop);
      });
      EXPECT_EQ(Items(Pages(layout)), Numbers(1, 70));
      EXPECT_EQ(reads, 1);
    }
  }
}

TEST_F(DrawnListTest, FindsTheListBelowACardThatIsNoneOfIt) {
  constexpr TextView kList = "<div id=list></div><div id=bar></div>";
  const Text module = "<p class=card--0>猜你喜欢</p><main>" + Text(kList) + "</main>";
  site.On("/shop", PageOf(Replace(Shop("", "button"), kList, module)));
  EXPECT_EQ(Items(Pages({.next = "button", .nextSays = {"下一页"}})), Numbers(1, 70));
}

// Its cards come as its end is in view, and below its bar the page goes on.
TEST_F(DrawnListTest, ScrollsNoFurtherThanToTheBar) {
  site.On("/shop", PageOf(LateShop({}, R"(
list.insertAdjacentHTML('afterend', '<i id=end>.</i><button disabled>下一页</button><p style="height:9999px">');
let last = 20;
new IntersectionObserver((seen, observer) => {
  if (!seen.at(-1).isIntersecting || last == 60) return;
  observer.unobserve(end);
  setTimeout(() => { add(last + 1, last += 20); observer.observe(end); }, 60);
}).observe(end);)")));
  EXPECT_EQ(Items(Pages({.next = "button", .nextSays = {"下一页"}})), Numbers(1, 60));
}

// Below a list without a bar the page may go on for more than a window's height.
TEST_F(DrawnListTest, GoesBackToTheEndOfTheListForTheRestOfAPage) {
  site.On("/shop", PageOf(LateShop({}, R"(
list.insertAdjacentHTML('afterend', '<i id=end>.</i><p style="height:2500px">');
let last = 20;
new IntersectionObserver((seen, observer) => {
  if (!seen.at(-1).isIntersecting || last == 60) return;
  observer.unobserve(end);
  setTimeout(() => { add(last + 1, last += 20); observer.observe(end); }, 200);
}).observe(end);)")));
  EXPECT_EQ(Items(Pages({.next = "button", .usual = 60})), Numbers(1, 60));
}

// The cards of a page stand there from the beginning, but most are grey until they have been in
// view for a moment. The last page has fewer.
TEST_F(DrawnListTest, LooksAtGreyCardsUntilTheyAreFilled) {
  for (const int cards : {60, 45}) {
    const Text shop = LateShop("<style>p { height: 200px }</style>", R"(
for (let id = 21; id <= CARDS; ++id) list.insertAdjacentHTML('beforeend', '<p class="card--1">');
let timer;
addEventListener('scroll', () => {
  clearTimeout(timer);
  timer = setTimeout(() => [...list.children].forEach((card, at) => {
    const {top, bottom} = card.getBoundingClientRect();
    if (bottom > 0 && top < innerHeight) card.innerHTML = `<a href="/item/${at + 1}?spm=1">包</a>`;
  }), 25);
});)");
    site.On("/shop", PageOf(Replace(shop, "CARDS", NumberText(cards))));
    EXPECT_EQ(Items(Pages({.next = "button", .usual = 60})), Numbers(1, cards));
  }
}

// An advert has no link however long it is looked at.
TEST_F(DrawnListTest, LooksForTheLinksOfAdvertsOnOnePageOnly) {
  constexpr TextView kPaged =
      R"(<title>帆布包</title><style>p { height: 200px }</style><main></main><script>
const main = document.querySelector('main');
const draw = page => {
  const cards = [...Array(20).keys()].map(n => `<p class=card--1><a href="/item/${20 * page + n + 1}?">包</a>`);
  main.innerHTML = `<div>${cards.join('')}<p class=card--1>直播</div>
                    <button ${page == 3 ? 'disabled' : `onclick=draw(${page + 1})`}>下一页</button>`;
};
draw(0);
addEventListener('scroll', () => scrollY || fetch('/top'));
</script>)";
  std::atomic<int> timesAtTop = 0;
  site.On("/top", [&](const TestRequest&) { return ++timesAtTop, PageOf(""); });
  site.On("/shop", PageOf(kPaged));
  EXPECT_EQ(Items(Pages({.next = "button", .usual = 21})), Numbers(1, 80));
  EXPECT_EQ(timesAtTop, 1);
}

TEST_F(DrawnListTest, GivesOneLineForEachCard) {
  site.On("/shop", PageOf("<p class=card--1><a href='/item/1&#8232;http://a.com/'>包</a></p>"));
  EXPECT_EQ(Items(Pages({.next = "button"})), "1 ");
}

TEST_F(DrawnListTest, WaitsForWhatThePageHasAskedForButNotForCounters) {
  site.On("/more", {.delay = 1s});
  site.On("/beat", PageOf(""));
  site.On("/shop", PageOf(LateShop({}, R"(
setInterval(() => fetch('/beat?t=' + Date.now()), 20);
fetch('/more').then(() => {
  add(21, 40);
  const request = new XMLHttpRequest;
  request.open('GET', '/more?part=3');
  request.onload = () => add(41, 60);
  request.send();
});)")));
  EXPECT_EQ(Items(Pages({.next = "button"})), Numbers(1, 60));
}

TEST_F(DrawnListTest, ReadsAPageAgainWhoseServerWasOutOfOrder) {
  std::atomic<int> tries = 0;
  site.On("/shop", [&](const TestRequest&) {
    return ++tries == 1 ? TestReply{.status = 503, .body = "busy"} : PageOf(LateShop({}, {}));
  });
  EXPECT_EQ(Items(Pages({.next = "button"})), Numbers(1, 20));
}

// As where its data are refused with a status of success.
TEST_F(DrawnListTest, OpensAPageOnceMoreThatHasNeitherEntriesNorWordsWhy) {
  verdict = [](const Page& page) {
    return Contains(page.text, "没有") ? std::optional(Trouble::kNone) : std::nullopt;
  };
  const struct {
    TextView first;
    int reads;
    Text items;
  } cases[] = {{"<p>首页</p>", 2, Numbers(1, 20)}, {"<p>没有找到相关商品</p>", 1, {}}};
  for (const auto& c : cases) {
    std::atomic<int> reads = 0;
    site.On("/shop", [&](const TestRequest&) {
      return PageOf(++reads == 1 ? Text(c.first) : LateShop({}, {}));
    });
    EXPECT_EQ(Items(Pages({.next = "button"})), c.items);
    EXPECT_EQ(reads, c.reads);
  }
}

TEST_F(DrawnListTest, ReadsAListAgainWhoseNextPageNeverCame) {
  for (const auto& [turn, layout] :
       {std::pair("button", ListLayout{.next = "button", .nextSays = {"下一页"}}),
        std::pair("grows", ListLayout{.next = "#bar *", .nextSays = {"加载更多"}}),
        std::pair("scrolls", ListLayout{.next = "#bar *", .scrolls = true})}) {
    SCOPED_TRACE(turn);
    const Text shop = Shop("", turn);
    std::atomic<int> tries = 0;
    site.On("/shop", [&](const TestRequest&) {
      return PageOf(++tries == 1 ? Replace(shop, "shown == 70) return", "shown == 60) return")
                                 : shop);
    });
    EXPECT_EQ(Items(Pages(layout)), Numbers(1, 70));
    EXPECT_EQ(tries, 2);
  }
}

TEST_F(DrawnListTest, ClicksNoWordsButThoseOfTheSortBar) {
  constexpr TextView kShopsOwn =
      "<a onclick=\"fetch('/liked')\">收藏</a> <b onclick=\"fetch('/liked')\">新品</b>"
      "<button onclick=\"fetch('/liked')\">下一页</button> <a href='/liked'>价格</a>";
  constexpr TextView kBar =
      "<p><i>综合</i> <i onclick='list.replaceChildren(); add(31, 35)'>收藏</i> <i>价格 ↑</i></p>";
  const struct {
    Text head;
    bool hasOrder;
    Text items;
  } cases[] = {
      {kShopsOwn + Text(kBar), true, Numbers(31, 35)},
      {Text(kShopsOwn), false, Numbers(1, 20)},
      {kShopsOwn + Text("<p><i>综合</i> <i>价格</i></p>"), false, Numbers(1, 20)},
  };
  order = {"收藏"};
  for (const auto& c : cases) {
    SCOPED_TRACE(c.head);
    site.On("/shop", PageOf(LateShop(c.head, {})));
    const std::vector<DrawnPage> pages = Pages({.next = "button", .nextSays = {"下一页"}});
    EXPECT_EQ(Items(pages), c.items);
    EXPECT_EQ(pages.at(0).hasOrder, c.hasOrder);
  }
  for (const TestRequest& request : site.requests()) EXPECT_NE(request.target, "/liked");
}

// A QR code to log in by is no hindrance where the list stands.
TEST_F(DrawnListTest, ShowsTheUserWhatHindersIt) {
  const Text list = Shop("", "button"), none = "<title>帆布包</title>";
  const struct {
    Text page, layer;
    bool isShown;
  } cases[] = {{list, "请向右滑动完成拼图", true},
               {none, "手机扫码登录", true},
               {list, "手机扫码登录", false}};
  auto& window = TheWindow<ListPageBrowserWindow>();
  for (const auto& [page, layer, isShown] : cases) {
    site.On("/shop", PageOf(page + "<div style='position:fixed; inset:0'>" + layer + "</div>"));
    bool wasShown = false;
    QTimer user;
    QObject::connect(&user, &QTimer::timeout, [&] {
      if (!window.visible()) return;
      wasShown = true;
      AskToClose(window);
    });
    user.start(50);
    const std::vector<DrawnPage> pages = Pages({.next = "button", .nextSays = {"下一页"}});
    EXPECT_EQ(wasShown, isShown) << layer;
    EXPECT_EQ(pages[0].page.trouble == Trouble::kLoginNeeded, page == none) << layer;
  }
}

}  // namespace
}  // namespace vantorel

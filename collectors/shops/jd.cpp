// 京东: a shop's items from the mobile shop search, else from the mobile keyword search, else as
// the category of all its items.
#include "collectors/categories/categories.h"
#include "collectors/link_cuts.h"
#include "collectors/shop_address.h"
#include "collectors/shops/shops.h"
#include "platform/dialogs.h"
#include "toolkit/dates.h"
#include "toolkit/search.h"

namespace vantorel {
namespace {

// The first is only reckoned with and must match what the shop search sends by itself; the second
// is also sent as "pagesize".
constexpr int kShopSearchPageSize = 20, kKeywordSearchPageSize = 40;

Text Milliseconds() { return NumberText(GetUnixTimeNow(Precision::kMilliseconds)); }

// Of the colours and sizes of one product only the first link is kept. Its page names the SKUs of
// all the others.
class SkuFilter {
 public:
  // Keeps a reference, so the run has to outlive the filter.
  explicit SkuFilter(LinkRun& run) : run_(run) {}

  // Costs one page read for each link, and the answer depends on the links that came before.
  bool operator()(const Text& link) {
    const Page page = ReadUntil(
        "skuid: ", link, {.encoding = Encoding::kDetected, .via = Via::kSession, .tries = 2});
    const Text sku = Trim(Piece(page.text, "skuid: ", ","));
    if (sku.empty()) {
      run_.KeptUnchecked(page);  // a duplicate is better than a lost item
      return true;
    }
    // The SKU is known already when an earlier kept page named it, be it as its own or as a
    // sibling.
    if (!seen_.insert(sku).second) {
      run_.Note("已过滤重复的商品 " + NumberText(++filtered_) + " 次。");
      return false;
    }
    // Must follow the test above: the page may name its own SKU here too, and would then count as
    // a duplicate of itself. After a page that names 1, 2 and 3, links to 2 and 3 are dropped.
    for (const Text& other : NumbersOfKey(page.text, "skuId")) seen_.insert(other);
    return true;
  }

 private:
  LinkRun& run_;
  std::unordered_set<Text> seen_;
  int filtered_ = 0;
};

// What the two interfaces do differently.
struct JdSearch {
  std::function<Page(int number)> read;
  TextView idKey;
  // The total stays 0 when the reply names no count, which sends WalkJdShop on to its next source.
  // The items stay 0 where the interface gives the number of pages itself.
  int total = 0, spare = 0, items = 0;
  Page probe;

  // `further` pages are asked for behind the full ones: 45 items, 20 a page and 2 further make 4
  // pages, of which the last is spare.
  void CountPages(int count, int perPage, int further) {
    items = count;
    // The division drops a part-filled page, so the first further page holds the remainder. With
    // 40 items, 20 a page and 2 further there is no remainder: 4 pages, of which 2 are spare.
    total = items / perPage + further;
    spare = items % perPage == 0 ? further : further - 1;
  }
};

// A busy interface answers with nothing or next to nothing, such as "{}".
Page Probe(const std::function<Page()>& ask) {
  constexpr size_t kShortestAnswer = 10;
  const auto read = [&] {
    Page page = ask();
    // An emptied text counts as no answer, so ReadUntil asks again, up to 3 times in all.
    if (page.text.size() < kShortestAnswer) page.text.clear();
    return page;
  };
  return ReadUntil("", read, 3);
}

JdSearch ShopSearch(const LinkRun& run, const Text& shop) {
  // The shop is captured by value, here and in the reader below, because the reader is called
  // after this function has returned.
  const auto ask = [shop](const Text& fields) {
    return ReadOnce("http://shop.m.jd.com/search/searchWareAjax.json?r=" + Milliseconds(),
                    {.form = "shopId=" + shop + "&searchPage=" + fields});
  };
  // In the order of kShopSortLabels. Popularity, newest and favourites share the code of sales.
  const Text sort = run.Sort({"0", "1", "1", "1", "1", "2", "3"});
  JdSearch search{
      .read = [=](int number) { return ask(NumberText(number) + "&searchSort=" + sort); },
      .idKey = "wareId",
      .probe = Probe([&] { return ask("1"); })};
  if (Contains(search.probe.text, "\"totalCount\"")) {
    search.CountPages(CountOfKey(search.probe.text, "totalCount"), kShopSearchPageSize, 2);
  }
  return search;
}

JdSearch KeywordSearch(const LinkRun& run, const Text& shop) {
  const auto address = [](int number) {
    return "http://wqsou.jd.com/search/searchjson?datatype=1&page=" + NumberText(number) +
           "&pagesize=" + NumberText(kKeywordSearchPageSize) + "&merge_sku=yes&qp_disable=yes";
  };
  const TextView sales = "sort_totalsales15_desc";
  // Popularity and favourites fall back to sales here, but newest has a code of its own.
  const Text sort = run.Sort({"", sales, sales, "sort_winsdate_desc", sales,
                              "sort_dredisprice_desc", "sort_dredisprice_asc"});
  const auto read = [=](int number) {
    return ReadOnce(address(number) + "&sort_type=" + sort +
                        "&sort_type_show_more=yes&key=ids%2C%2C" + shop + "&source=omz&_=" +
                        Milliseconds() + "&sceneval=2&g_login_type=1&callback=jsonpCBKAA&g_ty=ls",
                    {.via = Via::kWebRequest});
  };
  JdSearch search{.read = read, .idKey = "wareid"};
  // Asks for page 1 without the sort fields, since only the counts are taken from this reply.
  search.probe = Probe([&] {
    return ReadOnce(address(1) + "&key=ids%2C%2C" + shop + "&_=" + MakeTimestampText() +
                        "&sceneval=2&g_login_type=1&callback=jsonpCBKK&g_ty=ls",
                    {.via = Via::kWebRequest});
  });
  const Text& reply = search.probe.text;
  if (!Contains(reply, "\"ResultCount\"")) return search;
  // The interface's own number of pages is taken as it is, with none spare. Only without it are
  // they reckoned from the items: 90 at 40 a page make 2 full pages and 1 further.
  search.total = CountOfKey(reply, "PageCount");
  if (search.total == 0) {
    search.CountPages(CountOfKey(reply, "ResultCount"), kKeywordSearchPageSize, 1);
  }
  return search;
}

}  // namespace

// Finds the shop's number, then tries the shop search, the keyword search and the category of all
// items in turn. A source is left only when its total is 0, or its list address empty.
void WalkJdShop(LinkRun& run) {
  const bool filters = AskYesNo("是否启用自动过滤重复SKU商品？", "Morwen提供您：");

  constexpr TextView kShopId = "shopId = \"";
  Page home = ReadUntil(kShopId, run.address(), {.via = Via::kWebRequestText, .tries = 3});
  int64_t id = IntegerOf(After(home.text, kShopId));
  // The mall's addresses can carry the number themselves: "index-1000.html" gives 1000.
  if (id < 1) id = IntegerOf(After(run.address(), "index-"));
  if (id < 1) {
    // Replaces the first page, so that the reason for a failure and the search for the category
    // below both go by the latest reading.
    home = ReadOnce(run.address(), {.encoding = Encoding::kDetected});
    id = IntegerOf(After(home.text, kShopId));
  }
  if (id < 1) return run.Fail(OrNotOffered(WhyNoListOn(home)));

  JdSearch search = ShopSearch(run, NumberText(id));
  if (search.total == 0) search = KeywordSearch(run, NumberText(id));
  if (search.total == 0) {
    const Text list = JdListOfAllItems(run, home);
    if (list.empty()) return run.Fail(OrNotOffered(WhyNoListOn(search.probe)));
    // Lives until the category walk returns, which is as long as the pointer to it is used. A null
    // pointer turns the filter off.
    std::unordered_set<Text> skus;
    return WalkJdCategory(run, list, filters ? &skus : nullptr);
  }

  const TextView itemHost =
      IsOnDomain(run.address(), {"jd.hk"}) ? "http://item.jd.hk/" : "http://item.jd.com/";
  // The lambdas refer to locals of this function, so the walk has to end before it returns. Either
  // sign may mark a list, as the two interfaces answer with different keys.
  Listing listing{.read = search.read,
                  .links =
                      [&](const Text& page) {
                        return LinksOfIds(itemHost, NumbersOfKey(page, search.idKey), ".html");
                      },
                  .sign = {"\"wareInfo\"", "\"ResultCount\""},
                  .total = [&](const Text&) { return search.total; },
                  .spare = search.spare,
                  .items = search.items};
  if (filters) listing.keep = SkuFilter(run);
  run.Walk(listing);
}

}  // namespace vantorel

// 淘宝 and 天猫 by the seller's id: two mobile interfaces, else the search of the shop itself.
#include <algorithm>

#include "collectors/link_cuts.h"
#include "collectors/shop_address.h"
#include "collectors/shop_pages.h"
#include "collectors/shops/shops.h"
#include "toolkit/dates.h"
#include "toolkit/records.h"
#include "toolkit/search.h"
#include "toolkit/web_text.h"

namespace vantorel {
namespace {

const TaobaoReading kSellerReading{.check = WantedPage::kSellerItems, .checks = 2, .tries = 1};

Text MakeRandomAlnumText(int count) {
  constexpr std::pair<char, char> kKinds[] = {{'0', '9'}, {'A', 'Z'}, {'a', 'z'}};
  Text text;
  while (count-- > 0) {
    const auto [low, high] = kKinds[RandomInRange(1, 3) - 1];
    text += char(RandomInRange(low, high));
  }
  return text;
}

// One of the three ways to a seller's items.
struct SellerSearch {
  std::function<Page(int number)> read;
  std::function<std::vector<Text>(const Text& page)> ids;
  Sign sign;
  std::function<int(const Text& page)> total;
  bool asksUser = true;
};

std::vector<Text> ItemIds(const Text& reply) { return NumbersOfKey(reply, "item_id"); }
auto TotalIn(TextView key) {
  return [key](const Text& reply) { return std::max(CountOfKey(reply, key), 1); };
}

SellerSearch H5Search(const Text& shop, const Text& sellerId, const Text& shopId) {
  const bool tmall = IsOnDomain(shop, {"tmall.com", "tmall.hk"});
  const Text host = (tmall ? UpTo(GetUrlHost(shop), ".") : "store") + ".m.tmall.com";
  const auto read = [=](int number) {
    const Text url = "https://" + host + "/shop/shop_auction_search.do?suid=" + sellerId +
                     "&sort=s&p=" + NumberText(number) + "&page_size=12&from=h5&shop_id=" + shopId +
                     "&ajson=1&_tm_source=" + (tmall ? "tmall" : "") +
                     "search&callback=jsonp_52887788";
    TaobaoReading how = kSellerReading;
    how.logsIn = false;  // the mobile host has no shop page to log in at; the next search is tried
    if (number == 1) {
      how.headers =
          "User-Agent: Mozilla/5.0 (Windows NT 6.1; WOW64) AppleWebKit/533.21.1(KHTML, like Gecko) "
          "Chrome/20.0.1132.11 TaoBrowser/2.0 Safari/533.21.1\r\nAccept: */*\r\nReferer: " +
          url +
          "\r\nAccept-Language: zh-cn\r\nContent-Type: "
          "application/x-www-form-urlencoded\r\nHost: " +
          host + "\r\nCache-Control: no-cache";
    }
    return ReadTaobaoPage(url, how);
  };
  return {read, ItemIds, EmptyListAt("items"), TotalIn("total_page")};
}

SellerSearch MobileSearch(const Text& sellerId) {
  const auto read = [=](int number) {
    return ReadOnce("http://api.s.m.taobao.com/search.json?m=shopitemsearch&sellerId=" + sellerId +
                    "&n=40&page=" + NumberText(number) + "&sort=");
  };
  return {read, ItemIds, EmptyListAt("itemsArray"), TotalIn("totalPage"), false};
}

SellerSearch DesktopSearch(const Text& shop, const Text& sort) {
  const Text site = Replace(shop, "http://", "https://");
  const auto read = [=, list = Text(), field = PageField("pageNo", "pageNum")](int number) mutable {
    Page page;
    if (number == 1) {
      page = ReadTaobaoPage(
          site + "/search.htm?spm=a1z10.1-c.0.0.26" + MakeRandomAlnumText(12) + "&search=y",
          kSellerReading);
      const Text widget = UpTo(Piece(page.text, "/i/asynSearch.htm?mid=w-", "&"), "-");
      if (widget.empty()) return page;
      list = site + "/i/asynSearch.htm?_ksTS=" + MakeTimestampText() +
             "_301&callback=jsonp302&mid=w-" + widget + "-0&wid=" + widget +
             "&path=/search.htm&search=y&spm=a1z10.3-c.w4002-" + widget + ".16." +
             MakeRandomAlnumText(14) + "&orderType=" + sort;
    }
    page = ReadTaobaoPage(number == 1 ? list : list + "&" + field.For(number), kSellerReading);
    if (number == 1 && Contains(page.text, kRenderError)) {
      AskBrowser(WantedPage::kSellerItems, {.url = list});
      page = ReadTaobaoPage(list, kSellerReading);
    }
    field.Learn(page);
    return page;
  };
  const auto ids = [](const Text& page) { return NumbersAfter(page, "data-id=\\\""); };
  return {read, ids, IsShopList, ShopPageTotal};
}

// 42 of "sellerId=42" in an address or a cookie, else of "sellerId: '42'" in a script.
Text IdOn(const Text& page, const Text& name) {
  const Text text = Replace(page, "'", "\"");
  for (const Text& marker : {name + "=", name + ": \""}) {
    const size_t at = Find(text, marker, 0, Letters::kAnyCase);
    const int64_t id = at == kNotFound ? 0 : IntegerOf(text.substr(at + marker.size(), 20));
    if (id > 0) return NumberText(id);
  }
  return {};
}

}  // namespace

bool CollectShopItemsBySellerId(LinkRun& run, const Page& shopPage) {
  constexpr TextView kNoWay = "整店获取失败，请用自动粘贴网址功能不用验证！";
  const Text sellerId = IdOn(shopPage.text, "sellerId");
  if (sellerId.empty()) return false;

  Page first;
  for (const SellerSearch& search :
       {H5Search(run.address(), sellerId, IdOn(shopPage.text, "shopId")), MobileSearch(sellerId),
        DesktopSearch(run.address(), run.Sort(kTaobaoSorts))}) {
    const auto links = [&](const Text& page) {
      return LinksOfIds("https://" + Text(kTaobaoItemStem), search.ids(page));
    };
    first = search.read(1);
    if (links(first.text).empty()) continue;
    run.Walk({.read = std::ref(search.read),
              .links = links,
              .sign = search.sign,
              .total = search.total,
              .first = first,
              .asksUser = search.asksUser});
    return true;
  }
  if (first.trouble != Trouble::kNoConnection) return false;
  run.Fail(first, kNoWay);
  return true;
}

}  // namespace vantorel

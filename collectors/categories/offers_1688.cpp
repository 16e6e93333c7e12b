// 1688: a shop's categories from its menu, else from its list of offers; and a category's offers.
#include <algorithm>

#include "collectors/categories/categories.h"
#include "collectors/shop_pages.h"
#include "platform/cookies.h"
#include "toolkit/records.h"
#include "toolkit/search.h"
#include "toolkit/web_text.h"

namespace vantorel {
namespace {

using Rows = std::vector<ShopCategoryRow>;

constexpr TextView kMemberId = "/b2b-", kMenu = "offerlist.htm\\";
constexpr TextView kCategories = "<h3>产品分类</h3>", kProducts = "<h3>产品列表</h3>";

Text TitleIn(TextView cut) { return UpTo(BareTitle(Remove(cut, "<span")), ">"); }

// The menu is HTML within a script's string.
Rows MenuRows(TextView reply) {
  constexpr Rewrite kBreaks[] = {{"\\t"}, {"\\r"}, {"\\n"}, {"\t"}, {"\r"}};
  const Text block = GetTextBetween(Rewritten(reply, kBreaks), kMenu, "\")");
  Rows rows;
  int number = 0;
  for (const Text& entry : Pieces(block, "<a href=\\\"")) {
    const Text title = UpTo(RemoveBlanks(GetTextBetween(entry, ">", "<")), ">");
    ++number;
    if (!title.empty()) rows.push_back({number, UpTo(entry, "\\\""), title});
  }
  return rows;
}

Text Normalised(TextView page) {
  constexpr Rewrite kRewrites[] = {{"<h3>供应产品</h3>", kProducts},
                                   {"<h3>店铺分类</h3>", kCategories},
                                   {"<li class=\"all\">", "<li class=\"all\"> </ul>"},
                                   {"<span>"},
                                   {"</span>"},
                                   {"<link href="},
                                   {"\t"},
                                   {"\r"}};
  return Rewritten(LowerCase(page), kRewrites);
}

Rows CategoryHeadingRows(TextView page) {
  Rows rows;
  int number = 0;
  for (const Text& entry : Pieces(Piece(page, kCategories, "<div class=\"mod"), "<a")) {
    const Text title = TitleIn(Contains(entry, "title=\"") ? Piece(entry, "title=\"", "\"")
                                                           : Piece(entry, ">", "</a"));
    ++number;
    if (title.empty() || !Contains(entry, "href=\"")) continue;
    rows.push_back({number, Piece(entry, "href=\"", "\""), title});
  }
  return rows;
}

Rows ProductListRows(TextView page) {
  // The block ends within the link of the offers that have no category.
  Text block = Piece(page, kProducts, "\"未分类\"");
  if (Contains(block, "<ul>")) block = Piece(block, "<ul>");
  Rows rows;
  for (const Text& entry : Pieces(block, "href=\"")) {
    const Text link = UpTo(entry, " class=");
    const Text title =
        UpTo(TitleIn(Piece(link, Contains(link, "title=") ? "title=" : "\">")), "</");
    rows.push_back(
        {int(rows.size()) + 1, BareTitle(UpTo(link, "\"")), title.empty() ? "未分类" : title});
  }
  return rows;
}

// A page that never shows the marker may hold offers all the same. The user is asked for a login
// once at most, and what the browser shows then is the page.
Page ReadOffers(const Text& url, TextView marker, int tries) {
  Page page = ReadOnce(url, {.encoding = Encoding::kDetected});
  if (!Contains(page.text, marker) && !Wants1688Login(page)) {
    const Page again = ReadUntil(
        marker, url, {.encoding = Encoding::kDetected, .via = Via::kSession, .tries = tries});
    if (!OfferLinks(again.text).empty()) return {.text = again.text};
    // Without its trouble, as an empty category lacks the marker too.
    if (OfferLinks(page.text).empty())
      page = again.text.empty() ? again : Page{again.text, {}, again.url};
  }
  return Wants1688Login(page) ? Read1688PageInBrowser(url) : page;
}

Links ListedOffers(const Text& page) {
  if (!Contains(page, kOfferListFrame)) return OfferLinks(page);
  // The page bar ends the list. A page from the browser has its quotes as they are.
  return OfferLinks(UpTo(UpTo(After(page, kOfferListFrame), "&quot;分页器&quot;"), "\"分页器\""));
}

}  // namespace

ShopCategories Fetch1688Categories(const Text& shop) {
  const Text offers = shop + "/page/offerlist.htm";
  ClearVisitCookies();
  Page page = ReadUntil(kMemberId, offers, {.via = Via::kWebRequestText, .tries = 2});
  Text member = GetTextBetween(page.text, kMemberId, ".");
  if (member.empty() || Wants1688Login(page)) {
    page = BrowserPage(WantedPage::kMemberPage, {.url = offers});
    if (member.empty()) member = GetTextBetween(page.text, kMemberId, ".");
  }

  ShopCategories found{.shopName = GetTextBetween(page.text, "_compname\">", "</"),
                       .rowByRow = true};
  const Page menu = ReadOnce("https://" + GetUrlHost(shop) + "/event/app/topNav/view.htm?uid=b2b-" +
                                 member + "&domainId=b2b-" + member + "&topNavIndex=3",
                             {.encoding = Encoding::kDetected});
  const Text text = Normalised(page.text);
  if (Contains(menu.text, kMenu)) {
    found.rows = MenuRows(menu.text);
  } else if (Contains(text, kCategories)) {
    found.rows = CategoryHeadingRows(text);
  } else if (Contains(text, kProducts)) {
    found.rows = ProductListRows(text);
  } else {
    if (Wants1688Login(page)) page.trouble = Trouble::kLoginNeeded;
    const bool onlyMenuFailed = !member.empty() && !page.failed() && menu.trouble != Trouble::kGone;
    return ShopCategories::NotOfferedOn(onlyMenuFailed ? menu : page);
  }
  return found;
}

void Walk1688Category(LinkRun& run, const Text& category, const Pace& pause) {
  const Text list = UpTo(category, "?") + "?sortType=" + run.Sort(k1688Sorts);
  const auto read = [&](int number) {
    return number == 1 ? ReadOffers(list, "page-count", 5)
                       : ReadOffers(list + "&pageNum=" + NumberText(number), kOfferListFrame, 2);
  };
  const Page first = read(1);
  if (IsDrawnBy1688(first)) return WalkDrawnOffers(run, list);
  run.Walk(
      {.read = read,
       .links = ListedOffers,
       .sign = IsOfferList,
       .total = [](const Text& page) { return std::max(OfferPageTotal(page), 1); },
       .first = first,
       .asksUser = true,
       .pause = [&] { return pause() + std::chrono::milliseconds(RandomInRange(1000, 5000)); }});
}

}  // namespace vantorel

// 1688: a shop's categories from its menu, else from its list of offers; and a category's offers.
#include "collectors/offers_1688.h"

#include "collectors/categories/categories.h"
#include "platform/cookies.h"
#include "toolkit/names.h"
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
    if (!title.empty()) rows.push_back({number, UpTo(entry, "\\\""), DecodeEntities(title)});
  }
  return rows;
}

// The site writes its tags in any case; the names between them stay as they are.
Text Normalised(TextView page) {
  constexpr auto kAny = Letters::kAnyCase;
  constexpr Rewrite kRewrites[] = {{"<h3>供应产品</h3>", kProducts, kAny},
                                   {"<h3>店铺分类</h3>", kCategories, kAny},
                                   {kCategories, kCategories, kAny},
                                   {kProducts, kProducts, kAny},
                                   {"<li class=\"all\">", "<li class=\"all\"> </ul>", kAny},
                                   {"<span>", {}, kAny},
                                   {"</span>", {}, kAny},
                                   {"<link href=", {}, kAny},
                                   {"<a ", "<a ", kAny},
                                   {"</a", "</a", kAny},
                                   {"<ul>", "<ul>", kAny},
                                   {" href=", " href=", kAny},
                                   {" title=", " title=", kAny},
                                   {" class=", " class=", kAny},
                                   {"<div ", "<div ", kAny},
                                   {"\t"},
                                   {"\r"}};
  return Rewritten(page, kRewrites);
}

Rows CategoryHeadingRows(TextView page) {
  Rows rows;
  int number = 0;
  for (const Text& entry : Pieces(Piece(page, kCategories, "<div class=\"mod"), "<a")) {
    const Text title = TitleIn(Contains(entry, "title=\"") ? Piece(entry, "title=\"", "\"")
                                                           : Piece(entry, ">", "</a"));
    ++number;
    if (title.empty() || !Contains(entry, "href=\"")) continue;
    rows.push_back({number, Piece(entry, "href=\"", "\""), DecodeEntities(title)});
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
    rows.push_back({int(rows.size()) + 1, BareTitle(UpTo(link, "\"")),
                    title.empty() ? "未分类" : DecodeEntities(title)});
  }
  return rows;
}

Rows RowsOn(const Text& page, const Text& shop) {
  const Text member = GetTextBetween(page, kMemberId, ".");
  const Text menu = member.empty() ? Text()
                                   : ReadPlain("https://" + GetUrlHost(shop) +
                                                   "/event/app/topNav/view.htm?uid=b2b-" + member +
                                                   "&domainId=b2b-" + member + "&topNavIndex=3",
                                               Encoding::kDetected);
  const Text text = Normalised(page);
  return Contains(menu, kMenu)         ? MenuRows(menu)
         : Contains(text, kCategories) ? CategoryHeadingRows(text)
                                       : ProductListRows(text);
}

}  // namespace

ShopCategories Fetch1688Categories(const Text& shop) {
  const Text list = shop + "/page/offerlist.htm";
  ClearVisitCookies();
  Page page = ReadUntil(kMemberId, list, {.via = Via::kWebRequestText, .tries = 2});
  ShopCategories found{.rows = RowsOn(page.text, shop), .rowByRow = true};
  if (found.rows.empty()) {
    std::vector<Text> names;
    page = ReadDrawnCategories(list, names);
    if (names.empty()) found.rows = RowsOn(page.text, shop);
    for (const Text& name : names) found.Add(list + kNamedCategory + name, name);
  }
  if (found.rows.empty()) return ShopCategories::NotOn(page);
  const Text name = GetTextBetween(page.text, "_compname\">", "</");
  found.shopName = name.empty() ? ShopNameOn1688(TitleOf(page.text)) : name;
  return found;
}

void Walk1688Category(LinkRun& run, const Text& category, const Pace& pause) {
  WalkShopOffers(run, category,
                 [&] { return pause() + std::chrono::milliseconds(RandomInRange(1000, 5000)); });
}

}  // namespace vantorel

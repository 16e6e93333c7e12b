// 京东: a shop's categories from its home page, its search page, or a module of that page.
#include "collectors/categories/categories.h"
#include "collectors/categories/jd_modules.h"
#include "collectors/shop_address.h"
#include "collectors/shop_pages.h"
#include "platform/cookies.h"
#include "toolkit/json.h"
#include "toolkit/names.h"
#include "toolkit/search.h"

namespace vantorel {
namespace {

constexpr TextView kAppIdInScript = "'appId' : \"", kAppIdElement = " id=\"pageInstance_appId";
// A module's HTML comes within a script's string.
constexpr TextView kCidAnchor = "<a cid=\\", kAllAnchor = "<a title=\\\"全部分类\\";
constexpr TextView kEscapedQuote = "\\\"", kEscapedHref = "href=\\\"";

bool NamesApp(const Page& page) {
  return ContainsAny(page.text, {kAppIdInScript, kAppIdElement}, Letters::kExact);
}

// Tries a POST, a plain read and the browser, until the page names the shop's "appId".
Page ReadHomePage(const Text& shop) {
  Page page = ReadUntilAny(
      {kAppIdInScript, kAppIdElement}, [&] { return ReadOnce(shop, {.form = Text()}); }, 2);
  const auto take = [&](Page other) {
    if (!other.text.empty()) page = std::move(other);
  };
  if (!NamesApp(page)) take(ReadOnce(shop, {.encoding = Encoding::kDetected}));
  if (!NamesApp(page) && MayHelpToLogIn(WhyNoListOn(page)))
    take(BrowserPage(WantedPage::kRendered, {.url = shop}));
  return page;
}

// The "value" of the element with that id; it may stand in front of the id or behind it.
Text ValueOf(TextView page, const Text& id) {
  const Text marker = " id=\"" + id + "\"";
  if (!Contains(page, marker)) return {};
  return Piece(AfterLast(UpTo(page, marker), "<") + Piece(page, marker, ">"), "value=\"", "\"");
}

void AddLinkRows(ShopCategories& found, TextView block, TextView titleEnd = "</") {
  constexpr Rewrite kSchemes[] = {{"\"//", "\"http://"}, {"\"https://", "\"http://"}};
  for (const Text& link : Pieces(Rewritten(block, kSchemes), "href=\"http://")) {
    found.Add("http://" + UpTo(link, "\""),
              CleanTitleForFileName(Remove(Piece(link, "\">", titleEnd), "<i></i>")));
  }
}

void AddModuleRows(ShopCategories& found, TextView reply) {
  // An entry of the top level may lack the cid that those below it have.
  constexpr Rewrite kEntries[] = {{"<h5><s></s><a cid=\\", kCidAnchor, Letters::kAnyCase},
                                  {"<li><a cid=\\", kCidAnchor, Letters::kAnyCase},
                                  {"<h5><s></s><a", kCidAnchor, Letters::kAnyCase}};
  const Text text = Rewritten(reply, kEntries);
  for (const Text& line : Pieces(text, kCidAnchor, "\\r\\n")) {
    found.Add(Piece(line, kEscapedHref, kEscapedQuote), Piece(line, "title=\\\"", kEscapedQuote));
  }
  if (Contains(text, kCidAnchor) || !Contains(text, kAllAnchor)) return;
  for (const Text& entry : Pieces(Remove(text, kAllAnchor), "<a title=\\\"")) {
    found.Add(Piece(entry, kEscapedHref, kEscapedQuote), UpTo(entry, kEscapedQuote));
  }
}

// Where the module lacks one of its ids, the address keeps that placeholder ("morwen3").
Text BuildJdModuleUrl(TextView module, TextView shopId, TextView venderId, TextView instanceId) {
  Text url = FillModulePlaces(
      "http://mall.jd.com/view/getModuleHtml.html?pageInstanceId=morwen1&moduleInstanceId=morwen2&"
      "prototypeId=morwen3&templateId=morwen4&appId=morwen5&layoutInstanceId=morwen6&origin=0&"
      "shopId=morwen7&venderId=morwen8&isSearchModule=true&appId=morwen9&orderBy=morwen10&"
      "direction=0&categoryId=morwen12&pageSize=24&domainKey=morwen13&pagePrototypeId=",
      module);
  url = FillPlace(FillPlace(FillPlace(url, 7, shopId), 8, venderId), 9, instanceId);
  url = FillPlace(FillPlaceFrom(url, 10, module, "\"orderBy\""), 10, "5");
  url = Remove(FillPlaceFrom(url, 12, module, "\"categoryId\""), "categoryId=morwen12&");
  constexpr TextView kPrototype = "\"pagePrototypeId\"";
  return url + (Contains(module, kPrototype) ? Json::Behind(module, kPrototype).text() : "8");
}

// The module of the search page's left column that holds the categories. Without one, the
// failed page is that of a module that may have held them.
Page ReadCategoryModule(const Text& home, const Page& search) {
  const Text shopId = Piece(Piece(home, "shopId", "\";"), "\"");
  const Text instanceId = ValueOf(home, "pageInstance_id");
  Page unread;
  for (const Text& module : Split(Piece(search.text, "=\"left"), "</em></div>")) {
    const Text url =
        BuildJdModuleUrl(module, shopId, JdVenderId(home), instanceId.empty() ? "0" : instanceId);
    if (Contains(url, "morwen")) continue;
    const Page reply = ReadOnce(url, JdReading());
    if (ContainsAny(reply.text, {kCidAnchor, kAllAnchor}, Letters::kExact)) return reply;
    if (!unread.failed()) unread = Known(reply, IsJdModule);
  }
  return unread;
}

void AddSearchPageRows(ShopCategories& found, const Text& shop, const Text& home) {
  constexpr TextView kAllItems = "所有商品</a></div>";
  const Text appId = Contains(home, kAppIdInScript) ? Piece(home, kAppIdInScript, "\"")
                                                    : ValueOf(home, "pageInstance_appId");
  const Text mall = IsOnDomain(shop, {"jd.hk"}) ? "http://mall.jd.hk" : "http://mall.jd.com";
  const Page search =
      ReadUntil("<", mall + "/view_search-" + appId + "-0-5-1-24-1.html", JdReading());
  if (Contains(search.text, kAllItems)) {
    return AddLinkRows(found, Piece(search.text, kAllItems, "<!--ends-->"));
  }
  const Page columns = Known(search, {"=\"left", "=\"right-extra", "m_render_"});
  const Page module = columns.failed() ? columns : ReadCategoryModule(home, search);
  AddModuleRows(found, module.text);
  if (found.rows.empty() && module.failed()) found = ShopCategories::NotOfferedOn(module);
}

}  // namespace

ShopCategories FetchJdCategories(const Text& shop) {
  constexpr TextView kAll = ">全部分类<span", kOfThisShop = ">本店所有分类<";
  ClearVisitCookies();
  const Page page = ReadHomePage(shop);
  const Text home = Replace(page.text, ">查看所有分类<", kOfThisShop);
  ShopCategories found{.shopName = GetTextBetween(home, "欢迎您再次光顾", "\"")};
  if (Contains(home, kAll)) {
    AddLinkRows(found, Piece(home, kAll, "<script type="));
  } else if (Contains(home, kOfThisShop)) {
    AddLinkRows(found, Piece(home, kOfThisShop, "</ul>"), "</a>");
  } else if (NamesApp(page)) {
    AddSearchPageRows(found, shop, home);
  } else {
    return ShopCategories::NotOfferedOn(page);
  }
  return found;
}

}  // namespace vantorel

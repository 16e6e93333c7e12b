// 京东: a category's items from the modules of its page, or from the mobile list.
#include <algorithm>
#include <map>

#include "collectors/categories/categories.h"
#include "collectors/categories/jd_modules.h"
#include "collectors/link_cuts.h"
#include "collectors/shop_address.h"
#include "platform/worker.h"
#include "toolkit/dates.h"
#include "toolkit/escapes.h"
#include "toolkit/html.h"
#include "toolkit/json.h"
#include "toolkit/search.h"
#include "toolkit/web_text.h"

namespace vantorel {
namespace {

using namespace std::chrono_literals;

constexpr TextView kShopId = "shopId = \"", kRecords = "<em>共";
constexpr int kPageNumberPlace = 11, kItemsOnPage = 24;

const SortCodes kOrders = {"0", "5", "3", "1", "5", "4", "4"};
const SortCodes kDirections = {"1", "1", "1", "1", "1", "1", "0"};

using PageAddress = std::function<Text(int number)>;

Text ShopIdOn(TextView page) {
  constexpr Rewrite kNoise[] = {{"'"}, {" "}, {"+"}};
  return Rewritten(Piece(page, kShopId, "\""), kNoise);
}

// 101 in "/view_search-55-101-1-0-24-1.html", and in "/advance_search-55-101-…" alike.
Text CategoryIdIn(TextView category) { return UpTo(Piece(GetUrlPath(category), "-", {}, 2), "."); }

Text FetchJdSkuId(LinkRun& run, const Text& link) {
  const Page page = ReadOnce(link, {.encoding = Encoding::kDetected, .via = Via::kWebRequest});
  const Text sku = GetTextBetween(page.text, "SkuId:'", "'");
  if (sku.empty()) run.KeptUnchecked(page);
  return sku;
}

// The modules of the right column. Each is a placeholder that ends in "...</em>".
std::vector<Text> ModulesOn(TextView page) {
  constexpr TextView kEnd = "...</em>";
  return Split(CutBetweenFromEnd(After(page, "=\"right-extra"), kEnd, {}), kEnd);
}

PageAddress ModulePages(const LinkRun& run, const Text& category, const Text& page,
                        const Text& module) {
  Text url = FillModulePlaces(
      "http://module-jshop.jd.com/module/getModuleHtml.html?pageInstanceId=morwen1&"
      "moduleInstanceId=morwen2&prototypeId=morwen3&templateId=morwen4&appId=morwen5&"
      "layoutInstanceId=morwen6&origin=0&shopId=morwen7&venderId=morwen8&isSearchModule=false&"
      "appId=morwen9&orderBy=morwen10&pageNo=morwen11&direction=morwen15&categoryId=morwen12&"
      "pageSize=24&domainKey=morwen13&pagePrototypeId=morwen14&",
      module);
  if (Contains(module, "isSearchModule=true")) {
    url = Replace(url, "isSearchModule=false", "isSearchModule=true");
  }
  url = FillPlace(FillPlace(url, 7, ShopIdOn(page)), 8, JdVenderId(page));
  url = Contains(page, "appId'") ? FillPlace(url, 9, Piece(After(page, "appId'"), "\""))
                                 : FillPlaceFrom(url, 9, page, "\"appId\"");
  url = FillPlace(FillPlace(url, 10, run.Sort(kOrders)), 15, run.Sort(kDirections));
  url = FillPlace(FillPlaceFrom(url, 12, module, "\"categoryId\""), 12, CategoryIdIn(category));
  url = Replace(FillPlaceFrom(url, 14, module, "\"pagePrototypeId\""), "morwen14&", "17");
  return [url](int number) { return FillPlace(url, kPageNumberPlace, NumberText(number)); };
}

// The service of "all goods" reads category and page number from the address in its "refer" field.
PageAddress GoodsPages(const Text& category, const Text& module) {
  const Text url = FillModulePlaces(
                       "http://module-jshop.jd.com/module/allGoods/goods.html?"
                       "callback=jQuery288873&sortType=0&appId=morwen5&pageInstanceId=morwen1&"
                       "searchWord=&pageNo=morwen11&direction=1&instanceId=morwen2&"
                       "modulePrototypeId=morwen3&moduleTemplateId=morwen4&refer=",
                       module) +
                   UrlEncodeGbk(category) +
                   "&_=" + NumberText(GetUnixTimeNow(Precision::kMilliseconds));
  return [url](int number) {
    const Text page = NumberText(number);
    return Replace(FillPlace(url, kPageNumberPlace, page), "-1.html&", "-" + page + ".html&");
  };
}

// The service may send page 1 when asked for page 2; the pager of its reply shows which it is.
Page ReadModulePage(const PageAddress& address, int number) {
  constexpr TextView kCurrent = "<a class=\\\"current\\\">";
  const Reading reading = JdReading();
  for (int again = 100;; --again) {
    const Page page = ReadUntil("", address(number), reading);
    const bool isOther =
        Contains(page.text, kCurrent) && CountOf(After(page.text, kCurrent)) != number;
    if (!isOther || again == 0) return page;
    Pause(100ms);
  }
}

Links ModuleLinks(const Text& page) {
  constexpr TextView kList = "jScrollWrap\">";
  const Text list =
      Remove(Remove(Contains(page, kList) ? After(page, kList) : page, "?other="), "#comment");
  return LinksOfIds("http://item.jd.com/", Pieces(list, "item.jd.com/", ".html"), ".html");
}

int ModulePageTotal(const Text& page) {
  return std::max((CountOf(After(page, kRecords)) + kItemsOnPage - 1) / kItemsOnPage, 1);
}

// A banner or a text. The module of "all goods" is an empty frame, which its own service fills.
bool ShowsSomething(const Text& module) {
  const Json wrapped = Json::OfReply(module).Find("moduleText");
  const Text markup = wrapped ? wrapped.text() : module;
  const Text words = StripHtmlTags(RemoveElements(markup, "<script", "</script>"));
  return Contains(markup, "<img") || !Trim(RemoveLineBreaks(words)).empty();
}

// Whether a module is something else than a list, going by the replies of the module service and of
// the service of "all goods". A refusal by either may hide a list.
bool IsNoList(const Page& module, const Page& goods) {
  const auto isAbsent = [](const Page& page) {
    return page.trouble == Trouble::kGone || Trim(page.text) == "{}";
  };
  if (Contains(goods.text, kRecords) || !ModuleLinks(goods.text).empty()) return false;
  if (!IsJdModule(module.text) || IsErrorInJson(module.text))
    return isAbsent(module) && (isAbsent(goods) || IsJdModule(goods.text));
  const Trouble why = WhyNothingOn(goods);
  if (isAbsent(goods) || why == Trouble::kGone || IsOrderlyJson(goods.text)) return true;
  // For a banner the service may have an error or an empty reply, but never a whole page.
  return why == Trouble::kNotRecognised && ShowsSomething(module.text) &&
         !ContainsAny(goods.text, {"<html", "<title"});
}

void WalkModules(LinkRun& run, const Text& category, const Page& page,
                 std::unordered_set<Text>* skus) {
  bool walked = false;
  for (const Text& module : ModulesOn(page.text)) {
    PageAddress address = ModulePages(run, category, page.text, module);
    Page first = ReadModulePage(address, 1);
    if (!Contains(first.text, kRecords)) {
      address = GoodsPages(category, module);
      const Page asModule = std::exchange(first, ReadModulePage(address, 1));
      if (IsNoList(asModule, first)) continue;
    }
    Listing listing{.read = [&](int number) { return ReadModulePage(address, number); },
                    .links = ModuleLinks,
                    .sign = kRecords,
                    .total = ModulePageTotal,
                    .first = first,
                    .items = CountOf(After(first.text, kRecords))};
    if (skus) {
      listing.keep = [&run, skus](const Text& link) {
        const Text sku = FetchJdSkuId(run, link);
        return sku.empty() || skus->insert(sku).second;
      };
    }
    run.Walk(listing);
    walked = true;
  }
  if (!walked) run.Fail(OrNotOffered(WhyNoListOn(page)));
}

void WalkMobileList(LinkRun& run, const Text& category, const Page& page) {
  const Text site = IsOnDomain(category, {"jd.hk"}) ? ".jd.hk/" : ".jd.com/";
  const Text list = "http://ok" + site + "m/list-" + ShopIdOn(page.text) + "-" +
                    CategoryIdIn(category) + "-" + run.Sort(kOrders) + "-1-10-";
  run.Walk({.read =
                [&](int number) {
                  return ReadUntil("", list + NumberText(number) + ".htm", JdReading());
                },
            .links =
                [&](const Text& text) {
                  return LinksOfIds("http://item" + site, Pieces(text, site + "product/", ".html"),
                                    ".html");
                },
            .sign = kNoFrame,
            .total = [&](const Text&) { return PageTotal(page.text, "page-num"); }});
}

}  // namespace

Text JdListOfAllItems(const LinkRun& run, const Page& home) {
  // The first number is neither the shop's nor the seller's. Links to other shops are fewer.
  constexpr TextView kSearch = "/view_search-";
  std::map<Text, int> counts;
  for (const Text& app : NumbersAfter(home.text, kSearch)) ++counts[app];
  counts.erase("");
  if (counts.empty()) return {};
  const auto most = std::ranges::max_element(counts, {}, [](auto& count) { return count.second; });
  const Text mall =
      IsOnDomain(run.address(), {"jd.hk"}) ? "http://mall.jd.hk" : "http://mall.jd.com";
  return mall + kSearch + most->first + "-0-" + run.Sort(kOrders) + "-" + run.Sort(kDirections) +
         "-" + NumberText(kItemsOnPage) + "-1.html";
}

void WalkJdCategory(LinkRun& run, const Text& category, std::unordered_set<Text>* skus) {
  const Page page = ReadOnce(category, JdReading());
  if (!Contains(page.text, kShopId)) return run.Fail(OrNotOffered(WhyNoListOn(page)));
  if (Contains(page.text, "</title>")) return WalkModules(run, category, page, skus);
  WalkMobileList(run, category, page);
}

}  // namespace vantorel

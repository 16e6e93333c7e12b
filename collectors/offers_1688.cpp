#include "collectors/offers_1688.h"

#include <algorithm>

#include "collectors/drawn_pages.h"
#include "collectors/link_cuts.h"
#include "collectors/lists/list_address.h"
#include "toolkit/elements.h"
#include "toolkit/html.h"
#include "toolkit/search.h"
#include "toolkit/web_text.h"

namespace vantorel {
namespace {

constexpr TextView kCategory = ".first-category label";
const std::vector<std::pair<Text, Trouble>> kNotices = {{"/wrongpage.html", Trouble::kGone},
                                                        {"bsop-punish", Trouble::kBusy},
                                                        {"deny_pc", Trouble::kBusy}};

Text FirstOffer(const Text& cut) {
  const Links links = OfferLinks(cut);
  return links.empty() ? Text() : links[0];
}

const SortCodes kOrder = {"", "销量", "销量", "时间", "时间", "价格", "价格"};
// The codes of older shops for the same items.
const SortCodes kSorts = {"default",  "tradenumdown", "tradenumdown", "timeup",
                          "timedown", "pricedown",    "priceup"};

// Most cards lead to the phone's page of the offer, and adverts to a counter. Either may have the
// offer's number at the end of its key.
Text FoundOffer(const Text& card) {
  const Text link = DecodeEntities(AttributeOf(card, "href"));
  if (Contains(link, kOfferStem)) return FirstOffer(link);
  const Text report = AttributeOf(card, "data-aplus-report");
  std::vector<Text> ids = NumbersAfter(link, "offerId=");
  if (ids.empty() && Contains(report, "object_type@offer"))
    ids = NumbersAfter(report, "object_id@");
  if (ids.empty()) ids = {AfterLast(AttributeOf(card, "data-renderkey"), "_")};
  const Links links = LinksOfIds("http://" + Text(kOfferStem), ids, ".html");
  return links.empty() ? Text() : links[0];
}

}  // namespace

Links OfferLinks(TextView text) {
  return LinksOfIds("http://" + Text(kOfferStem), Pieces(text, kOfferStem, ".html"), ".html");
}

void WalkShopOffers(LinkRun& run, const Text& list, const Pace& pause) {
  const Text category = After(list, kNamedCategory);
  Text address = UpTo(list, "#");
  if (FieldOf(address, "sortType").empty()) {
    address = WithField(address, "sortType=" + run.Sort(kSorts));
  }
  // Cards of today have no links, and their address knows neither page nor order.
  ListLayout clicked{.card = "img.main-picture",
                     .link = FirstOffer,
                     .isClicked = true,
                     .next = "button",
                     .nextSays = {"下一页", "加载更多"}};
  if (!category.empty()) clicked.chosen = {Text(kCategory), category};
  // Those of a factory come by scrolling, and those of some older shops by the page's number.
  const bool isFactory = Contains(address, k1688Factory);
  const ListLayout linked{.card = "a[href*='" + Text(kOfferStem) + "']",
                          .link = FirstOffer,
                          .scrolls = isFactory,
                          .count = ".sectionCount"};
  const auto onPage = [address, linked](int n) {
    return linked.scrolls ? address : WithField(address, "pageNum=" + NumberText(n));
  };
  const auto total = [](const Text& page) { return CountOf(ElementText(page, "page-count")); };
  WalkDrawnList(
      run, {.request = {.address = onPage,
                        .layouts = isFactory ? std::vector{linked} : std::vector{clicked, linked},
                        .notices = kNotices},
            .order = kOrder,
            .frame = {"wp_pc_common_offerlist", "wp_widget_offerhand_main_disp"},
            .total = total,
            .pause = pause});
}

void WalkFoundOffers(LinkRun& run, const Text& search, std::optional<std::pair<int, int>> pages) {
  const auto onPage = [search](int n) { return WithField(search, "beginPage=" + NumberText(n)); };
  const ListLayout cards{.card =
                             "[data-renderkey], a.search-offer-item:not([data-renderkey]), "
                             "a[class*=offerCard--]:not([data-renderkey] *)",
                         .link = FoundOffer,
                         .next = ".fui-next",
                         .hasAddresses = true,
                         .usual = kPageOfSearch};
  const auto total = [](const Text& page) { return CountOf(ElementText(page, "fui-paging-num")); };
  WalkDrawnList(run, {.request = {.address = onPage, .layouts = {cards}, .notices = kNotices},
                      .frame = "空空如也",
                      .total = total,
                      .range = pages});
}

Page ReadDrawnCategories(const Text& list, std::vector<Text>& names) {
  const auto name = [](const Text& label) { return Trim(RemoveLineBreaks(StripHtmlTags(label))); };
  DrawnList labels({.address = [list](int) { return list; },
                    .layouts = {{.card = Text(kCategory), .link = name}},
                    .notices = kNotices});
  const std::optional<DrawnPage> shown = labels.Read(1);
  if (!shown) return {.trouble = Trouble::kTimeOver};
  names = shown->links;
  return shown->page;
}

}  // namespace vantorel

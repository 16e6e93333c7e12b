// The sites whose shops can be collected by category. Each has a reader, which lists a shop's
// categories, and a walk, which gathers the links of one. For workers.
#pragma once

#include "collectors/link_run.h"
#include "toolkit/html.h"

namespace vantorel {

inline constexpr TextView kNoCategories = "该店无分类！";

// Sub-categories are further rows, in the order of the page.
struct ShopCategoryRow {
  int number = 0;  // from 1; an entry that gives no row leaves a gap
  Text address;    // as the page has it, often without a scheme
  Text title;
};

struct ShopCategories {
  Text shopName;
  std::vector<ShopCategoryRow> rows;
  bool rowByRow = false;  // the list fills at the pace of the window's slider
  Text message;           // why there are no rows, for a message box

  static ShopCategories NotOn(const Page& page) {
    return Without(WhyNoListOn(page), OrHostIsUnknown(page));
  }
  // For shops whose pages are drawn by scripts by now.
  static ShopCategories NotOfferedOn(const Page& page) {
    return Without(OrNotOffered(WhyNoListOn(page)), OrHostIsUnknown(page));
  }
  static ShopCategories Without(Trouble why, TextView words = {}) {
    return {.message = ReasonToRetry(why, words)};
  }
  void Add(Text address, TextView title) {  // as the page has it: "T恤&amp;POLO"
    rows.push_back({int(rows.size()) + 1, std::move(address), DecodeEntities(title)});
  }
};

struct CategoryShop {
  Text address;  // in the form that its reader wants
  ShopCategories (*read)(const Text& shop);
  bool leadsOn = false;  // the address is only that of a page which leads to the shop's home
};
// Of an address that begins with "http://". Nothing for another site, and for an item's page.
std::optional<CategoryShop> CategoryShopAt(const Text& address);
bool IsOnJd(TextView address);

struct CategoryWish {
  struct Category {
    Text address;  // as its row has it
    Text folder;
  };
  std::vector<Category> categories;
  bool filtersSkus = false;  // of JD's items with the same SKU only the first is taken
  Pace pause;                // before a category, without the random part
};
// The run's address is the shop's home.
void CollectCategoryLinks(LinkRun& run, const CategoryWish& wish);

// The sites

// A title as lists show it: without quotes, blanks and tabs.
Text BareTitle(TextView cut);

ShopCategories FetchTaobaoCategories(const Text& shop);  // Jiyoujia's too; by way of a login
ShopCategories FetchTmallCategories(const Text& shop);
ShopCategories Fetch1688Categories(const Text& shop);
ShopCategories FetchJdCategories(const Text& shop);
ShopCategories FetchAliExpressCategories(const Text& store);

void WalkTaobaoCategory(LinkRun& run, const Text& category);
void WalkTmallCategory(LinkRun& run, const Text& category);
void Walk1688Category(LinkRun& run, const Text& category, const Pace& pause);
// `skus`: those that the run has taken, or nothing where they are not filtered.
void WalkJdCategory(LinkRun& run, const Text& category, std::unordered_set<Text>* skus);
// The address under which a JD shop lists all its items, as a category of its own. Empty where the
// shop's home page names none.
Text JdListOfAllItems(const LinkRun& run, const Page& home);
void WalkAliExpressGroup(LinkRun& run, const Text& group);

}  // namespace vantorel

// The sites whose list, search and category pages can be collected, one file each in this folder.
#pragma once

#include "collectors/link_run.h"

namespace vantorel {

struct ListToCollect {
  Text address;  // in the form that its collector wants
  void (*collect)(LinkRun& run);
};
// Of an address that begins with "http://". Nothing for another site, and for an item's page.
std::optional<ListToCollect> ListPageAt(const Text& address);

void CollectAlimamaLinks(LinkRun& run);
void CollectDhgateListLinks(LinkRun& run);
void CollectJdListLinks(LinkRun& run);
void Collect1688ListPageLinks(LinkRun& run);
void CollectSfbestListLinks(LinkRun& run);

// These two read the one page of the address, whatever range is wanted.
void CollectTaobaoListLinks(LinkRun& run);
void CollectTemaiLinks(LinkRun& run);

// These two get the page from the browser first, by a login if need be.
void CollectTaobaoShopListLinks(LinkRun& run);
void CollectListPageLinks(LinkRun& run);  // of a Tmall shop

inline constexpr TextView kNoListThere = "请检查网址是否正确！";
// Fails the run, and shows a message box, for a shop's page that names no list.
void RefuseShopPage(LinkRun& run, const Page& page);

// In the path of a channel's page at Alimama.
inline constexpr TextView kAlimamaChannel = "item/channel/index.htm";
// "keyword=裙" becomes "keyword=%E8%A3%99".
Text WithJdKeywordEncoded(const Text& address);

}  // namespace vantorel

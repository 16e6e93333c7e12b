// One item of Taobao, Tmall, 1688, AliExpress or Fliggy on its way to disk: what its stages know
// of it and pass on, and the stages in the order in which download_item.cpp runs them.
//
// The flow that all sites share does the saving: `item` has the folders, the pictures, the record
// and the progress. A stage finds things on the page with pure functions of text, and holds only
// what these sites do in their own way. All of this belongs to the item's worker.
#pragma once

#include "item/full_item.h"
#include "sites/taobao/item_facts.h"

namespace vantorel {

struct ItemDescription {
  Text html;
  bool givesPages = false;  // "详情.html" and "远程详情页.html" are made of this one
  bool everyImg = false;    // what it shows is a picture, with or without such an ending
};

struct ItemDownloadState : FullItem {
  using FullItem::FullItem;

  Text page;        // with plain slashes; item_page.h makes the copies that some parsers want
  ItemFacts facts;  // NameItem fits title and shop for tables, and makes up a missing number
  std::vector<ItemDescription> descriptions;  // in the order in which their pictures are saved

  Text packPrice;  // as the data pack has it; the tables tell it, if there is one
};

// One read of a document that the page leads to, in the encoding that it or its server names.
Page ReadDocument(TextView address, Reading how = {});
// The document of ShopPartsDescription, or nothing. A refusal is told.
Text ReadShopParts(ItemDownload& item, TextView page);

// The stages. Each looks itself whether the user wants it.
bool ReadItem(ItemDownloadState& state);  // page and facts; false: no page came
void ReadItemDescriptions(ItemDownloadState& state);
bool HasDescriptionPictures(const ItemDownloadState& state);
void NameItem(ItemDownloadState& state);          // and make its folder
void SaveMainPictures(ItemDownloadState& state);  // and their video
void SaveSkuPictures(
    ItemDownloadState& state);  // and their rows in "Vantorel.xls" and "SKU记录.xls"
void SaveMobileDetail(ItemDownloadState& state);
bool SaveItemDescription(ItemDownloadState& state);  // false: not wanted, nor a data pack then
void ExportDataPack(ItemDownloadState& state);
void SaveOtherPictures(ItemDownloadState& state);
void SaveItemReviews(ItemDownloadState& state);
void WriteItemTables(ItemDownloadState& state);  // "下图记录.xls" and "Vantorel.xls"

}  // namespace vantorel

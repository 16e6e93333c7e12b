// One item of Taobao, Tmall, 1688, AliExpress or Fliggy on its way to disk: what its stages know
// of it and pass on, and the stages in the order in which download_item.cpp runs them.
//
// The flow that all sites share does the saving: `item` has the folders, the pictures, the record
// and the progress. A stage finds things on the page with pure functions of text, and holds only
// what these sites do in their own way. All of this belongs to the item's worker.
#pragma once

#include "item/item_download.h"
#include "item/picture_names.h"
#include "sites/taobao/item_facts.h"

namespace vantorel {

struct ItemDescription {
  Text html;
  bool givesPages = false;  // "详情.html" and "远程详情页.html" are made of this one
  bool everyImg = false;    // what it shows is a picture, with or without such an ending
};

struct ItemDownloadState {
  explicit ItemDownloadState(ItemDownload& download) : item(download) {}

  ItemDownload& item;

  Text page;        // with plain slashes; item_page.h makes the copies that some parsers want
  ItemFacts facts;  // NameItem fits title and shop for tables, and makes up a missing number
  Text itemId;      // as the link has it, or empty: SafeName on its way into a path
  std::vector<ItemDescription> descriptions;  // in the order in which their pictures are saved

  PictureTitles pictureTitles;  // what picture names may tell of the item
  int pictureNumber = 1;        // of the next picture; SavePictures moves it

  std::map<Kind, std::map<Text, Text>> newPictures;  // files of this run by their addresses

  Text mobileDescText;         // the column of a data pack; empty when there is none
  Text descriptionHtml;        // the local page: its pictures are on the disk
  Text remoteDescriptionHtml;  // the same with the site's pictures
  Text packPrice;              // as the data pack has it; the tables tell it, if there is one
};

// Begins a kind of pictures: folder, status text, and numbers that start anew unless the user has
// them run on. False when the user doesn't want that kind.
bool BeginPictures(ItemDownloadState& state, Kind kind, TextView status);
// Saves pictures of that kind. The rules come from PictureRules, which knows folder, numbers and
// watermark; the stage sets the file names (picture_names.h) and what else it does differently.
KindRules PictureRules(const ItemDownloadState& state, Kind kind);
std::vector<SavedPicture> SavePictures(ItemDownloadState& state,
                                       const std::vector<PictureToSave>& pictures, KindRules rules);

// One read of a document that the page leads to, in the encoding that it or its server names.
Page ReadDocument(TextView address, bool post = false);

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

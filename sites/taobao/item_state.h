// One item of Taobao, Tmall, 1688, AliExpress or Fliggy on its way to disk: what its stages know
// of it and pass on, and the stages in the order in which download_item.cpp runs them.
//
// The flow that all sites share does the saving: `item` has the folders, the pictures, the record
// and the progress. A stage finds things on the page with pure functions of text, and holds only
// what these sites do in their own way. All of this belongs to the item's worker.
#pragma once

#include "item/item_download.h"
#include "item/picture_names.h"
#include "sites/taobao/sku_values.h"

namespace vantorel {

struct ItemDownloadState {
  explicit ItemDownloadState(ItemDownload& download) : item(download) {}

  ItemDownload& item;

  // Stages rewrite the page for those that follow (item_page.h), so their order counts.
  Text itemPageText;
  Text pageAsItCame;        // for the stages behind the description
  Text listLayoutPageCopy;  // the page as it came, where its sale properties stand in lists
  Text imageListBlock;      // the pictures that a 1688 page lists in its script

  Text itemId;     // as the link has it, or empty: SafeName on its way into a path
  Text itemTitle;  // without what the site adds; item.title() is cleaned for names
  Text shopName;
  Text itemNumber;  // 货号, never empty

  PictureTitles pictureTitles;  // what picture names may tell of the item
  int pictureNumber = 1;        // of the next picture; SavePictures moves it

  Text listingPrice;  // as the page has it
  // In page order; found when their pictures aren't wanted too.
  std::vector<Text> mainPictureAddresses;  // full size
  std::vector<SkuValue> skuValues;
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

// Pages put other things, such as "null", where the id of a video belongs.
bool IsVideoId(TextView text);
// Where the sites' video service plays that video; empty without one. The stages save videos with
// item.SaveVideo().
Text PlayAddress(TextView video);

// One read of a page or of a document that it leads to, in the encoding that it or its server
// names. Empty when it didn't arrive.
Text ReadDocument(TextView address, bool post = false);

// The stages. Each looks itself whether the user wants it.
bool ReadItem(ItemDownloadState& state);  // page, title, number, folder; false: no item there
void SaveMainPictures(ItemDownloadState& state);  // and their video
void AddItemToListing(ItemDownloadState& state);  // its price and its row of "Vantorel.xls"
void SaveSkuPictures(ItemDownloadState& state);   // and their rows there and in "SKU记录.xls"
void SaveMobileDetail(ItemDownloadState& state);
bool SaveItemDescription(ItemDownloadState& state);  // false: not wanted, nor a data pack then
void ExportDataPack(ItemDownloadState& state);
void SaveOtherPictures(ItemDownloadState& state);
void SaveItemReviews(ItemDownloadState& state);
void WriteItemTables(ItemDownloadState& state);  // "下图记录.xls" and "Vantorel.xls"

}  // namespace vantorel

// An item of a site for which all naming and export options hold (Taobao and its family, JD): its
// pictures are named
// and numbered as the user wants them (picture_names.h), and it can go into a data pack. Belongs
// to the item's worker.
#pragma once

#include "item/item_download.h"
#include "item/picture_names.h"
#include "toolkit/data_pack.h"

namespace vantorel {

struct FullItem {
  explicit FullItem(ItemDownload& download) : item(download) {}

  ItemDownload& item;
  Text itemId;  // as the link has it, or empty; not yet cleaned for use in a path

  PictureTitles pictureTitles;  // what picture names may tell of the item
  int pictureNumber = 1;        // of the next picture; SavePictures moves it

  std::map<Kind, std::map<Text, Text>> newPictures;  // files of this run by their addresses

  Text mobileDescText;         // the column of a data pack; empty when there is none
  Text descriptionHtml;        // the local page: its pictures are on the disk
  Text remoteDescriptionHtml;  // the same with the site's pictures
};

// Names and makes its folder, below that of the last marker line. A missing article number is
// made up.
void NameFullItem(FullItem& state, const Text& title, Text& articleNumber, Layout layout);

// Begins a kind of pictures: folder, status text, and numbers that start anew unless the user has
// them run on. False when the user doesn't want that kind.
bool BeginPictures(FullItem& state, Kind kind, TextView status = {});
// Saves pictures of that kind. The rules come from PictureRules, which knows folder, numbers and
// watermark; the site sets the file names and what else it does differently.
KindRules PictureRules(const FullItem& state, Kind kind);
std::vector<SavedPicture> SavePictures(FullItem& state, const std::vector<PictureToSave>& pictures,
                                       KindRules rules);

// The pictures of a description; `rules.step` moves the number that stands beside the title in
// their names. Gives the local address of each that is on disk, by its remote one.
std::map<Text, Text> SaveDetailPictures(FullItem& state, const std::vector<Text>& addresses,
                                        KindRules rules);
// When the description did not come this time, the data pack takes the pages that an earlier run
// has saved.
void KeepDescriptionOfEarlierRun(FullItem& state);
// A description for phones, written as in a data pack: "<img>http://...</img><txt>...</txt>".
// `addresses` are those of its pictures.
void SaveMobileDescription(FullItem& state, const Text& id, const DescriptionPage& description,
                           const std::vector<Text>& addresses);

// A data pack's row with what Taobao's family and JD fill in alike: title, times, number and both
// descriptions.
PackedProduct ProductWithTexts(const FullItem& state, const Text& rawTitle);

}  // namespace vantorel

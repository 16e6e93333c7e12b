// One item on its way to disk: the flow that every site follows. A site is a routine that reads
// from top to bottom and holds only what is the site's own:
//
//   void ScrapeDalingItem(ItemDownload& item) {
//     const Text page = item.ReadPage("达令");
//     item.Name({.title = UpTo(TitleOf(page), "-达令"), .id = Piece(item.link(), "gid=", "\"")});
//     if (item.Begin(Kind::kMain)) item.SaveMain(Addresses(Piece(page, "detail", "\">"), "//"));
//     if (item.Begin(Kind::kDetail)) item.SaveDescription(Piece(page, "<!--a-->", "<!--b-->"));
//   }
//
// The object's life is the item's life: however the routine ends, records and shortcut are
// written and the batch goes on with the next link. It belongs to one worker.
#pragma once

#include "batch/batch_line.h"
#include "batch/description.h"
#include "batch/item_names.h"
#include "batch/item_record.h"
#include "batch/page_reader.h"
#include "batch/picture_saver.h"

namespace vantorel {

// Departures of single sites. `adjust` may change the rules of saving themselves.
struct MainRules {
  bool downward = false;  // the first picture has the highest number
  std::function<void(SaveRules&)> adjust;
};
struct SkuRules {
  bool numbered = false;  // the position stands beside the name, as the settings want it
  bool shrunk = false;    // to "属性图最大宽度"
  bool asNamed = false;   // the names keep all that a file's name can hold
  Text extension;         // empty: that of the address
  std::function<void(SaveRules&)> adjust;
};
struct DescriptionRules {
  bool tidy = true;           // TidyDescription first
  bool withoutTitle = false;  // also when the page had no title
  std::function<Text(const Text&)> address;  // what is read for an address of the page
  std::function<bool(const Text&)> isPicture = IsPictureAddress;
};

class ItemDownload {
 public:
  explicit ItemDownload(const BatchLine& line);
  ~ItemDownload();
  ItemDownload(const ItemDownload&) = delete;
  ItemDownload& operator=(const ItemDownload&) = delete;

  const BatchLine& line() const { return line_; }
  const Text& link() const { return link_; }
  ItemProgress& progress() { return progress_; }

  // The item's page, read until it holds the marker word. Without that page the link stays in
  // the link box.
  Text ReadPage(TextView marker, Encoding encoding = Encoding::kUtf8);
  Text ReadPage(TextView marker, const std::function<Text()>& read, int tries = 5);
  // What records and shortcut name in place of the link that the user gave.
  void UseLink(Text link) { link_ = std::move(link); }
  // For sites without a marker word: says whether what was read is the item's page.
  void PageArrived(bool arrived) { outcome_.pageArrived = arrived; }

  // Makes the item's folder and the shortcut to its page. Comes before every Begin.
  void Name(const ItemName& name, RecordStyle record = RecordStyle::kNone);
  const Text& title() const { return names_.title; }
  const ItemFolderName& names() const { return names_; }
  const Text& folder() const { return folder_; }          // ends in "\"
  const Text& kindFolder() const { return kindFolder_; }  // of the kind that has begun

  // False when the user doesn't want that kind.
  bool Begin(Kind kind);
  Text FolderOf(Kind kind) const { return KindFolder(folder_, kind, kindsSortedAnyway_); }

  // Numbered from 1; an address that repeats is passed over.
  void SaveMain(std::vector<Text> addresses, const MainRules& rules = {});

  // Named; a picture without a name has its position instead. An address that repeats is passed
  // over.
  void SaveSku(std::vector<PictureToSave> pictures, const SkuRules& rules = {});

  // Pictures under the very names that they are given, for any kind that has begun.
  void SaveNamed(const std::vector<PictureToSave>& pictures);

  // For sites that choose names and rules themselves, which begin as those of the kind.
  SaveRules RulesFor(Kind kind) const;
  std::vector<SavedPicture> Save(const std::vector<PictureToSave>& pictures, SaveRules& rules);
  // The pictures of a page. It comes back with their local addresses in it.
  Text SavePage(const DescriptionPage& page, SaveRules& rules, const DescriptionRules& = {});

  // The pictures of a description and the pages "详情.html" and "远程详情页.html".
  void SaveDescription(Text html, const DescriptionRules& rules = {});
  // Those pages alone, as far as the user wants them. The local one comes back as it is then:
  // without links, unless the user keeps them.
  Text WriteDescriptionPages(Text local, const Text& remote);
  // The same as SaveDescription for sites whose pages consist of their pictures alone.
  void SavePicturePages(const std::vector<Text>& addresses, TextView between = {});

  // Into the folder of the kind that has begun; neither marked nor counted. Nothing happens
  // without an address.
  void SaveVideo(Text address, TextView fileName, TextView notice = "正在下载视频");

  // The item's row in the batch's table, once its pictures are saved; their addresses and the
  // link are filled in.
  void AddToTable(RecordRow row);
  void RecordAddressesAs(std::function<Text(const Text&)> form) { record_.recordedForm = form; }

 private:
  const BatchLine line_;
  Text link_;
  ItemProgress progress_;
  FileClaims ownFiles_;
  ItemFolderName names_;
  RecordStyle recordStyle_ = RecordStyle::kNone;
  ItemRecord record_;
  LineOutcome outcome_;
  Kind kind_ = Kind::kMain;
  Text folder_, kindFolder_;
  bool kindsSortedAnyway_ = false;
};

// The text of a page's <title>.
Text TitleOf(TextView page);
// The addresses in a block: behind each marker, up to the next double quote, without blanks.
// Where the marker ends in "//" they begin with "http://".
std::vector<Text> Addresses(TextView block, TextView marker);
std::vector<Text> Without(std::vector<Text> addresses, TextView word);
// "http:" in front of an address that begins with "//"; no backslashes.
Text WholeAddress(TextView address);

}  // namespace vantorel

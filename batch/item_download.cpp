/*
 * Carries one link from its page to files on disk and reports the result when the object dies. A
 * downloader reads the page, calls Name to fix the item's folder and names, then Begin for each
 * kind of picture before the matching Save method. The Save methods for pictures build rules and
 * end in Save, which also fills the record that AddToTable and the destructor use. Name and Begin
 * leave their results in members, so calling them late gives the later steps the wrong folder or
 * empty names.
 */
#include "batch/item_download.h"

#include <set>

#include "batch/batch.h"
#include "platform/disk.h"
#include "platform/shortcut.h"
#include "platform/web_requests.h"
#include "pictures/picture_files.h"
#include "shell/main_window.h"
#include "toolkit/html.h"
#include "toolkit/names.h"
#include "toolkit/search.h"

namespace vantorel {

ItemDownload::ItemDownload(const BatchLine& line)
    : line_(line), link_(line.currentUrl), progress_(line.progressLabel), folder_(line.batchPath) {
  progress_.Status("正在下载，请稍等……");
  progress_.MoveTo(1);
}

// The end of the item's life is its report, so a downloader that returns early still finishes its
// line. FinishLine comes last, once the files are written and the counts are copied from
// progress_.
ItemDownload::~ItemDownload() {
  if (const Text text = record_.FileText(names_.title, link(), recordStyle_); !text.empty()) {
    WriteFile(folder_ + "下图记录.txt", text);
  }
  // Before Name has run, folder_ is the batch's own folder, which must stay; the test for a folder
  // name sees to that.
  if (!outcome_.pageArrived && !names_.folder.empty()) RemoveEmptyFolders(folder_);
  progress_.MoveTo(100);
  outcome_.newFiles = progress_.newFiles();
  outcome_.notArrived = progress_.notArrived();
  outcome_.reason = progress_.reason();
  FinishLine(line_, outcome_);
}

Text ItemDownload::ReadPage(TextView marker, Encoding encoding) {
  return ReadPage(marker, [&] { return ReadPlain(link(), encoding); });
}

Text ItemDownload::ReadPage(TextView marker, const std::function<Text()>& read, int tries) {
  Text page = ReadUntil(marker, read, tries);
  // Set anew by each call, so with several pages the last one read decides. What was read is
  // returned whether the marker is in it or not.
  outcome_.pageArrived = !page.empty() && Contains(page, marker);
  return page;
}

void ItemDownload::Name(const ItemName& name, RecordStyle record) {
  recordStyle_ = record;
  kindsSortedAnyway_ = name.kindsSortedAnyway;
  names_ = NameItemFolder(name, line_, Now());
  // The link is the owner: a second item with the same folder name gets a folder of its own, while
  // the same link gets its first folder again.
  folder_ = g_batchFiles.Claim(line_.batchPath + names_.folder + "\\", link());
  CreateFolder(folder_);
  progress_.MoveTo(2);
  if (g_optRecordTitleUrl.on()) {
    Text shortcut = names_.title.empty() ? names_.idOrDate : names_.title;
    // For this shape the shortcut is named after site and id even when there is a title.
    if (name.shape == ItemName::kSiteAndId) shortcut = name.siteWord + "ID：" + names_.idOrDate;
    CreateUrlShortcut(folder_ + SafeName(CleanTitleForFileName(shortcut)), link());
  }
}

// False means that the user doesn't want this kind; kind_ and kindFolder_ then still belong to the
// kind before, so the caller must skip its saving.
bool ItemDownload::Begin(Kind kind) {
  if (!KindOf(kind).wanted.checked()) return false;
  progress_.Status(KindOf(kind).status);
  kind_ = kind;
  kindFolder_ = FolderOf(kind);
  CreateFolder(kindFolder_);
  return true;
}

// The folder is that of the last successful Begin, whatever kind is asked for here, so both must
// name the same kind.
SaveRules ItemDownload::RulesFor(Kind kind) const {
  return {.kind = kind,
          .folder = kindFolder_,
          .watermarkText = names_.inMarks,
          .watermarkNumber = line_.nextLinkIndex,
          .shrink = kind == Kind::kDetail ? SaveRules::kBeforeMarks : SaveRules::kAfterMarks};
}

std::vector<SavedPicture> ItemDownload::Save(const std::vector<PictureToSave>& pictures,
                                             SaveRules& rules) {
  std::vector<SavedPicture> all = PictureSaver(progress_, ownFiles_).Save(pictures, rules);
  // Results go into the record under the kind in the rules, which is where AddToTable finds the
  // addresses of main and SKU pictures.
  for (const SavedPicture& picture : all) record_.Add(rules.kind, picture, recordStyle_);
  return all;
}

void ItemDownload::SaveMain(std::vector<Text> addresses, const MainRules& departures) {
  std::vector<PictureToSave> pictures;
  std::set<Text> known;
  for (Text& address : addresses) {
    // The set takes a copy before the address is moved away. The first of several equal addresses
    // keeps its place.
    if (!address.empty() && known.insert(address).second) pictures.push_back({std::move(address)});
  }
  SaveRules rules = RulesFor(Kind::kMain);
  rules.fileName = [suffix = names_.fileSuffix](const PictureToSave& picture, int number) {
    return NumberText(number) + suffix + GetImageExtension(picture.address);
  };
  // Counted after repetitions are gone: six addresses with one repeated are numbered 5, 4, 3, 2,
  // 1.
  if (departures.downward) {
    rules.number = static_cast<int>(pictures.size());
    rules.step = -1;
  }
  // Runs last, so that a site can override whatever was set above.
  if (departures.adjust) departures.adjust(rules);
  Save(pictures, rules);
}

void ItemDownload::SaveSku(std::vector<PictureToSave> pictures, const SkuRules& departures) {
  std::vector<PictureToSave> named;
  std::set<Text> known;
  for (size_t i = 0; i < pictures.size(); ++i) {
    PictureToSave& picture = pictures[i];
    // Counts the list as it came in, skipped entries included: of the addresses a, a, b the last
    // keeps number 3, and 2 is left out.
    const Text position = NumberText(i + 1);
    if (picture.address.empty() || !known.insert(picture.address).second) continue;
    picture.name =
        SafeName(departures.asNamed ? picture.name : CleanTitleForFileName(picture.name));
    // A name with nothing left after cleaning would give a file without a name, so the position
    // stands in, even where the user wants no numbers.
    if (picture.name.empty()) {
      picture.name = position;
    } else if (departures.numbered && !g_optSkuNoNumber.on()) {
      // With "a" the third picture becomes "3_red", otherwise "red_3".
      picture.name = g_numberSide.get() == "a" ? position + "_" + picture.name
                                               : picture.name + "_" + position;
    }
    named.push_back(std::move(picture));
  }
  SaveRules rules = RulesFor(Kind::kSku);
  rules.fileName = [extension = departures.extension](const PictureToSave& picture, int) {
    return picture.name + (extension.empty() ? GetImageExtension(picture.address) : extension);
  };
  if (!departures.shrunk) rules.shrink = SaveRules::kNever;
  if (departures.adjust) departures.adjust(rules);
  Save(named, rules);
}

// Works for whichever kind Begin was last called with. The names are only made fit for the file
// system; no number is added.
void ItemDownload::SaveNamed(const std::vector<PictureToSave>& pictures) {
  SaveRules rules = RulesFor(kind_);
  rules.fileName = [](const PictureToSave& picture, int) {
    return SafeName(picture.name) + GetImageExtension(picture.address);
  };
  Save(pictures, rules);
}

void ItemDownload::SaveDescription(Text html, const DescriptionRules& departures) {
  // Nothing is saved or written for an item without a title, unless the caller allows it.
  if (names_.title.empty() && !departures.withoutTitle) return;
  if (departures.tidy) html = TidyDescription(html);
  if (html.empty()) return;
  // Built from the tidied text, so page.html() is the page with its web addresses, and SavePage
  // returns a second one that points to the files.
  const DescriptionPage page(std::move(html));
  SaveRules rules = RulesFor(Kind::kDetail);
  rules.fileName = [suffix = names_.fileSuffix](const PictureToSave& picture, int number) {
    return PadLeftWithZeros(NumberText(number), 3) + suffix + GetImageExtension(picture.address);
  };
  const Text local = SavePage(page, rules, departures);
  WriteDescriptionPages(Replace(local, "alt=\"\"", "alt=\"Vantorel\""), page.html());
}

Text ItemDownload::SavePage(const DescriptionPage& page, SaveRules& rules,
                            const DescriptionRules& departures) {
  std::vector<PictureToSave> pictures;
  // Keeps the way back from a picture to its address. If addresses 1 and 3 of a page are pictures,
  // places is {1, 3}; the saved picture with position 2 belongs to places[1], so local[3] gets its
  // file.
  std::vector<size_t> places;  // of the pictures in the page
  for (size_t i = 0; i < page.addresses().size(); ++i) {
    const Text& address = page.addresses()[i];
    if (!departures.isPicture(address) || IsUnwantedPicture(address)) continue;
    // Only the download uses the changed address; the page is still searched by its own.
    pictures.push_back({departures.address ? departures.address(address) : address});
    places.push_back(i);
  }
  std::vector<Text> local(page.addresses().size());
  for (const SavedPicture& picture : Save(pictures, rules)) {
    // A picture that didn't arrive leaves its entry empty, and With then keeps the web address.
    if (picture.isThere()) local[places[picture.position - 1]] = FileUrl(picture.path);
  }
  return page.With(local);
}

void ItemDownload::SavePicturePages(const std::vector<Text>& addresses, TextView between) {
  Text remote;
  for (const Text& address : addresses) {
    if (IsPictureAddress(address) && !IsUnwantedPicture(address)) {
      remote += PictureTag(address) + between;
    }
  }
  if (remote.empty()) return;
  // The tags were built here with plain quotes and need no tidying.
  SaveDescription(std::move(remote), {.tidy = false, .withoutTitle = true});
}

Text ItemDownload::WriteDescriptionPages(Text local, const Text& remote) {
  // Only the local page loses its links. The stripped text is returned whether or not a file is
  // written.
  if (TheWindow<MainWindow>().选择框4.checked()) local = StripDetailLinks(local);
  const Text folder = FolderOf(Kind::kDetail);
  if (g_optLocalDetailPage.on()) WriteFile(folder + "详情.html", PageFile(local));
  if (g_optRemoteDetailPage.on()) WriteFile(folder + "远程详情页.html", PageFile(remote));
  return local;
}

void ItemDownload::SaveVideo(Text address, TextView fileName, TextView notice) {
  if (address.empty() || !TheWindow<MainWindow>().选择框18.checked()) return;
  // The same address gets the same path again, so a file already there is taken as this video and
  // isn't fetched a second time.
  const Text path = ownFiles_.Claim(kindFolder_ + SafeName(fileName), address);
  if (FileExists(path)) return;
  progress_.Notice(notice);
  StoreMedia(path, MediaOf(Fetch(PlainReadRequest(WholeAddress(address)))), progress_);
}

// Call it after the pictures are saved, for the addresses come from the record and replace
// whatever the row held.
void ItemDownload::AddToTable(RecordRow row) {
  row.link = link();
  row.mainAddresses = record_.Addresses(Kind::kMain);
  row.skuAddresses = record_.Addresses(Kind::kSku);
  AddRecordRow(row, line_);
}

Text TitleOf(TextView page) { return Piece(page, "<title>", "</"); }

std::vector<Text> Addresses(TextView block, TextView marker) {
  std::vector<Text> addresses = Pieces(block, marker, "\"");
  for (Text& address : addresses) {
    address = Remove(RemoveBlanks(address), "\t");
    // A marker such as src="// swallows the slashes, so "a.com/1.jpg" is left and needs its
    // beginning back.
    if (marker.ends_with("//")) address = "http://" + address;
  }
  return addresses;
}

std::vector<Text> Without(std::vector<Text> addresses, TextView word) {
  std::erase_if(addresses, [&](const Text& address) { return Contains(address, word); });
  return addresses;
}

Text WholeAddress(TextView address) {
  Text whole = Remove(address, "\\");
  return whole.starts_with("//") ? "http:" + whole : whole;
}

}  // namespace vantorel

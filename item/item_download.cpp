// An item's life: its page, its folders, its outcome. item_saving.cpp has the pictures.
#include "item/item_download.h"

#include <exception>

#include "item/item_folder.h"
#include "item/page_parts.h"
#include "item/signs.h"
#include "platform/disk.h"
#include "platform/shortcut.h"
#include "shell/wishes.h"

namespace vantorel {

ItemDownload::ItemDownload(const BatchLine& line, ItemDisplay& display, LineOutcome& outcome)
    : line_(line),
      outcome_(outcome),
      link_(line.currentUrl),
      progress_(line.progressLabel, display),
      folder_(line.batchPath) {
  progress_.Status("正在下载，请稍等……");
  progress_.MoveTo(1);
}

ItemDownload::~ItemDownload() {
  if (std::uncaught_exceptions() > 0) progress_.Note(Trouble::kMissing);
  if (IsRecognised() && !names_.folder.empty()) {
    if (g_optRecordTitleUrl.on()) WriteText(folder_, names_.shortcut + ".url", UrlShortcut(link()));
    const Text& title = given_.recordTitle.empty() ? names_.title : given_.recordTitle;
    const Text record = record_.FileText(title, link(), given_.belowLink, recordStyle_);
    if (!record.empty()) WriteText(folder_, "下图记录.txt", record);
  }
  outcome_.trouble = progress_.trouble();
  if (const Trouble own = TroubleOfPage(); own != Trouble::kNone) outcome_.trouble = own;
  if (outcome_.trouble != Trouble::kNone && hasOwnFolder_) {
    RemoveEmptyFolders(folder_);
    if (!FolderExists(folder_)) {
      folderRecord_->Clear();
      line_.batch->files.Release(folder_);
    }
  }
  outcome_.words = progress_.explanation();
  outcome_.newFiles = progress_.newFiles();
  progress_.MoveTo(100);
}

Trouble ItemDownload::TroubleOfPage() const {
  if (page_.failed()) return pageShowsItem_ && !HasNoPage() ? Trouble::kNone : page_.trouble;
  if (progress_.trouble() != Trouble::kNone) return Trouble::kNone;
  if (!IsRecognised()) return WhyNothingOn(page_);
  // The user wants only kinds that an item may lack, and a notice may hold the marker word too.
  constexpr size_t kLargestNotice = 20'000;
  if (foundPictures_ || foundAnyKind_ || page_.text.size() > kLargestNotice) return Trouble::kNone;
  const Trouble said = WhyNothingOn(page_);
  return said == Trouble::kNotRecognised ? Trouble::kNone : said;
}

void ItemDownload::NoteFound(Kind kind) {
  foundAnyKind_ = true;
  if (kind == Kind::kMain || kind == Kind::kDetail) foundPictures_ = true;
  // A further document says nothing about the page, and a logo alone is no description.
  const bool isDescribed =
      kind == Kind::kDetail && documentAddress_.empty() && !given_.title.empty();
  if (kind == Kind::kMain || isDescribed) pageShowsItem_ = true;
}

Text ItemDownload::ReadPage(TextView marker, const Reading& how) {
  return UsePage(ReadUntil(marker, link(), how));
}

Text ItemDownload::UsePage(Page page) {
  page_ = std::move(page);
  pageShowsItem_ = false;
  if (page_.text.empty()) page_.trouble = WhyNothingOn(page_);
  return page_.text;
}

Text ItemDownload::Read(TextView url, const Sign& sign, const Reading& how) {
  return HasNoPage() ? Text() : Need(ReadOnce(url, how), sign);
}

Text ItemDownload::ReadIfAny(TextView url, const Sign& sign, const Reading& how) {
  return HasNoPage() ? Text() : NeedIfAny(ReadOnce(url, how), sign);
}

Text ItemDownload::NeedIfAny(Page document, const Sign& sign) {
  // Only status 404, which leaves no text, means "there is none". A page that says "找不到" with
  // status 200 is a failed read.
  if (document.trouble == Trouble::kGone && document.text.empty()) return {};
  return Need(std::move(document), sign);
}

Text ItemDownload::Need(Page document, const Sign& sign) {
  document = Known(std::move(document),
                   [&](const Text& reply) { return sign.IsOn(reply) && !IsCutOff(reply); });
  if (document.failed()) {
    // "页面已不存在" and "页面无法识别" would be read as being about the item's own page.
    const bool saysMore =
        document.trouble != Trouble::kGone && document.trouble != Trouble::kNotRecognised;
    progress_.CountMissing(saysMore ? document.trouble : Trouble::kMissing);
  } else if (!document.url.empty()) {
    documentAddress_ = document.url;
  }
  return std::move(document.text);
}

Text ItemDownload::Completed(TextView html) const {
  return WithWholeSources(html, FirstNotEmpty({documentAddress_, page_.url, link_}));
}

bool ItemDownload::IsRecognised() const {
  return foundPictures_ || (!page_.failed() && !lookedForPictures_);
}

void ItemDownload::GoWithoutMobileDescription() {
  outcome_.lacksMobileDescription = true;
  const Text folder = FolderOf(Kind::kMobile);
  if (folder != folder_) RemoveEmptyFolders(folder);
}

void ItemDownload::Name(const ItemName& name, RecordStyle record) {
  recordStyle_ = record;
  given_ = name;
  names_ = NameItemFolder(name, line_, Now());
  hasOwnFolder_ = name.layout != Layout::kFlat || SortsIntoFolders();
  if (hasOwnFolder_) {
    const Text shortcut = SafeName(names_.shortcut + ".url");
    ItemFolder own =
        ClaimItemFolder(line_.batchPath + names_.folder + "\\",
                        OwnerOfLink(link(), name.id, names_.title, shortcut), line_.batch->files);
    folder_ = own.path;
    folderRecord_ = std::make_unique<FolderRecord>(std::move(own.record));
    if (!HasNoPage()) CreateFolder(folder_);
  }
  progress_.MoveTo(2);
}

bool ItemDownload::Begin(Kind kind, TextView subfolder) {
  if (HasNoPage() || !KindOf(kind).wanted()) return false;
  progress_.Status(KindOf(kind).status);
  kind_ = kind;
  documentAddress_.clear();
  if (kind == Kind::kMain || kind == Kind::kDetail) lookedForPictures_ = true;
  if (const Text name = SafeName(subfolder); !name.empty()) subfolders_[kind] = name;
  if (hasOwnFolder_) CreateFolder(kindFolder());
  return true;
}

Text ItemDownload::FolderOf(Kind kind) const {
  if (const auto named = subfolders_.find(kind); named != subfolders_.end()) {
    return folder_ + named->second + "\\";
  }
  const Layout layout = given_.layout;
  const bool sorted = hasOwnFolder_ && layout != Layout::kOneFolder &&
                      (layout == Layout::kSortedByBox || !g_optNoSubdivide.on()) &&
                      (layout == Layout::kAlwaysSorted || SortsIntoFolders());
  if (!sorted) return folder_;
  const auto own = given_.kindFolders.find(kind);
  return folder_ + (own == given_.kindFolders.end() ? KindOf(kind).folder.get() : own->second) +
         "\\";
}

FileClaims& ItemDownload::Claims() { return hasOwnFolder_ ? ownFiles_ : line_.batch->files; }

void ItemDownload::WriteText(TextView folder, TextView fileName, TextView text) {
  const StoredFile file = Claims().Store(folder + SafeName(fileName), link(), BytesOfText(text),
                                         EarlierFilesBy(folderRecord_.get()));
  if (file.path.empty()) progress_.Note(Trouble::kCannotWrite);
}

void ItemDownload::AddToTable(RecordRow row) {
  if (!IsRecognised()) return;
  row.link = link();
  if (row.mainAddresses.empty()) row.mainAddresses = record_.Addresses(Kind::kMain);
  row.skuAddresses = record_.Addresses(Kind::kSku);
  if (!AddRecordRow(row, line_)) progress_.Note(Trouble::kCannotWrite);
}

}  // namespace vantorel

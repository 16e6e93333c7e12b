#include "batch/pack_images.h"

#include <algorithm>
#include <map>
#include <optional>
#include <set>

#include "fetch/media.h"
#include "item/item_download.h"
#include "item/item_folder.h"
#include "item/local_page.h"
#include "item/picture_names.h"
#include "pictures/picture_files.h"
#include "platform/disk.h"
#include "toolkit/data_pack.h"
#include "toolkit/encoding.h"
#include "toolkit/gzip.h"
#include "toolkit/names.h"
#include "toolkit/search.h"

namespace vantorel {
namespace {

constexpr TextView kPictureFolder = "CSV数据包";

// Packs come from other people and may name any file of this disk. Nothing unless it is a picture.
Bytes ReadPicture(TextView path) {
  Bytes content = ReadFile(path, kLargestBody);
  return IsWholePicture(content) ? std::move(content) : Bytes();
}

// One picture of a product's list: a file of the pack's picture folder, or one on the web.
struct PackPicture {
  Text name;     // of the file, without ".tbi"
  Text address;  // empty: it came with the pack
  bool isMain = false;
};

Text NameByAddress(const PackPicture& picture) { return Md5Hex(BytesOfText(picture.address)); }

// "0a1b:1:0:|;0c1d:2:0:1627207:28320|http://a.com/2.jpg;"
std::vector<PackPicture> PicturesIn(TextView list) {
  std::vector<PackPicture> pictures;
  for (const Text& entry : Split(list, ";")) {
    const std::vector<Text> fields = Split(entry, ":");
    PackPicture picture{.isMain = fields.size() > 1 && fields[1] == "1"};
    if (Contains(entry, "http://")) picture.address = "http://" + After(entry, "http://");
    if (!fields.empty() && fields[0] != "http") picture.name = SafeName(fields[0]);
    if (picture.name.empty() && picture.address.empty()) continue;
    if (picture.name.empty()) picture.name = NameByAddress(picture);
    pictures.push_back(std::move(picture));
  }
  return pictures;
}

// Some packs count their pictures anew for each product. What several of them call "1" is known by
// its address alone.
std::set<Text> NamesOfSeveral(const std::vector<PackedProduct>& products) {
  std::map<Text, Text> addresses;
  std::set<Text> shared;
  for (const PackedProduct& product : products) {
    for (const auto& [name, address, isMain] : PicturesIn(product["picture"])) {
      if (address.empty()) continue;
      if (addresses.try_emplace(name, address).first->second != address) shared.insert(name);
    }
  }
  return shared;
}

Text LastName(TextView path) { return AfterLast("\\" + Replace(path, "/", "\\"), "\\"); }

Text FourDigits(int number) { return PadLeftWithZeros(NumberText(number), 4); }

Text HtmlOfMobileDetail(TextView detail) {
  Text html = Remove(UpTo(detail, "</wapDesc>"), "<wapDesc>");
  html = Replace(Replace(html, "<img>", "<img src=\""), "</img>", "\">");
  return Replace(html, "txt>", "p>");
}

bool NamesPictures(const PackedProduct& product) {
  return !PicturesIn(product["picture"]).empty() || Contains(product["wireless_desc"], "<img") ||
         !DescriptionPage(product["description"]).addresses().empty();
}

class Pack {
 public:
  // `stem` is the pack's path without ".csv".
  Pack(ItemDownload& item, const Text& stem, const std::vector<PackedProduct>& products)
      : item_(item),
        namesOfSeveral_(NamesOfSeveral(products)),
        folder_(ClaimItemFolder(item.line().batchPath + SafeName(LastName(stem)) + "_CSV文件下图\\",
                                {item.link(), item.link()}, item.line())),
        pictures_(folder_.path + kPictureFolder + "\\") {
    // With "...csv" or a symbolic link it would lead to folders of the user's own.
    if (!Remove(LastName(stem), ".").empty() && !IsSymbolicLink(stem)) source_ = stem + "\\";
  }

  void Copy(TextView content) {
    Written(source_.empty() ? CreateFolder(pictures_) : CopyFolderTree(source_, pictures_));
    Written(WriteFile(folder_.path + "CSV数据包.csv", WithReferences(content)));
  }

  void SaveProduct(const PackedProduct& product, int row) {
    product_ = Claim(product, row);
    title_ = CleanTitleForFileName(product["title"]);
    SaveDescription(product["description"], "详情" + NumberText(row));
    SaveMobileDetail(product["wireless_desc"], "手机详情" + NumberText(row));
    SaveList(PicturesIn(product["picture"]));
  }

 private:
  bool Written(bool written) {
    if (!written) item_.verdict().Miss(Trouble::kCannotWrite);
    return written;
  }

  ItemFolder Claim(const PackedProduct& product, int row) const {
    BatchLine line = item_.line();
    line.positionInFolder = row;
    const Text number = Trim(product["outer_id"]);
    const Text code = Contains(number, " ") ? UpTo(After(number, " "), " ") : number;
    const ItemName name{.title = product["title"],
                        .articleNumber = number.empty() ? MadeUpArticleNumber(line) : number,
                        .productCode = code.empty() ? Text("无编码") : code,
                        .plainName = "{id}_Vantorel",
                        .numberedInFolder = true,
                        .titleMayStayRaw = true};
    const Text anyRow = product["title"] + "\t" + product["outer_id"];
    const FolderOwner owner{anyRow + "\t" + NumberText(row), anyRow};
    return ClaimItemFolder(name, line, folder_.path, [&](const auto&) { return owner; });
  }

  // Packs are for another shop: their pictures keep their width, and none is left out.
  KindRules RulesFor(Kind kind, ItemFolder& above, TextView subfolder) const {
    KindRules rules = item_.RulesFor(kind);
    rules.folder = above.path + subfolder + "\\";
    rules.finishing.title = title_;
    rules.finishing.middleNumber = above.markNumber;
    rules.record = &above.record;
    rules.KeepEveryPictureAsWide();
    CreateFolder(rules.folder);
    return rules;
  }

  void SaveDescription(const Text& html, TextView name) {
    KindRules rules = RulesFor(Kind::kDetail, *product_, g_detailImageFolder.get());
    rules.fileName = [](const PictureToSave& picture, int number) {
      return FourDigits(number) + GetImageExtension(picture.address);
    };
    SavePage(html, name, rules);
  }

  void SaveMobileDetail(TextView detail, TextView name) {
    KindRules rules = RulesFor(Kind::kDetail, *product_, g_mobileDetailFolder.get());
    rules.fileName = [](const PictureToSave& picture, int number) {
      return FourDigits(number) + "_" + OwnPictureName(picture.address);
    };
    SavePage(WithCopies(HtmlOfMobileDetail(detail), rules), name, rules);
  }

  void SavePage(const Text& html, TextView name, KindRules& rules) {
    const Text page = item_.SavePage(DescriptionPage(html), rules);
    if (page.empty() || !g_optLocalDetailPage.on()) return;
    Written(WriteFile(rules.folder + name + ".html", LocalPageFile(page)));
  }

  bool CopyPicture(TextView from, TextView to, const KindRules& rules) {
    Bytes picture = ReadPicture(from);
    if (picture.empty()) {
      item_.progress().CountMissing();
      return false;
    }
    // While the user's own mark is missing, a copy of this picture that may have it stays.
    const Text source = Md5Hex(picture);
    const bool isKnown = rules.record->WordsOn(to) == source;
    if (isKnown && LacksOwnMark(rules.finishing) && FileExists(to)) return true;
    if (!isKnown) rules.record->NoteWords(to, source);
    const FinishedPicture copy = FinishPicture(std::move(picture), rules.finishing, rules.number);
    if (ReadFile(to, kLargestBody) == copy.bytes) return true;
    if (!Written(WriteFile(to, copy.bytes))) return false;
    if (copy.leftAlone != LeftAlone::kNot) {
      item_.verdict().RemarkPictures(1, WordsFor(copy.leftAlone));
    }
    item_.progress().CountFile();
    return true;
  }

  // Pictures that the page takes from this disk.
  Text WithCopies(TextView html, KindRules& rules) {
    constexpr TextView kSource = "<img src=\"";
    Text page = UpTo(html, kSource);
    for (const Text& piece : Pieces(html, kSource)) {
      const Text file = UpTo(piece, "\"");
      const bool isOnDisk = !file.empty() && !Contains(file, "//");
      page += kSource + (isOnDisk ? AddressOfCopy(file, rules) : file) + piece.substr(file.size());
    }
    return page;
  }

  // `file` itself when it can't be copied.
  Text AddressOfCopy(const Text& file, KindRules& rules) {
    const Text copy = rules.folder + rules.fileName({Replace(file, "\\", "/")}, rules.number);
    const bool copied = CopyPicture(file, copy, rules);
    ++rules.number;  // also of one that is missing: the next run numbers the same way
    return copied ? FileUrl(copy) : file;
  }

  void SaveList(std::vector<PackPicture> pictures) {
    for (PackPicture& picture : pictures) {
      if (picture.address.empty() || !namesOfSeveral_.contains(picture.name)) continue;
      picture.name = NameByAddress(picture);
    }
    FetchIntoPack(pictures);
    KindRules main = RulesFor(Kind::kMain, *product_, g_mainImageFolder.get());
    KindRules sku = RulesFor(Kind::kSku, *product_, g_skuImageFolder.get());
    for (size_t i = 0; i < pictures.size(); ++i) {
      const PackPicture& picture = pictures[i];
      KindRules& rules = picture.isMain ? main : sku;
      const Text file =
          rules.folder + NumberText(rules.number) + GetImageExtension(picture.address);
      rules.finishing.middleNumber = picture.isMain ? rules.number : static_cast<int>(i) + 1;
      ++rules.number;
      if (picture.address.empty()) {
        CopyPicture(FileInSource(picture), file, rules);
      } else if (const auto there = files_.find(picture.name); there != files_.end()) {
        CopyPicture(there->second, file, rules);
      }  // else it has been counted as missing
    }
  }

  Text FileInSource(const PackPicture& picture) const {
    return source_.empty() ? Text() : source_ + picture.name + ".tbi";
  }

  // What the pack names but only the web has.
  void FetchIntoPack(const std::vector<PackPicture>& pictures) {
    std::vector<PictureToSave> missing;
    for (const PackPicture& picture : pictures) {
      if (picture.address.empty() || files_.contains(picture.name)) continue;
      const Text cameWithPack = FileInSource(picture);
      if (ReadPicture(cameWithPack).empty()) {
        missing.push_back({picture.address, picture.name});
      } else {
        files_[picture.name] = cameWithPack;
      }
    }
    KindRules rules = RulesFor(Kind::kOther, folder_, kPictureFolder);
    rules.counted = false;
    rules.fileName = [](const PictureToSave& picture, int) { return picture.name + ".tbi"; };
    for (const SavedPicture& picture : item_.Save(missing, rules)) {
      if (picture.isThere()) files_[missing[picture.position - 1].name] = picture.path;
    }
  }

  ItemDownload& item_;
  const std::set<Text> namesOfSeveral_;
  ItemFolder folder_;                  // of the whole pack
  const Text pictures_;                // the copy of the pack's picture folder
  Text source_;                        // that folder itself; empty when it must not be read
  std::map<Text, Text> files_;         // of pictures with an address, by name; products share them
  std::optional<ItemFolder> product_;  // of the product that is being saved
  Text title_;                         // of the same
};

}  // namespace

bool CopyFolderTree(TextView source, TextView target) {
  std::vector<Text> folders = {""};  // all of them first: the target may lie inside the source
  for (size_t i = 0; i < folders.size(); ++i) {
    for (const Text& name : ListFolders(source + folders[i])) {
      if (!IsSymbolicLink(source + folders[i] + name)) folders.push_back(folders[i] + name + "\\");
    }
  }
  bool written = true;
  for (const Text& folder : folders) {
    written &= CreateFolder(target + folder);
    for (const Text& name : ListFiles(source + folder)) {
      const Bytes picture = ReadPicture(source + folder + name);
      if (!picture.empty()) written &= WriteFile(target + folder + name, picture);
    }
  }
  return written;
}

void DownloadCsvPackImages(ItemDownload& item) {
  const Text path = Remove(item.link(), "http://");
  const Text stem = path.substr(0, FindLast(path, "."));
  const Text content = Utf16BytesToAnsiText(ReadFile(path));
  const std::vector<PackedProduct> products = ReadDataPack(content);
  if (products.empty()) {
    return item.verdict().Explain(Trouble::kNotRecognised, FileExists(path)
                                                               ? "数据包中没有找到商品！"
                                                               : "数据包文件不存在！");
  }
  if (std::ranges::none_of(products, NamesPictures)) {
    return item.verdict().Explain(Trouble::kNotRecognised, "数据包中没有找到图片！");
  }
  item.verdict().Recognise();
  item.verdict().FindPlace(Kind::kDetail);  // a pack names all that its products have

  Pack pack(item, stem, products);
  pack.Copy(content);
  for (size_t i = 0; i < products.size(); ++i) {
    item.progress().MoveTo(static_cast<int>(2 + 98 * i / products.size()));
    pack.SaveProduct(products[i], static_cast<int>(i) + 1);
  }
}

}  // namespace vantorel

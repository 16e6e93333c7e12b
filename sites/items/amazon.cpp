// 亚马逊. amazon_page.h cuts its pages.
#include <set>

#include "fetch/second_try.h"
#include "item/item_download.h"
#include "item/picture_names.h"
#include "pictures/picture_files.h"
#include "platform/disk.h"
#include "platform/shortcut.h"
#include "shell/maker.h"
#include "shell/wishes.h"
#include "sites/items/amazon_page.h"
#include "toolkit/escapes.h"
#include "toolkit/names.h"
#include "toolkit/table_cells.h"
#include "toolkit/web_text.h"

namespace vantorel {
namespace {

constexpr TextView kWholePage = "canonical\"", kGallery = "colorImages";
constexpr int kPageTries = 10, kColorPageTries = 3, kPictureTries = 3;
constexpr int kSlowerThanOthers = 10;  // the site turns away visitors who come back fast

constexpr TextView kMainTable = "Vantorel_亚马逊主图外链";
constexpr TextView kColorTable = "Vantorel_亚马逊属性图外链";
constexpr TextView kTableHead = "title,id,url,url1,url2,url3,url4,url5,url6,url7,url8\r\n";

// The home page and notices have a canonical address too.
bool IsItemPage(const Text& page) {
  return ContainsAny(page, {kGallery, "productTitle"}) || !AmazonPictures(page).empty();
}

// Asks once more for a page that came without its lower half.
Page ReadWhole(const std::function<Page()>& read) {
  Page page = read();
  if (!LacksLowerHalf(page.text) || !AwaitSecondTry(page.url)) return page;
  Page again = read();
  return IsItemPage(again.text) && !LacksLowerHalf(again.text) ? again : page;
}

// The tables lie in the batch's folder.
void AddToLinkTable(ItemDownload& item, TextView table, std::vector<Text> cells,
                    const std::vector<Text>& pictures) {
  if (!g_optRecordSpreadsheet.on() || pictures.empty()) return;
  cells.insert(cells.end(), pictures.begin(), pictures.end());
  const Text row = Join(Each(cells, TableCell), ",") + "\r\n";
  const Text rows = item.line().batch->tables.Change(
      [&](std::map<Text, Text>& tables) { return tables[table] += row; });
  item.UpdateBatchTable(table, ".csv", [rows] { return kTableHead + rows; });
}

Text TitlePartOf(const ItemDownload& item, Kind kind) {
  return TitlePart({item.names().idOrDate, item.title(), item.names().fileSuffix}, kind);
}

Text Numbered(const Text& title, const Text& number) {
  if (title.empty()) return number;
  return g_numberSide.get() == "a" ? number + "_" + title : title + "_" + number;
}

Text WithKindName(const ItemDownload& item, Kind kind, const Text& name) {
  return WithKind(name, kind, TitlePartOf(item, kind) == KindOf(kind).folder.get());
}

// Without its ending.
Text PictureName(const ItemDownload& item, Kind kind, const Text& address, int number,
                 const Text& front = {}) {
  const Text digits = PadLeftWithZeros(NumberText(number), kind == Kind::kDetail ? 3 : 1);
  const Text name =
      PicturesAreNumbered() ? Numbered(TitlePartOf(item, kind), digits) : StemOfAddress(address);
  return WithKindName(item, kind, front + name);
}

Text SwatchName(const ItemDownload& item, const AmazonColor& color, int position) {
  if (!PicturesAreNumbered() || !g_optSkuNoNumber.on()) {
    return PictureName(item, Kind::kSku, color.largeSwatch, position);
  }
  const Text title = TitlePartOf(item, Kind::kSku);
  return WithKindName(item, Kind::kSku,
                      title.empty() ? color.name : WithNumber(title + "_" + color.name, position));
}

Adjust NamedAsUserWants(const ItemDownload& item, Text front = {}) {
  return [&item, front](KindRules& rules) {
    rules.tries = kPictureTries;
    rules.fileName = [&item, front, kind = rules.kind](const PictureToSave& picture, int number) {
      return PictureName(item, kind, picture.address, number, front) +
             GetImageExtension(picture.address);
    };
  };
}

// A playlist is no file that could be saved.
void SaveVideoFile(ItemDownload& item, const Text& address, TextView tail, TextView notice) {
  if (Contains(address, ".m3u8")) return;
  item.SaveVideo(address, item.names().idOrDate + tail + ".mp4", notice);
}

void SaveMainPictures(ItemDownload& item, TextView page) {
  SaveVideoFile(item, AmazonMainVideo(page), "_A", "正在下载主图视频");
  std::vector<Text> pictures = AmazonPictures(page);
  item.SaveMain(pictures, {.adjust = NamedAsUserWants(item)});
  if (g_optFirstMainImageOnly.on() && !pictures.empty()) pictures.resize(1);
  AddToLinkTable(item, kMainTable, {item.title(), item.names().idOrDate, item.link()}, pictures);
}

void SaveSwatches(ItemDownload& item, const std::vector<AmazonColor>& colors) {
  std::vector<PictureToSave> swatches;
  std::map<Text, Text> large;
  for (const AmazonColor& color : colors) {
    swatches.push_back({color.swatch, SwatchName(item, color, swatches.size() + 1)});
    large[color.swatch] = color.largeSwatch;
  }
  item.SaveSku(swatches, {.shrunk = true,
                          .asNamed = true,
                          .repeatsToo = true,
                          .address = [&](const Text& swatch) { return large[swatch]; },
                          .adjust = [](KindRules& rules) { rules.tries = kPictureTries; }});
}

std::vector<Text> PicturesOfColor(ItemDownload& item, const AmazonColor& color,
                                  const Text& address) {
  const std::vector<Text>& named = color.pictures;
  if (color.hasAllPictures || color.id.empty()) return named;
  const auto read = [&] { return ReadOnce(address, {.headers = kScriptRequestHeaders}); };
  // A visitor who has been turned away doesn't ask again.
  const auto isAnswer = [](const Text& page) {
    return ContainsAny(page, {kWholePage, kGallery}) || IsLoginOrCheck({page});
  };
  const Page page = ReadUntilKnown(isAnswer, read, kColorPageTries);
  const std::vector<Text> all = AmazonPictures(item.NeedIfAny(page, IsItemPage));
  // For a colour that is sold out the site may show another one.
  const Text shown = AmazonItemId(page.text, AmazonItemPath(address));
  const bool isOther = !named.empty() && !shown.empty() && shown != color.id;
  return all.empty() || isOther ? named : all;
}

void SavePicturesOfColor(ItemDownload& item, const AmazonColor& color, const Text& address) {
  const std::vector<Text> addresses = PicturesOfColor(item, color, address);
  KindRules rules = item.RulesFor(Kind::kSku);
  NamedAsUserWants(item, color.name + "_")(rules);
  if (!g_optNoSubdivide.on()) {
    const Text folder = item.folder() + g_skuImageFolder.get() + "\\" + SafeName(color.name) + "\\";
    rules.folder = item.line().batch->files.Claim(folder, address);
  }
  rules.finishing.widthLimit = 0;
  rules.listName += "_" + color.name;
  rules.kind = Kind::kOther;  // the record lists the swatches alone
  item.Save(UnnamedPictures(addresses), rules);
  AddToLinkTable(item, kColorTable, {color.name, color.id, address}, addresses);
}

void SaveRelatedVideos(ItemDownload& item, TextView page) {
  std::set<Text> known;
  int position = 0;
  for (const Text& address : Pieces(page, "data-video-url=\"", "\"")) {
    const Text number = NumberText(++position);
    if (!known.insert(address).second) continue;
    SaveVideoFile(item, Replace(address, "&amp;", "&"), "_0" + number, "正在下载相关视频" + number);
  }
}

void SaveFeaturesAndDescription(ItemDownload& item, TextView page) {
  const Text homePage =
      Contains(g_maker.homePage, "//") ? After(g_maker.homePage, "//") : g_maker.homePage;
  item.SaveDescription(AmazonFeatureList(page) + "\r\n<br><br><!--Vantorel Halvecor工作室" +
                           homePage + "-->\r\n" + AmazonDescription(page),
                       {.rewrites = kMissingHttpsRewrites,
                        .address = WithHttps,
                        .everyImg = true,
                        .showsBackgrounds = true,
                        .adjust = NamedAsUserWants(item)});
}

void SaveOtherPictures(ItemDownload& item, TextView page) {
  item.SaveOther(PicturesOnPage(page), [&](KindRules& rules) {
    rules.fileName = [&](const PictureToSave& picture, int number) {
      return NumberText(number) + item.names().fileSuffix + GetImageExtension(picture.address);
    };
  });
}

}  // namespace

void ScrapeAmazonItem(ItemDownload& item) {
  item.PauseBeforeNextLink(PauseBetweenLinks() * kSlowerThanOthers);
  const TextView itemPath = AmazonItemPath(item.link());
  const Text host = GetUrlHost(item.link(), false, true);
  const auto addressOf = [&](const Text& id) {
    return "http://" + host + itemPath + UrlEncodeGbk(id);
  };
  const auto read = [&] { return ReadOnce(item.link(), {.via = Via::kWebRequest}); };
  Text page = item.UsePage(ReadUntilAny(
      {itemPath, kGallery, "productTitle"}, [&] { return ReadWhole(read); }, kPageTries));
  const Text id = AmazonItemId(page, itemPath);
  Text title = AmazonTitle(page, host);
  if (!id.empty() && !Contains(page, kWholePage)) {
    const Page whole =
        ReadUntilAny({kWholePage, kGallery}, [&] { return ReadOnce(addressOf(id)); });
    if (!item.NeedIfAny(whole, IsItemPage).empty()) page = item.UsePage(whole);
    if (title.empty()) title = AmazonTitle(page, host);
  }
  item.Name({.title = title,
             .id = id,
             .articleNumber = id,
             .productCode = id,
             .slash = "-",
             .fallbackName = "{id}_Vantorel",
             .recordTitle = title,
             .belowLink = addressOf(id) + "\r\n"},
            RecordStyle::kPlain);
  if (LacksLowerHalf(page) && (WantsDetailPictures() || WantsOtherPictures())) {
    item.progress().CountMissing(Trouble::kMissing, "页面下半部分");
  }
  if (item.Begin(Kind::kMain)) SaveMainPictures(item, page);
  if (item.Begin(Kind::kSku)) {
    const std::vector<AmazonColor> colors = AmazonColors(page, itemPath);
    SaveSwatches(item, colors);
    for (const AmazonColor& color : colors) {
      if (color.id.empty() && color.pictures.empty()) continue;
      SavePicturesOfColor(item, color, addressOf(color.id));
    }
  }
  if (item.Begin(Kind::kDetail)) {
    item.verdict().FindPlace(Kind::kDetail);  // many items have no description of their own
    SaveRelatedVideos(item, page);
    SaveFeaturesAndDescription(item, page);
  }
  if (!item.IsRecognised()) return;
  if (item.Begin(Kind::kOther, g_optNoSubdivide.on() ? Text() : g_otherImageFolder.get())) {
    SaveOtherPictures(item, page);
  }
  if (g_optRecordTitleUrl.on()) {
    const Text name = CleanTitleForFileName("亚马逊ID：" + item.names().idOrDate);
    item.WriteText(item.folder(), name + ".url", UrlShortcut(item.link()));
  }
}

}  // namespace vantorel

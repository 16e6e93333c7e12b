// 敦煌网 DHgate. Its older pages are plain HTML and name an interface for the description; the
// newer ones hold their data in scripts and the description in the page.
#include "item/item_download.h"
#include "item/page_parts.h"
#include "shell/wishes.h"
#include "toolkit/regex.h"

namespace vantorel {
namespace {

constexpr TextView kDhgateHost = "www.dhgate.com";
constexpr TextView kTitleSuffix = " | DHgate.com";
constexpr TextView kOlderLayout = "getProductImages.do?";
constexpr TextView kNewerLayout = "oriImgList";
constexpr TextView kDataScript = "self.__next_f.push(";

struct Product {
  Text id, title;
  std::vector<Text> pictures;
  std::vector<PictureToSave> skus;
  Text video, videoPage;  // the file itself, or the page of its player
  Text descriptionAddress;
};

Product OlderProduct(TextView source) {
  const Text page = Rewritten(source, kMissingSchemeRewrites);
  constexpr Rewrite kAdditions[] = {{kTitleSuffix, "", Letters::kAnyCase},
                                    {"Best  ", "", Letters::kAnyCase}};
  Product product{.id = FirstMatch(page, R"(_itemcode\s*=\s*["']([^"']*))"),
                  .title = Rewritten(TitleOf(page), kAdditions),
                  .pictures = AttributesIn(InsideOf(page, "id=\"simgList").value_or(""), "b-init"),
                  .videoPage = AttributeOf(ElementWith(page, "video-src"), "video-src")};
  for (const ListedTag& img : TagsWith(page, "<img")) {
    const Text around = AfterLast(img.before, "<");
    if (!StartsWith(around, "span", Letters::kAnyCase) || !EndsWith(around, ">")) continue;
    // The first one may be a blank picture with the real one as its background.
    const DescriptionPage listed(Replace(img.tag, ")", "\""));
    const Text address = listed.addresses().empty() ? Text() : listed.addresses().front();
    product.skus.push_back(
        {Replace(address, "100x100", "0x0", Letters::kAnyCase), img.NameIn({"title"})});
  }
  if (Contains(page, kOlderLayout)) {
    product.descriptionAddress = "http://" + Text(kDhgateHost) + "/product/specificationInfo.do?" +
                                 Piece(page, kOlderLayout, "\"");
  }
  return product;
}

// Any size behind "/m/" ("/m/100x100/") becomes that of the original.
Text FullSize(const Text& address) {
  const Text size = Piece(address, "/m/", "/");
  const bool isSize = NumberOf(UpTo(size, "x")) > 0 && NumberOf(After(size, "x")) > 0;
  return WholeAddress(isSize ? Replace(address, "/m/" + size, "/m/0x0") : address);
}

// The data are one text, dealt out to many scripts with no regard for what it says. Where they
// are not, they stand in the page, with or without backslashes in front of their quotes.
Text ScriptData(TextView page) {
  Text data;
  for (const Text& script : Pieces(page, kDataScript)) data += Json::Parse(script)[1].text();
  if (Contains(data, kNewerLayout)) return data;
  // Elsewhere a backslash belongs to a quote within a name: "27\" screen"
  const bool isEscaped = Contains(page, Text(kNewerLayout) + "\\\"");
  return isEscaped ? Replace(page, "\\\"", "\"") : Text(page);
}

Product NewerProduct(TextView page) {
  const Text data = ScriptData(page);
  // "$2a" stands for the value in the line that begins with "2a:".
  const auto followed = [&](const Json& value) {
    const Text text = value.text();
    return text.starts_with('$') ? Json::Behind(data, "\n" + After(text, "$") + ":") : value;
  };
  const Json media = followed(Json::Behind(data, "\"prodImg\""));
  // A SKU has the key of the main pictures too, but with one address and no list.
  const auto list = [&](const Text& key) {
    if (media[key]) return followed(media[key]);
    for (const Json& value : Json::AllBehind(data, "\"" + key + "\"")) {
      if (followed(value).IsList()) return followed(value);
    }
    return Json();
  };
  Product product{.id = AttributeOf(ElementWith(page, " id=\"itemCode\""), "value"),
                  .title = Json::Behind(data, "\"productName\"").text(),
                  .pictures = Each(list("oriImgList").texts(), FullSize),
                  .video = media.Find("videoUrl").text()};
  if (product.id.empty()) product.id = Json::Behind(data, "\"itemCode\"").text();
  if (product.title.empty()) product.title = TextOfElementWith(page, "<h1");
  if (product.video.starts_with('$')) product.video.clear();  // "$undefined"
  for (const Json& entry : list("attachImgVo").items()) {
    const Json sku = followed(entry);
    product.skus.push_back({FullSize(sku["oriImgList"].text()), sku["attaName"].text()});
  }
  return product;
}

// The player's page names a document, and that the file.
Text VideoOfPlayer(ItemDownload& item, const Text& playerPage) {
  item.progress().Notice("正在分析主图视频");
  constexpr TextView kInformation = "flashVideoInfoUrl", kWhat = "视频";
  const Text player = item.Need(ReadOnce(playerPage), kInformation, kWhat);
  const Text address = WholeAddress(Json::Behind(player, kInformation).text());
  const Json video = Json::OfReply(
      address.empty() ? Text() : item.Need(ReadOnce(address), {"\"url\"", "ClarityUrl\""}, kWhat));
  for (TextView key : {"url", "hdClarityUrl", "standardClarityUrl"}) {
    if (const Text file = video.Find(key).text(); !file.empty()) return file;
  }
  item.progress().Notice("未找到视频");
  return {};
}

}  // namespace

void ScrapeDhgateItem(ItemDownload& item) {
  const Text page = item.UsePage(
      ReadUntilAny({kOlderLayout, kNewerLayout}, [&] { return ReadOnce(item.link()); }));
  Product product = ContainsAny(page, {kDataScript, kNewerLayout}, Letters::kExact)
                        ? NewerProduct(page)
                        : OlderProduct(page);
  if (product.id.empty()) product.id = MadeUpId(item.line());
  item.Name(
      {.id = product.id,
       .layout = Layout::kSortedByBox,
       .kindFolders = {{Kind::kMain, "主图"}, {Kind::kSku, "属性图"}, {Kind::kDetail, "描述页"}},
       .folder = "敦煌网_{id}_Vantorel",
       .shortcut = "敦煌网ID：{id}",
       .recordTitle = product.title,
       .belowLink = "\r\n"},
      RecordStyle::kPlain);
  if (item.Begin(Kind::kMain)) {
    if (WantsVideos() && !product.videoPage.empty()) {
      product.video = VideoOfPlayer(item, product.videoPage);
    }
    item.SaveVideo(product.video, item.names().idOrDate + ".mp4", "正在下载主图视频");
    item.SaveMain(product.pictures);
  }
  if (item.Begin(Kind::kSku)) {
    item.SaveSku(product.skus, {.shrunk = true, .asNamed = true, .repeatsToo = true});
  }
  if (item.Begin(Kind::kDetail)) {
    // The editor of the newer pages repeats an address as "_src".
    const Text html =
        product.descriptionAddress.empty()
            ? ReplacePattern(item.Inside(page, "prodDesc_decHtml"), R"( _src=("[^"]*"|'[^']*'))",
                             "")
            : item.NeedIfAny(ReadUntil("", product.descriptionAddress, {.via = Via::kSession}),
                             IsBareMarkup);
    item.SaveDescription(Remove(html, "\r\n\r\n"), {.rewrites = kSchemeRewrites,
                                                    .everyImg = true,
                                                    .showsBackgrounds = true,
                                                    .alwaysPages = true});
  }
}

}  // namespace vantorel

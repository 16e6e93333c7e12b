// 微店
#include "item/item_download.h"
#include "item/page_parts.h"
#include "item/signs.h"
#include "sites/items/item_data.h"
#include "toolkit/escapes.h"
#include "toolkit/json.h"

namespace vantorel {
namespace {

constexpr TextView kTitle = "item_name", kEntries = "desc_content";

// The two interfaces spell their one member differently.
Text InterfaceAddress(TextView name, TextView member, TextView id) {
  return "https://thor.weidian.com/detail/" + Text(name) + "/1.0?param=%7B%22" + member +
         "%22:%22" + UrlEncodeGbk(id) + "%22%7D";
}

// An SKU without a picture of its own shows the item's first.
std::vector<PictureToSave> SkuPictures(const Json& skus, const std::vector<Text>& main) {
  std::vector<PictureToSave> pictures;
  for (const Json& sku : skus.items()) {
    const Text own = SecureAddress(sku["img"].text());
    pictures.push_back({own.empty() && !main.empty() ? main.front() : own, sku["title"].text()});
  }
  return pictures;
}

// An entry is a picture, an album or a text.
Text DescriptionOf(const Json& entries) {
  Text html;
  for (const Json& entry : entries.items()) {
    std::vector<Text> pictures = entry.Find("albumImgList").texts("thumbnail");
    if (const Text own = entry["url"].text(); !own.empty()) pictures.insert(pictures.begin(), own);
    for (const Text& address : pictures) html += PictureTag(WithoutQuery(address)) + "\r\n";
    const Text words = Replace(Escaped(entry["text"].text()), "\n", "<br>");
    if (pictures.empty() && !words.empty()) html += "<p>" + words + "</p>\r\n";
  }
  return html;
}

}  // namespace

void ScrapeWeidianItem(ItemDownload& item) {
  const Text id = item.Field("itemID");
  const Json reply = Json::OfReply(
      item.UsePage(ReadItemData(kTitle, InterfaceAddress("getItemInfo", "vitemId", id))));
  item.Name(NamedByTitle(reply.Find(kTitle).text()));
  const std::vector<Text> main = Each(Each(reply.Find("imgs").texts(), WithoutQuery), WithHttps);
  if (item.Begin(Kind::kMain)) item.SaveMain(main);
  if (item.Begin(Kind::kSku)) {
    item.SaveSku(SkuPictures(reply.Find("sku"), main), {.repeatsToo = true});
  }
  if (item.Begin(Kind::kDetail) && reply.Find(kTitle)) {
    const Text entries =
        item.NeedIfAny(ReadItemData(kEntries, InterfaceAddress("getDetailDesc", "vItemId", id)),
                       AnyOf({kEntries, IsOrderlyJson}));
    item.SaveDescription(
        DescriptionOf(Json::OfReply(entries).Find(kEntries)),
        {.rewrites = kSchemeRewrites, .isPicture = HasPictureEnding, .isEscaped = true});
  }
}

}  // namespace vantorel

// 微店
#include "item/item_download.h"
#include "toolkit/escapes.h"

namespace vantorel {
namespace {

constexpr TextView kTitle = "item_name\":\"", kEntries = "desc_content";

// The two interfaces spell their one member differently.
Text InterfaceAddress(TextView name, TextView member, TextView id) {
  return "https://thor.weidian.com/detail/" + Text(name) + "/1.0?param=%7B%22" + member +
         "%22:%22" + UrlEncodeGbk(id) + "%22%7D";
}

std::vector<Text> MainPictures(TextView reply) {
  const Text list = GetTextBetween(reply, "imgs\":[\"", "]");
  return Each(Each(Addresses(list, "//"), WithoutQuery), WithHttps);
}

// An SKU without a picture of its own shows the item's first.
std::vector<PictureToSave> SkuPictures(TextView reply, const std::vector<Text>& main) {
  std::vector<PictureToSave> pictures =
      NamedPictures(GetTextBetween(reply, "sku\":{", "}}},"), "img\":\"", {"title\":\""});
  for (PictureToSave& picture : pictures) {
    if (picture.address.empty() && !main.empty()) picture.address = main.front();
  }
  return pictures;
}

Text DescriptionOf(TextView reply) {
  Text html;
  for (const Text& entry : Pieces(GetTextBetween(reply, "desc_content\":[", "]}"), "{")) {
    if (Contains(entry, "url\":\"")) {
      html += PictureTag(WholeAddress(GetTextBetween(entry, "url\":\"", "\""))) + "\r\n";
    } else if (Contains(entry, "text\":\"")) {
      const Text words = Escaped(GetTextBetween(entry, "text\":\"", "\""));
      html += "<p>" + Replace(words, "\\n", "<br>") + "</p>\r\n";
    }
  }
  return html;
}

}  // namespace

void ScrapeWeidianItem(ItemDownload& item) {
  const Text id = GetTextBetween(item.link() + "&", "itemID=", "&");
  const Text address = InterfaceAddress("getItemInfo", "vitemId", id);
  const Text sent = item.UsePage(ReadUntilAny({"微店", kTitle}, [&] { return ReadOnce(address); }));
  const Text reply = Replace(Replace(sent, "\\/", "/"), "\"//", "\"https://");
  item.Name(NamedByTitle(GetTextBetween(reply, kTitle, "\"")));
  const std::vector<Text> main = MainPictures(reply);
  if (item.Begin(Kind::kMain)) item.SaveMain(main);
  if (item.Begin(Kind::kSku)) item.SaveSku(SkuPictures(reply, main), {.repeatsToo = true});
  if (item.Begin(Kind::kDetail) && Contains(reply, kTitle)) {
    const Text entries = item.NeedIfAny(
        ReadUntil(kEntries, InterfaceAddress("getDetailDesc", "vItemId", id)), kEntries);
    item.SaveDescription(
        DescriptionOf(entries),
        {.rewrites = kSchemeRewrites, .isPicture = HasPictureEnding, .isEscaped = true});
  }
}

}  // namespace vantorel

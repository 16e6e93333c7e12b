// 华为商城
#include "item/item_download.h"
#include "item/signs.h"
#include "toolkit/escapes.h"

namespace vantorel {
namespace {

constexpr TextView kPictures = "res.vmallres.com/pimages";
constexpr TextView kDetailInterface = "http://m.vmall.com/product/prdDetailInfo.json?&";

Text Decoded(const Text& text) {
  if (!Contains(text, "&#x") && !Contains(text, "\\u")) return text;
  return UnescapeViaScript(DecodeHexEntities(text));
}

Text PictureAddress(TextView scheme, TextView path, TextView name) {
  const Text address = Text(scheme) + kPictures + path + "800_800_" + name;
  return Replace(Remove(RemoveBlanks(address), "\t"), "&#x2f;", "/");
}

std::vector<Text> MainPictures(TextView page) {
  std::vector<Text> addresses;
  for (const Text& entry : Pieces(Piece(page, "var _imgName,", "</script>"), "{name:\"")) {
    const Text path = GetTextBetween(entry, " path:\"", "\"");
    if (!path.empty()) addresses.push_back(PictureAddress("https://", path, UpTo(entry, "\"")));
  }
  return addresses;
}

std::vector<PictureToSave> SkuPictures(TextView page) {
  std::vector<PictureToSave> pictures;
  for (const Text& entry : Pieces(Piece(page, "var _imgName", "</script>"), " name : \"")) {
    const Text path = Piece(entry, "photoPath : \"", "\""),
               photo = Piece(entry, "photoName : \"", "\"");
    if (path.empty() || photo.empty()) continue;
    pictures.push_back({PictureAddress("http://", "/" + path, photo), Decoded(UpTo(entry, "\""))});
  }
  return pictures;
}

Text DescriptionOf(ItemDownload& item, TextView page) {
  const Text sku = UpTo(Piece(page, "skulist=\"", "\""), ",");
  const Text form = "skuId=" + UrlEncodeGbk(sku);
  // An error may have a "detail" too, but in words.
  const Sign sign = AnyOf({"\"prddetailinfo\"", "detail\":\"<", "detail\":\"\"", ListsPictures,
                           IsFragmentWithPictures});
  const Text reply = Remove(
      item.ReadIfAny(kDetailInterface + form, sign, {.via = Via::kSession, .form = form}), "\\");
  constexpr TextView kDetail = "detail\":\"";
  constexpr Rewrite kEnvelope[] = {{"{\"prddetailinfo\":\""}, {"\",\"success\":true}"}};
  return Rewritten(Contains(reply, kDetail) ? Piece(reply, kDetail, "\"}") : reply, kEnvelope);
}

}  // namespace

void ScrapeVmallItem(ItemDownload& item) {
  const Text page = item.ReadPage("华为商城");
  const Text title = GetTextBetween(page, "bread-pro-name\">", "</");
  item.Name({.title = Decoded(title.empty() ? TitleOf(page) : title),
             .id = Piece(item.link(), "product/", "."),
             .slash = "-"});
  if (item.Begin(Kind::kMain)) item.SaveMain(MainPictures(page));
  if (item.Begin(Kind::kSku)) item.SaveSku(SkuPictures(page), {.extension = ".jpg"});
  if (item.Begin(Kind::kDetail)) item.SaveDescription(DescriptionOf(item, page));
}

}  // namespace vantorel

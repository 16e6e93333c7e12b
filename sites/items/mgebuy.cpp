// 晨光文具
#include "item/item_download.h"
#include "toolkit/escapes.h"
#include "toolkit/web_text.h"

namespace vantorel {

void ScrapeMgebuyItem(ItemDownload& item) {
  constexpr TextView kTitleKey = "name\":\"";
  const Text id = GetTextBetween(item.link() + "&", "itemId=", "&");
  const Text address = "http://" + GetUrlHost(item.link(), false, true) +
                       "/api/product/baseInfo?mpsIds=" + UrlEncodeGbk(id) +
                       "&platformId=2&provinceId=0";
  const Text reply = item.UsePage(ReadUntil(kTitleKey, address, {.via = Via::kWebRequest}));
  item.Name(NumberedById(Piece(reply, kTitleKey, "\""), id));
  if (item.Begin(Kind::kMain)) {
    item.SaveMain(Each(GalleryAddresses(reply, "\"url\":\""),
                       [](const Text& thumbnail) { return UpTo(thumbnail, "@"); }));
  }
  const Text description =
      WholeAddress(UnescapeIfUnicode(GetTextBetween(reply, "pcDetailUrl\":\"", "\"")));
  if (item.Begin(Kind::kDetail) && !description.empty()) {
    item.SavePicturesOf(item.Read(description, IsBareMarkup));
  }
}

}  // namespace vantorel

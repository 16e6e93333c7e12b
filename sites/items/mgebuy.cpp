// 晨光文具
#include "item/item_download.h"
#include "item/page_parts.h"
#include "toolkit/escapes.h"
#include "toolkit/web_text.h"

namespace vantorel {

void ScrapeMgebuyItem(ItemDownload& item) {
  constexpr TextView kTitleKey = "name\"";
  const Text id = item.Field("itemId");
  const Text address = "http://" + GetUrlHost(item.link(), false, true) +
                       "/api/product/baseInfo?mpsIds=" + UrlEncodeGbk(id) +
                       "&platformId=2&provinceId=0";
  const Text reply = item.UsePage(ReadUntil(kTitleKey, address, {.via = Via::kWebRequest}));
  item.Name(NumberedById(Json::Behind(reply, kTitleKey).text(), id));
  if (item.Begin(Kind::kMain)) {
    item.SaveMain(Each(Without(TextsBehind(reply, "\"url\""), "blank.png"),
                       [](const Text& thumbnail) { return WholeAddress(UpTo(thumbnail, "@")); }));
  }
  if (item.Begin(Kind::kDetail)) {
    // The interface names one only for items that have it.
    const Text description = WholeAddress(Json::Behind(reply, "pcDetailUrl\"").text());
    if (description.empty()) return item.verdict().FindPlace(Kind::kDetail);
    item.SavePicturesOf(item.Read(description, IsBareMarkup));
  }
}

}  // namespace vantorel

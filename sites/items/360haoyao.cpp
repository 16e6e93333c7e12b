// 360好药
#include "item/item_download.h"
#include "item/page_parts.h"

namespace vantorel {
namespace {

Text FullSize(const Text& address) {
  return FullSizeJpg(RemoveBlanks(Remove(Remove(address, "_380.jpg"), "_100.jpg")));
}

}  // namespace

void Scrape360haoyaoItem(ItemDownload& item) {
  const Text page = item.ReadPage("360", {Encoding::kDetected});
  item.Name({.title = Remove(TitleOf(page), "价格_说明书_效果_360好药"),
             .id = Piece(item.bareLink(), "/item/", ".")});
  if (item.Begin(Kind::kMain)) {
    const Text list = DecodeEntities(item.InsideList(page, "\"thumblist"));
    item.SaveMain(Without(Each(TextsBehind(list, "smallimage"), FullSize), "blank.png"));
  }
  if (item.Begin(Kind::kDetail)) {
    item.SaveDescription(
        WithoutScriptWrapper(item.Between(page, "<!--商品详细start-->", "<!--资质证明end-->")));
  }
}

}  // namespace vantorel

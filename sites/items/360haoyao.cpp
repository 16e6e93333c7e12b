// 360好药
#include "item/item_download.h"

namespace vantorel {
namespace {

Text FullSize(const Text& address) {
  return FullSizeJpg(Remove(Remove(address, "_380.jpg"), "_100.jpg"));
}

}  // namespace

void Scrape360haoyaoItem(ItemDownload& item) {
  const Text page = item.ReadPage("360", {Encoding::kDetected});
  item.Name({.title = Remove(TitleOf(page), "价格_说明书_效果_360好药"),
             .id = Piece(item.link(), "/item/", ".")});
  if (item.Begin(Kind::kMain)) {
    const Text list = Piece(page, "\"thumblist", "</ul>");
    item.SaveMain(Without(Each(Addresses(list, "smallimage:'", "'"), FullSize), "blank.png"));
  }
  if (item.Begin(Kind::kDetail)) {
    item.SaveDescription(
        WithoutScriptWrapper(Piece(page, "<!--商品详细start-->", "<!--资质证明end-->")));
  }
}

}  // namespace vantorel

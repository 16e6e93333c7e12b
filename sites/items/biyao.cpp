// 必要商城
#include "item/item_download.h"

namespace vantorel {

void ScrapeBiyaoItem(ItemDownload& item) {
  const Text page = item.ReadPage("必要商城", {.tries = 3});
  const Text title = Replace(Piece(page, "\"longProductName\":\"", "\""), "\\/", "/");
  item.Name({.title = Remove(title, "  "),
             .id = GetTextBetween(page, "\"suId\":\"", "\""),
             .layout = Layout::kFlat});
  if (item.Begin(Kind::kMain)) {
    const Text pictures = Remove(GetTextBetween(page, "imgList\":[{", "}],"), "\\");
    item.SaveMain(WholeAddresses(Addresses(pictures, "largeImg\":\"")));
  }
  if (item.Begin(Kind::kSku)) {
    const Text sizes = Remove(Piece(page, "sizeList\":{", "}],"), "\\");
    item.SaveSku(NamedPictures(sizes, "//", {"des\":\"", "\"", NameCut::kInFront}),
                 {.extension = ".jpg"});
  }
  if (item.Begin(Kind::kDetail)) {
    item.SaveDescription(
        Replace(GetTextBetween(page, "productDetail\":\"", "\",\""), "\\n", "\r\n"));
  }
}

}  // namespace vantorel

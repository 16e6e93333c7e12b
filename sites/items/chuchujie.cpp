// 楚楚街
#include "item/item_download.h"
#include "item/page_parts.h"
#include "toolkit/escapes.h"

namespace vantorel {
namespace {

constexpr TextView kItemPages =
    "http://wx.chuchujie.com/index.php?s=/WebProduct/product_detail/product_id/";

Text DesktopAddress(const ItemDownload& item) {
  const bool isForPhones = Contains(item.link(), "chuchujie.com/details/detail.html");
  return isForPhones ? kItemPages + UrlEncodeGbk(item.Field("id")) : item.link();
}

}  // namespace

void ScrapeChuchujieItem(ItemDownload& item) {
  const Text address = DesktopAddress(item);
  const Text page = item.UsePage(ReadUntil("楚楚街", address));
  item.Name({.title = Remove(Piece(page, "<h2>", "</"), "楚楚街"),
             .id = UpTo(Piece(FieldOf(address, "s"), "product_id/", "/"), "?"),
             .slash = "-"});
  if (item.Begin(Kind::kMain)) {
    const Text box = item.Inside(page, "boximg\">", "</label>");
    item.SaveMain(Each(PictureAddresses(box), WithHttp));
  }
  if (item.Begin(Kind::kDetail)) item.SaveDescription(item.Inside(page, "<div class=\"s_two\">"));
}

}  // namespace vantorel

// 贝店
#include "item/item_download.h"
#include "toolkit/escapes.h"

namespace vantorel {
namespace {

constexpr TextView kItemInterface =
    "http://api.beidian.com/mroute.html?method=beidian.item.detail.get&iid=";

Text IdIn(const Text& link) {
  const Text id = GetTextBetween(link + "&", "iid=", "&");
  return id.empty() ? GetTextBetween(link + "&", "i=", "&") : id;
}

// The table of properties is HTML within the reply's JSON.
Text Property(TextView reply, const Text& name) {
  return GetTextBetween(reply, name + "</td><td>", "</td>");
}

}  // namespace

void ScrapeBeidianItem(ItemDownload& item) {
  const Text id = IdIn(item.link());
  const Text reply = Replace(
      item.UsePage(ReadUntil("iid", kItemInterface + UrlEncodeGbk(id), {.tries = 3})), "\\/", "/");
  item.Name({.title = Remove(Piece(reply, "\"title\":\"", "\""), "  "),
             .id = id,
             .articleNumber = Property(reply, "货号"),
             .productCode = Property(reply, "商品条形码"),
             .layout = Layout::kFlat});
  if (item.Begin(Kind::kMain)) {
    item.SaveMain(Addresses(Remove(GetTextBetween(reply, "detail_imgs\":[", "],"), "\\"), "//"));
  }
  if (item.Begin(Kind::kDetail)) {
    const Text html = GetTextBetween(reply, R"(<div class=\"detail_empty\"></div>)", "</section>");
    item.SaveDescription(WithoutScriptWrapper(Remove(html, "\\")));
  }
}

}  // namespace vantorel

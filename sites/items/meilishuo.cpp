// 美丽说
#include "item/item_download.h"
#include "item/page_parts.h"
#include "toolkit/escapes.h"

namespace vantorel {
namespace {

constexpr TextView kMeilishuoHost = "www.meilishuo.com";

// Pictures that are not loaded yet are spans.
constexpr Rewrite kDescriptionRewrites[] = {{"<span", "<img", Letters::kAnyCase}};

}  // namespace

void ScrapeMeilishuoItem(ItemDownload& item) {
  const Text id = Piece(item.bareLink(), "/share/item/", "/");
  const Text page =
      item.UsePage(ReadOnce("http://" + Text(kMeilishuoHost) + "/share/item/" + UrlEncodeGbk(id)));
  item.Name({.title = TitleOf(page),
             .id = id,
             .layout = Layout::kSortedByBox,
             .slash = "-",
             .folder = "美丽说_{id}_Vantorel",
             .shortcut = "美丽说ID：{id}"},
            RecordStyle::kPlain);
  if (item.Begin(Kind::kMain)) {
    const Text gallery = UpTo(After(page, "分享 </a>"), "icon-competitive");
    item.SaveMain(Each(AttributesIn(gallery, "bsrc"), FullSizeJpg));
  }
  if (item.Begin(Kind::kSku)) {
    item.SaveSku(Each(PicturesIn(item.InsideList(page, "id=\"colorList"), "bsrc", {}), FullSizeJpg),
                 {.shrunk = true, .repeatsToo = true, .extension = ".jpg"});
  }
  if (item.Begin(Kind::kDetail)) {
    const Text html = item.Between(page, "<span>商品细节</span></h2>", "<a id=\"item-check-more");
    item.SaveDescription("<div>" + html, {.rewrites = kDescriptionRewrites, .everyImg = true});
  }
}

}  // namespace vantorel

// 韩国SOIM网
#include "item/item_download.h"
#include "item/signs.h"

namespace vantorel {
namespace {

constexpr TextView kThumbnail = "0);\"><img src=\"";
constexpr TextView kTitle = "255);\" alt=\"";
constexpr TextView kCategory = "/cid/";  // ".../PRODUCT/cid/CATEGORY"
constexpr TextView kDescriptionPath = "/Product/Detail/Ajax/XHRgetdetail/pid/";

}  // namespace

void ScrapeSoimItem(ItemDownload& item) {
  const Text page = item.UsePage(ReadUntilAny(
      {kThumbnail, kTitle}, [&] { return ReadOnce(item.link()); }, 3));
  const Text site = "http://" + Piece(item.link(), "//", "/");
  const bool hasCategory = Contains(item.link(), kCategory);
  const Text id = hasCategory ? AfterLast(UpTo(item.link(), kCategory), "/") : Text();
  const Text title = Remove(Piece(page, kTitle, "\""), "  ");
  item.Name({.title = title, .id = id, .layout = Layout::kFlat});
  if (item.Begin(Kind::kMain)) {
    const Text thumbnails = Remove(GetTextBetween(page, "<div class=\"thumb\">", "</div>"), "\\");
    item.SaveMain(WholeAddresses(Addresses(thumbnails, kThumbnail), site),
                  {.flatName = StemOfAddress});
  }
  // A page with neither is no item's, and its logos and banners are no description.
  const bool isItem = !title.empty() || !id.empty();
  if (item.Begin(Kind::kDetail) && isItem) {
    // Without a category the interface can't be asked, and the whole page stands in.
    const Sign sign = AnyOf({IsBareMarkup, ListsPictures, IsDataWithoutError});
    const Text html =
        hasCategory
            ? item.ReadIfAny(
                  site + kDescriptionPath + id + kCategory + Piece(item.link(), kCategory), sign)
            : page;
    item.SaveDescription(WithoutScriptWrapper(Remove(html, "\\")));
  }
}

}  // namespace vantorel

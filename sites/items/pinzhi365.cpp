// 品质365
#include "item/item_download.h"
#include "item/page_parts.h"
#include "toolkit/escapes.h"

namespace vantorel {
namespace {

const Text kPictureSite = "http://img.pinzhi365.com";

Text ProductId(TextView page, TextView link) {
  constexpr TextView kField = "productId\" value=\"";
  return Contains(page, kField) ? Piece(page, kField, "\"")
                                : GetTextBetween(link, "pinzhi365.com/product/", ".htm");
}

Text DescriptionOf(ItemDownload& item, const Text& productId) {
  if (productId.empty()) return {};
  const Text id = UrlEncodeGbk(productId);
  const Text shelf = id.substr(id.size() - std::min<size_t>(id.size(), 2));
  const Text html =
      item.ReadIfAny(kPictureSite + "/upload/content/" + shelf + "/" + id + ".htm", IsBareMarkup);
  return WithoutSecondSource(html, "data-original");
}

}  // namespace

void ScrapePinzhi365Item(ItemDownload& item) {
  const Text page = item.ReadPage("-品质365商城</title>");
  item.Name(NamedByTitle(Remove(TitleOf(page), "-品质365商城")));
  if (item.Begin(Kind::kMain)) {
    item.SaveMain(WholeAddresses(AttributesIn(page, "large-img")));
  }
  if (item.Begin(Kind::kSku)) {
    constexpr Rewrite kFullSize[] = {{"\\"}, {"_pic50_", "_orig_"}};
    const Text colors =
        Rewritten(item.InsideList(page, "choose-color attrGroup", "</li>"), kFullSize);
    item.SaveSku(Each(PicturesWith(colors, "<img", {"title"}), WithHttp),
                 {.shrunk = true, .asNamed = true, .extension = ".jpg"});
  }
  if (item.Begin(Kind::kDetail)) {
    item.SaveDescription(DescriptionOf(item, ProductId(page, item.bareLink())),
                         {.rewrites = kSchemeRewrites, .isPicture = HasPictureEnding});
  }
}

}  // namespace vantorel

// 环球华品
#include "item/item_download.h"
#include "item/page_parts.h"
#include "item/signs.h"
#include "toolkit/escapes.h"

namespace vantorel {
namespace {

constexpr TextView kDescriptionInterface =
    "https://www.chinabrands.cn/goods/ajax-goods-description.html";
constexpr TextView kNameInTitles = "环球华品网 | Chinabrands.cn";

Text ProductTitle(TextView page) {
  const Text title =
      FirstNotEmpty({GetTextBetween(page, "goods-title-cn\" title=\"\">", "</"), TitleOf(page)});
  return Remove(UpTo(title, "_货源批发"), kNameInTitles, Letters::kAnyCase);
}

std::vector<PictureToSave> Colours(TextView page) {
  const Text list = Remove(GetTextBetween(page, ">Color:", "</ul>"), "background-image: url(");
  std::vector<PictureToSave> colours;
  for (const ListedTag& colour : TagsWith(list, "data-original")) {
    colours.push_back({WholeAddress(AttributeOf(colour.tag, "data-original")),
                       UnescapeIfUnicode(colour.NameIn({"title"}))});
  }
  return colours;
}

Text Description(ItemDownload& item, const Text& id) {
  const Text reply = item.ReadIfAny(kDescriptionInterface, AnyOf({"\"goods_desc\"", IsOrderlyJson}),
                                    {.form = "goods_id=" + UrlEncodeGbk(id)});
  return Json::OfReply(reply).Find("goods_desc").text();
}

}  // namespace

void ScrapeChinabrandsCnItem(ItemDownload& item) {
  const Text page = item.ReadPage("Chinabrands", {.via = Via::kWebRequest});
  const Text id = item.Field("goods_id");
  item.Name(NamedByTitle(ProductTitle(page)));
  if (item.Begin(Kind::kMain)) {
    item.SaveMain(WholeAddresses(AttributesIn(page, "data-big-url")));
  }
  if (item.Begin(Kind::kSku)) item.SaveSku(Colours(page), kShrunkJpgSkus);
  // A link without this number leads to no description.
  if (NumberOf(id) > 0 && item.Begin(Kind::kDetail)) {
    item.SaveDescription(
        Description(item, id),
        {.rewrites = kMissingHttpsRewrites, .address = WithHttps, .isPicture = HasPictureEnding});
  }
}

}  // namespace vantorel

// 鹅漫U品
#include "item/item_download.h"
#include "item/page_parts.h"
#include "toolkit/escapes.h"

namespace vantorel {
namespace {

constexpr TextView kProductInterface = "https://uapi.vip.qq.com/Api/api.product.getV3";
constexpr TextView kTitleKey = "spu_name";

Page ReadProduct(const Text& id) {
  if (NumberOf(id) <= 0) return {};
  const Text form = "product=" + UrlEncodeGbk(id) +
                    "&speedLimit=1&utype=0&adtag=share&adtag2=search_zd&scence=detail";
  return ReadUntil(kTitleKey, kProductInterface, {.encoding = Encoding::kDetected, .form = form});
}

std::vector<PictureToSave> SkuPictures(const Json& skus) {
  std::vector<PictureToSave> pictures;
  for (const Json& sku : skus.items())
    pictures.push_back({WholeAddress(sku["goods_img"].text()), sku["sku_name"].text()});
  return pictures;
}

// A list of pictures, or on some goods of words.
void SaveDescription(ItemDownload& item, const Json& list) {
  Text pictures;
  for (const Json& entry : list.items()) {
    const Text address = FirstNotEmpty({entry.text(), AddressIn(entry)});
    if (Contains(address, "//")) pictures += PictureTag(WithHttp(address));
  }
  item.SavePicturesOf(pictures);
  const Text words = Join(list.texts(), "\",\"");
  if (pictures.empty() && !words.empty()) item.WriteDescriptionPages({}, "\"" + words + "\"");
}

}  // namespace

void ScrapeQqVipMallItem(ItemDownload& item) {
  // ".../detail?product=7" or ".../#/product/7"
  const Text behind = GetTextBetween(item.link() + "&", "product/", "&");
  const Text id = FirstNotEmpty({item.Field("product"), UpTo(UpToQuery(behind), "/")});
  const Json product = Json::OfReply(item.UsePage(ReadProduct(id)));
  item.Name(NumberedById(product.Find(kTitleKey).text(), id));
  if (item.Begin(Kind::kMain)) {
    const std::vector<Text> pictures = product.Find("spu_imgs").texts("img_original");
    item.SaveMain(Without(WholeAddresses(pictures), "blank.png"));
  }
  if (item.Begin(Kind::kSku)) {
    item.SaveSku(SkuPictures(product.Find("sku_list")),
                 {.shrunk = true, .asNamed = true, .extension = ".jpg"});
  }
  if (item.Begin(Kind::kDetail)) {
    constexpr TextView kDescription = "spu_desc2";
    if (!product.ObjectsWith(kDescription).empty()) item.verdict().FindPlace(Kind::kDetail);
    SaveDescription(item, product.Find(kDescription));
  }
}

}  // namespace vantorel

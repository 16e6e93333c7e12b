// 鹅漫U品
#include "item/item_download.h"
#include "item/page_parts.h"
#include "toolkit/escapes.h"

namespace vantorel {
namespace {

constexpr TextView kProductInterface = "https://uapi.vip.qq.com/Api/api.product.getV3";
constexpr TextView kTitleKey = "spu_name\":\"";

Text ProductId(const Text& link) {
  const Text id = FirstNotEmpty(
      {GetTextBetween(link + "&", "product=", "&"), GetTextBetween(link + "&", "product/", "&")});
  return UpTo(id, "?");
}

Page ReadProduct(const Text& id) {
  if (NumberOf(id) <= 0) return {};
  const Text form = "product=" + UrlEncodeGbk(id) +
                    "&speedLimit=1&utype=0&adtag=share&adtag2=search_zd&scence=detail";
  return ReadUntil(kTitleKey, kProductInterface, {.encoding = Encoding::kDetected, .form = form});
}

std::vector<PictureToSave> SkuPictures(TextView reply) {
  const Text list = Remove(GetTextBetween(reply, "sku_list\":[", "]"), "\\");
  return Each(NamedPictures(list, "\"goods_img\":\"", {"sku_name\":\"", "\"", NameCut::kInFront}),
              [](const Text& address) { return WholeAddress(address); });
}

}  // namespace

void ScrapeQqVipMallItem(ItemDownload& item) {
  const Text id = ProductId(item.link());
  const Text reply = UnescapeViaScript(item.UsePage(ReadProduct(id)));
  item.Name(NumberedById(GetTextBetween(reply, kTitleKey, "\""), id));
  if (item.Begin(Kind::kMain)) {
    const Text list = GetTextBetween(reply, "spu_imgs\":[", "]");
    item.SaveMain(GalleryAddresses(list, "\"img_original\":\""));
  }
  if (item.Begin(Kind::kSku)) {
    item.SaveSku(SkuPictures(reply), {.shrunk = true, .asNamed = true, .extension = ".jpg"});
  }
  if (item.Begin(Kind::kDetail)) {
    const Text list = GetTextBetween(reply, "spu_desc2\":[", "]");
    item.SavePicturesOf(Join(Each(Addresses(list, "//"), PictureTag), ""));
    if (!list.empty() && !Contains(list, "//")) item.WriteDescriptionPages({}, list);
  }
}

}  // namespace vantorel

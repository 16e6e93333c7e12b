// 头条好货
#include "item/item_download.h"
#include "item/page_parts.h"
#include "item/signs.h"
#include "shell/options.h"
#include "toolkit/escapes.h"

namespace vantorel {
namespace {

constexpr TextView kInterfaces = "https://ec.snssdk.com/product/";
constexpr TextView kSkuPictures = "https://p3.pstatp.com/large/";

Page ReadProduct(const Text& id) {
  if (id.empty()) return {};
  const Text address =
      Text(kInterfaces) + "fxgajaxstaticitem?id=" + UrlEncodeGbk(id) + "&b_type_new=0";
  return ReadUntil("description", address, {.headers = kScriptRequestHeaders});
}

// The stock has a picture for the key of each SKU value, the product has the value's name.
std::vector<PictureToSave> SkuPictures(ItemDownload& item, const Text& id, TextView product) {
  const Text stock = item.ReadIfAny(Text(kInterfaces) + "getstock?id=" + UrlEncodeGbk(id) +
                                        "&add_cart=0&origin_type=0&b_type_new=0",
                                    AnyOf({"\"pic_map\"", IsDataWithoutError}),
                                    {.encoding = Encoding::kGbk, .via = Via::kWebRequest});
  const std::vector<Text> pieces = Split(GetTextBetween(stock, "pic_map\":{", "}"), "\":\"");
  std::vector<PictureToSave> pictures;
  for (size_t i = 1; i < pieces.size(); ++i) {
    const Text key = AfterLast(pieces[i - 1], "\"");
    Text name = GetTextBetween(product, "\"" + key + "\",\"name\":\"", "\"");
    // Here the position always stands in front, whichever side the settings name.
    if (!name.empty() && !g_optSkuNoNumber.on()) name = NumberText(i) + "_" + name;
    pictures.push_back({WholeAddress(UpTo(pieces[i], "\""), kSkuPictures), name});
  }
  return pictures;
}

void AlwaysJpg(KindRules& rules) {
  rules.fileName = [](const PictureToSave&, int number) { return NumberText(number) + ".jpg"; };
}

}  // namespace

void ScrapeHaohuoItem(ItemDownload& item) {
  const Text id = GetTextBetween(item.link() + "&", "id=", "&");
  const Text product = item.UsePage(ReadProduct(id));
  item.Name(
      NamedByTitle(FirstNotEmpty({GetTextBetween(product, "\"name\":\"", "\""),
                                  GetTextBetween(product, "\"recommend_remark\":\"", "】")})));
  if (item.Begin(Kind::kMain)) {
    const Text list = Remove(GetTextBetween(product, "\"img_list\":[", "]"), "\\");
    const std::vector<Text> pictures = Addresses(Rewritten(list, kSchemeRewrites), "http://");
    item.SaveMain(Each(pictures, WithHttps), {.adjust = AlwaysJpg});
  }
  if (item.Begin(Kind::kSku)) {
    item.SaveSku(SkuPictures(item, id, product),
                 {.shrunk = true, .asNamed = true, .extension = ".jpg"});
  }
  if (item.Begin(Kind::kDetail) && NumberOf(id) > 0) {
    Text html = GetTextBetween(product, "\"description\":\"", "\",");
    if (Contains(html, "\\")) html = UnescapeViaScript(html);
    item.SaveDescription(Rewritten(html, kQuoteRewrites), {.rewrites = kSchemeRewrites.last(1),
                                                           .address = WithHttps,
                                                           .isPicture = HasPictureEnding,
                                                           .everyImg = true});
  }
}

}  // namespace vantorel

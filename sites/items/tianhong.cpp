// 天虹商城
#include "item/item_download.h"
#include "item/page_parts.h"
#include "item/signs.h"
#include "toolkit/escapes.h"

namespace vantorel {
namespace {

constexpr TextView kSkuInterface =
    "http://www.tianhong.cn/catalog/product_detail_ajax!refreshPic.html";
constexpr TextView kAttribute = "ajax_id";
constexpr TextView kPictureFolder = "http://img1.tianhong.cn/upload";

Text OrZero(const Text& id) { return id.empty() ? Text("0") : UrlEncodeGbk(id); }

// It tells the SKUs' pictures and, as a rule, the description.
Page ReadSkuReply(TextView page, const ItemDownload& item) {
  const Text sku =
      FirstNotEmpty({item.Field("skuId"), UpTo(AfterLast("-" + item.bareLink(), "-"), ".")});
  const Text product =
      FirstNotEmpty({Piece(page, "pid = \"", "\""), AttributeIn(page, "pid\"", "value")});
  const Text form = "skuId=" + UrlEncodeGbk(sku) + "&pid=" + OrZero(product) +
                    "&savePrice=0&attrValIds=" + OrZero(AttributeIn(page, kAttribute, kAttribute));
  return ReadOnce(kSkuInterface, {.via = Via::kSession, .form = form});
}

Text Unescaped(TextView reply) {
  constexpr Rewrite kUnescaped[] = {{"\\n", "\r\n", Letters::kAnyCase},
                                    {"\\"},
                                    {"alt=\"\"", "alt=\"Vantorel\"", Letters::kAnyCase}};
  return Rewritten(reply, kUnescaped);
}

// Values without a name and sizes ("38") show no picture of their own.
std::vector<PictureToSave> SkuPictures(TextView reply) {
  std::vector<PictureToSave> pictures;
  for (const Json& sku : Json::OfReply(reply).ObjectsWith("detailImage")) {
    const Text name = sku.Find("value").text();
    const bool isSize =
        NumberOf(name) >= 1 && TextView(name).find_first_not_of("0123456789.") == TextView::npos;
    if (name.empty() || isSize) continue;
    const Text path = Remove(sku["detailImage"].text(), "_390x390", Letters::kAnyCase);
    pictures.push_back({WholeAddress(path, kPictureFolder), name});
  }
  return pictures;
}

// In place of its answer the interface may send one of the site's pages.
bool IsPageOfSite(TextView reply) {
  return ContainsAny(reply, {"Powered By Tianhong</title>", ">[登录]</a></li>"});
}

bool IsSkuReply(const Text& reply) {
  const Sign sign =
      AnyOf({"detailImage", ListsPictures, IsDataWithoutError, IsFragmentWithPictures});
  return !IsPageOfSite(reply) && sign.IsOn(reply);
}

Text DocumentInPage(TextView page) {
  return Piece(Replace(page, "<title></title>", "<head></head>"), "<head></head>", "</html>");
}

}  // namespace

void ScrapeTianhongItem(ItemDownload& item) {
  const Text page = item.ReadPage("</title");
  item.Name(NamedByTitle(TitleOf(page)));
  const Text inPage = DocumentInPage(page);
  const Page sent = page.empty() ? Page() : ReadSkuReply(page, item);
  // An item without attributes has no SKUs, and a page of the site is the usual answer for it.
  const bool mayHaveSkus =
      !AttributeIn(page, kAttribute, kAttribute).empty() || !IsPageOfSite(sent.text);
  const bool hasSkus = KindOf(Kind::kSku).wanted() && mayHaveSkus;
  const bool isNeeded = hasSkus || (KindOf(Kind::kDetail).wanted() && inPage.empty());
  const Text reply =
      isNeeded && !page.empty()
          ? item.NeedIfAny(sent, IsSkuReply, KindOf(hasSkus ? Kind::kSku : Kind::kDetail).name)
          : Known(sent, IsSkuReply).text;
  if (item.Begin(Kind::kMain)) {
    const Text gallery = item.Between(page, "<div style=\"position:absolute", "<div class=\"fr");
    item.SaveMain(WithoutParts(PictureAddresses(gallery), {"_400x400", "_80x80"}));
  }
  if (item.Begin(Kind::kSku)) {
    item.SaveSku(SkuPictures(reply), {.shrunk = true, .repeatsToo = true, .extension = ".jpg"});
  }
  if (item.Begin(Kind::kDetail)) {
    item.SaveDescription(
        item.Between(reply.empty() ? inPage : Unescaped(reply), "<body>", "</body>"),
        {.rewrites = kPlainRewrites, .isPicture = HasPictureEnding});
  }
}

}  // namespace vantorel

// 天虹商城
#include "item/item_download.h"
#include "toolkit/escapes.h"

namespace vantorel {
namespace {

constexpr TextView kSkuInterface =
    "http://www.tianhong.cn/catalog/product_detail_ajax!refreshPic.html";
constexpr TextView kPictureFolder = "http://img1.tianhong.cn/upload";

// What stands behind the first of the markers that the page has.
Text IdOrZero(TextView page, std::initializer_list<TextView> markers) {
  for (TextView marker : markers) {
    if (Contains(page, marker)) return UrlEncodeGbk(Piece(page, marker, "\""));
  }
  return "0";
}

// It tells the SKUs' pictures and, as a rule, the description.
Page ReadSkuReply(TextView page, TextView link) {
  const Text sku = Contains(link, "skuId=") ? UpTo(AfterLast(link, "skuId="), "&")
                                            : UpTo(AfterLast("-" + Text(link), "-"), ".");
  const Text form = "skuId=" + UrlEncodeGbk(sku) +
                    "&pid=" + IdOrZero(page, {"pid = \"", "pid\" value=\""}) +
                    "&savePrice=0&attrValIds=" + IdOrZero(page, {"ajax_id=\""});
  constexpr Rewrite kUnescaped[] = {{"\\n", "\r\n", Letters::kAnyCase},
                                    {"\\"},
                                    {"alt=\"\"", "alt=\"Vantorel\"", Letters::kAnyCase}};
  Page reply = ReadOnce(kSkuInterface, {.via = Via::kSession, .form = form});
  reply.text = Rewritten(reply.text, kUnescaped);
  return reply;
}

// Values without a name and sizes ("38") show no picture of their own.
std::vector<PictureToSave> SkuPictures(TextView reply) {
  std::vector<PictureToSave> pictures;
  const std::vector<Text> pieces = Split(reply, "detailImage\":\"");
  for (size_t i = 1; i < pieces.size(); ++i) {
    const Text name = UpTo(AfterLast(pieces[i - 1], "value\":\""), "\"");
    const bool isSize =
        NumberOf(name) >= 1 && TextView(name).find_first_not_of("0123456789.") == TextView::npos;
    if (name.empty() || isSize) continue;
    const Text path = Remove(UpTo(pieces[i], "\""), "_390x390", Letters::kAnyCase);
    pictures.push_back({WholeAddress(path, kPictureFolder), name});
  }
  return pictures;
}

// In place of its answer the interface may send one of the site's pages.
bool IsNoAnswer(TextView reply) {
  return reply.empty() || ContainsAny(reply, {"Powered By Tianhong</title>", ">[登录]</a></li>"});
}

Text DocumentInPage(TextView page) {
  return Piece(Replace(page, "<title></title>", "<head></head>"), "<head></head>", "</html>");
}

}  // namespace

void ScrapeTianhongItem(ItemDownload& item) {
  const Text page = item.ReadPage("</title");
  item.Name(NamedByTitle(TitleOf(page)));
  const Page reply = Contains(page, "<title>") ? ReadSkuReply(page, item.link()) : Page();
  if (item.Begin(Kind::kMain)) {
    const Text gallery = Piece(page, "<div style=\"position:absolute", "<div class=\"fr");
    item.SaveMain(WithoutParts(Addresses(gallery, "src=\""), {"_400x400", "_80x80"}));
  }
  if (item.Begin(Kind::kSku)) {
    item.SaveSku(SkuPictures(reply.text),
                 {.shrunk = true, .repeatsToo = true, .extension = ".jpg"});
  }
  if (item.Begin(Kind::kDetail)) {
    const Text inPage = DocumentInPage(page);
    const Text source = IsNoAnswer(reply.text) && !inPage.empty() ? inPage : item.Need(reply);
    item.SaveDescription(Piece(source, "<body>", "</body>"),
                         {.rewrites = kPlainRewrites, .isPicture = HasPictureEnding});
  }
}

}  // namespace vantorel

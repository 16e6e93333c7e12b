// 装象平台. Its links name a view inside the shop's one page; the product comes from an interface.
#include "item/item_download.h"
#include "toolkit/escapes.h"
#include "toolkit/records.h"
#include "toolkit/web_text.h"

namespace vantorel {
namespace {

constexpr TextView kNameKey = "name\":\"";
constexpr size_t kArticleDigits = 6;
constexpr int kRandomDigits = 17;

// A list gives the names of its files and their endings apart.
std::vector<Text> ListedPictures(TextView list, const Text& host) {
  const Text server = "http://img." + After(host, ".");
  std::vector<Text> pictures = CutAllBetween(list, kNameKey, "\"");
  std::vector<Text> endings = CutAllBetween(list, "extension\":\"", "\"");
  endings.resize(pictures.size());
  for (size_t i = 0; i < pictures.size(); ++i) {
    pictures[i] = WholeAddress(Trim(pictures[i]) + Trim(endings[i]), server);
  }
  return pictures;
}

}  // namespace

void ScrapeSupermartoItem(ItemDownload& item) {
  const Text host = GetUrlHost(item.link(), false, true);
  const Text view = UpTo(After(item.link(), "/item/"), "?");  // PRODUCT/STORE
  const Text id = After(view, "/");
  const Text address = "http://" + host + "/newpmw/productFractional/getProduct.action?id=" +
                       UrlEncodeGbk(UpTo(view, "/")) + "&store=" + UrlEncodeGbk(id) + "&rd=0." +
                       MakeRandomDigits(kRandomDigits);
  const Text reply = item.UsePage(ReadUntil("imageList", address, {.via = Via::kWebRequest}));
  item.Name({.title = Piece(reply, kNameKey, "\""),
             .id = id,
             .articleNumber = ArticleNumberOfId(id, kArticleDigits),
             .productCode = GetTextBetween(reply, "code\":\"", "\"")});
  if (item.Begin(Kind::kMain)) {
    const Text list = GetTextBetween(reply, "imageList", "],");
    item.SaveMain(Without(ListedPictures(list, host), "blank.png"));
  }
  if (item.Begin(Kind::kDetail)) {
    item.SavePicturePages(ListedPictures(Piece(reply, "descriptionDetailList", "}],"), host));
  }
}

}  // namespace vantorel

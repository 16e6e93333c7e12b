// 装象平台. Its links name a view inside the shop's one page; the product comes from an interface.
#include "item/item_download.h"
#include "item/page_parts.h"
#include "toolkit/escapes.h"
#include "toolkit/records.h"
#include "toolkit/web_text.h"

namespace vantorel {
namespace {

constexpr size_t kArticleDigits = 6;
constexpr int kRandomDigits = 17;

// A list gives the names of its files and their endings apart.
std::vector<Text> ListedPictures(ItemDownload& item, const Json& list, Kind kind) {
  const Text server = "http://img." + After(GetUrlHost(item.link(), false, true), ".");
  std::vector<Text> pictures;
  for (const Json& file : list.items()) {
    const Text name = Trim(file["name"].text()), ending = Trim(file["extension"].text());
    pictures.push_back(WholeAddress(name + ending, server));
  }
  if (list && pictures.empty()) item.verdict().FindPlace(kind);
  return pictures;
}

}  // namespace

void ScrapeSupermartoItem(ItemDownload& item) {
  const Text host = GetUrlHost(item.link(), false, true);
  const Text view = UpTo(After(item.link(), "/item/"), "?");  // PRODUCT/STORE
  const Text id = Piece(view, "/", "/");
  const Text address = "http://" + host + "/newpmw/productFractional/getProduct.action?id=" +
                       UrlEncodeGbk(UpTo(view, "/")) + "&store=" + UrlEncodeGbk(id) + "&rd=0." +
                       MakeRandomDigits(kRandomDigits);
  const Json reply =
      Json::OfReply(item.UsePage(ReadUntil("imageList", address, {.via = Via::kWebRequest})));
  const std::vector<Json> found = reply.ObjectsWith("imageList");
  const Json product = found.empty() ? Json() : found.front();
  item.Name({.title = product["name"].text(),
             .id = id,
             .articleNumber = ArticleNumberOfId(id, kArticleDigits),
             .productCode = product["code"].text()});
  if (item.Begin(Kind::kMain)) {
    item.SaveMain(Without(ListedPictures(item, product["imageList"], Kind::kMain), "blank.png"));
  }
  if (item.Begin(Kind::kDetail)) {
    item.SavePicturePages(ListedPictures(item, product["descriptionDetailList"], Kind::kDetail));
  }
}

}  // namespace vantorel

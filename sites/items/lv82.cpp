// 名媛网
#include "item/item_download.h"
#include "item/page_parts.h"
#include "toolkit/names.h"
#include "toolkit/web_text.h"

namespace vantorel {

void ScrapeLv82Item(ItemDownload& item) {
  const Text page = item.ReadPage("名媛", {.via = Via::kWebRequest});
  const Text home = "http://" + GetUrlHost(item.link(), false, true) + "/";
  const auto whole = [&](const Text& address) { return WholeAddress(address, home); };
  const Text id = Piece(item.bareLink(), "goods-", ".");
  const Text number =
      RemoveIllegalFileChars(RemoveLineBreaks(GetTextBetween(page, "商品货号：</strong>", " ")));
  item.Name({.title = Remove(TitleOf(page), "名媛网"),
             .id = id,
             .articleNumber = number,
             .productCode = number});
  if (item.Begin(Kind::kMain)) {
    item.SaveVideo(whole(AttributeOf(ElementWith(page, "videourl="), "videourl")), id + "_A.mp4");
    std::vector<Text> pictures;
    for (const PictureToSave& picture : PicturesIn(item.InsideList(page, "imglist\">"), "jhref"))
      pictures.push_back(whole(UpTo(picture.address, "?")));
    item.SaveMain(pictures);
  }
  if (item.Begin(Kind::kSku)) {
    const Text colours = Remove(UpTo(AfterLast(page, "颜色：</strong>"), "<strong>"), "\\");
    item.SaveSku(Each(PicturesIn(colours, "jhref", {"alt"}), whole), kShrunkJpgSkus);
  }
  if (item.Begin(Kind::kDetail)) {
    const Text fromHome = "=\"" + home;
    const Rewrite wholeAddresses[] = {{"=\"//", "=\"http://"}, {"=\"/", fromHome}};
    item.SaveDescription(StripDetailLinks(item.Inside(page, "<blockquote>")),
                         {.rewrites = wholeAddresses, .behind = " src=\""});
  }
}

}  // namespace vantorel

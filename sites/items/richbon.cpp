// 韩国饰品 Richbon
#include "item/item_download.h"
#include "item/page_parts.h"
#include "toolkit/web_text.h"

namespace vantorel {
namespace {

constexpr TextView kPictureFolder = "/shopimages/richbon/";

// The shop's pictures have no text: <img lazysrc=http://a.com/1.jpg alt=/>
constexpr Rewrite kDescriptionRewrites[] = {{"https://", "http://"}, {"\r\n\r\n"}, {" alt=/"}};

Text DescriptionOf(TextView page) {
  constexpr TextView kStart = "<TD align=center><BR><BR><BR><BR>";
  const Text html =
      Contains(page, kStart) ? Piece(page, kStart, "<BR><BR><BR><BR></TD>") : Text(page);
  return "\r\n<br><br><!--Vantorel Halvecor软件-->\r\n" + Rewritten(html, kDescriptionRewrites);
}

}  // namespace

void ScrapeRichbonItem(ItemDownload& item) {
  const Text id = item.Field("branduid");
  if (id.empty()) {
    item.UsePage({});
    return;
  }
  const Text page =
      item.ReadPage(kPictureFolder, {.encoding = Encoding::kGbk, .via = Via::kSession});
  item.Name({.title = id,
             .id = id,
             .layout = Layout::kSortedByBox,
             .folder = "richbon{id}_Vantorel",
             .belowLink = "\r\n"},
            RecordStyle::kMainOnly);
  if (item.Begin(Kind::kMain)) {
    constexpr TextView kEnd = "</table>";
    const Text gallery = item.InsideList(page, "\"detail_image", kEnd) + kEnd;
    const Text list = InsideOfList(gallery, "multi_image_thumb_list", kEnd).value_or(gallery);
    item.SaveMain(
        WholeAddresses(PictureAddresses(list), "http://" + GetUrlHost(item.link(), false, true)));
  }
  // All of the page may stand in for the description, but only that of an item.
  if (item.Begin(Kind::kDetail) && ContainsAny(page, {kPictureFolder, "\"detail_image"})) {
    item.SaveDescription(DescriptionOf(page),
                         {.rewrites = {}, .isPicture = HasPictureEnding, .showsBackgrounds = true});
  }
  if (item.IsRecognised() && item.Begin(Kind::kOther, g_otherImageFolder.get())) {
    item.SaveOther(PicturesOnPage(page));
  }
}

}  // namespace vantorel

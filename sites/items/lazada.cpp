// lazada商城
#include "item/item_download.h"

namespace vantorel {
namespace {

constexpr Letters kAny = Letters::kAnyCase;

// Every SKU has a gallery; the first is the item's.
std::vector<Text> MainPictures(TextView page) {
  const Text gallery = GetTextBetween(page, "skuGalleries\":{", "]");
  return Each(Addresses(gallery, "\"poster\":\""), [](const Text& address) {
    return UpTo(Remove(WholeAddress(address), "_120x120q75.jpg", kAny), "?");
  });
}

std::vector<PictureToSave> SkuPictures(TextView page) {
  std::vector<PictureToSave> pictures;
  for (const Text& entry : Pieces(Remove(Piece(page, "properties\":[", "]"), "\\"), "{")) {
    Text address = GetTextBetween(entry, "//", "\"");
    for (TextView variant : {"-webp-gallery_44x44", "-gallery_44x44", "-webp-gallery",
                             "-webp-_44x44", "-gallery", "-webp"}) {
      address = Remove(address, variant, kAny);
    }
    pictures.push_back(
        {address.empty() ? address : "https://" + address, Piece(entry, "name\":\"", "\"")});
  }
  return pictures;
}

Text DescriptionOf(TextView page) {
  constexpr TextView kBlock = "detail-content\">";
  constexpr Rewrite kRewrites[] = {{"data-original=", "src="},
                                   {"  ", " "},
                                   {"\"\r\n", "\""},
                                   {"\"\n", "\""},
                                   {"\"\r", "\""},
                                   {"\"src=", "\" src="},
                                   {"'", "\""},
                                   {"\"//", "\"https://"}};
  const Text html =
      Contains(page, kBlock) ? Piece(page, kBlock, "</div>") : Piece(page, "\"desc\":\"", "\",");
  return Rewritten(RemoveElements(Remove(html, "\\"), "<noscript>", "</noscript>"), kRewrites);
}

// The local page is the description, the remote one its pictures alone.
void SaveDescription(ItemDownload& item, const Text& html) {
  if (html.empty()) return;
  const DescriptionPage page(html);
  Text remote;
  for (size_t i = 0; i < page.addresses().size(); ++i) {
    const Text& address = page.addresses()[i];
    if (IsPictureAddress(address) && !page.IsLinkOrHost(i) && !IsUnwantedPicture(address))
      remote += PictureTag(WithHttps(address));
  }
  KindRules rules = item.RulesFor(Kind::kDetail);
  item.WriteDescriptionPages(item.SavePage(page, rules, {.address = WithHttps}), remote);
}

}  // namespace

void ScrapeLazadaItem(ItemDownload& item) {
  const Text page = item.ReadPage("Lazada");
  const Text& link = item.link();
  item.Name({.title = Replace(UpTo(TitleOf(page), " | "), "*", "×"),
             .id = Contains(link, ".htm") ? AfterLast("-" + UpTo(link, ".htm"), "-") : Text()});
  if (item.Begin(Kind::kMain)) item.SaveMain(MainPictures(page));
  if (item.Begin(Kind::kSku)) item.SaveSku(SkuPictures(page), {.repeatsToo = true});
  if (item.Begin(Kind::kDetail)) SaveDescription(item, item.Completed(DescriptionOf(page)));
  if (g_optRecordTitleUrl.on() && item.IsRecognised()) {
    item.WriteText(item.folder(), "下图记录.txt", item.title() + "\r\n" + link);
  }
}

}  // namespace vantorel

// lazada商城
#include "item/item_download.h"
#include "item/page_parts.h"
#include "toolkit/regex.h"

namespace vantorel {
namespace {

constexpr Letters kAny = Letters::kAnyCase;

// Every SKU has a gallery; the item's is "0", else the first. Its entries are pictures and videos,
// each with its "src"; older ones are pictures that have only a "poster", which is a video's cover
// today.
std::vector<Text> MainPictures(TextView page) {
  const Json galleries = Json::Behind(page, "skuGalleries\"");
  std::vector<Json> entries = galleries["0"].items();
  if (entries.empty() && !galleries.items().empty()) entries = galleries.items().front().items();
  std::vector<Text> addresses;
  for (const Json& entry : entries) {
    if (SameText(entry["type"].text(), "video")) continue;
    const Text address = FirstNotEmpty({entry["src"].text(), entry["poster"].text()});
    addresses.push_back(UpTo(Remove(WholeAddress(address), "_120x120q75.jpg", kAny), "?"));
  }
  return addresses;
}

Text FullSize(Text address) {
  for (TextView variant : {"-webp-gallery_44x44", "-gallery_44x44", "-webp-gallery", "-webp-_44x44",
                           "-gallery", "-webp"}) {
    address = Remove(address, variant, kAny);
  }
  return WithHttps(address);
}

// The properties and their values, which have the pictures, count alike for those without a name.
void AddSkus(const Json& properties, std::vector<PictureToSave>& skus) {
  if (properties.IsObject())
    skus.push_back({FullSize(properties["image"].text()), properties["name"].text()});
  for (const Json& part : properties.items()) AddSkus(part, skus);
}

std::vector<PictureToSave> SkuPictures(TextView page) {
  std::vector<PictureToSave> skus;
  for (const Json& properties : Json::AllBehind(page, "properties\"")) {
    if (skus.empty() && properties.IsList()) AddSkus(properties, skus);
  }
  return skus;
}

Text DescriptionOf(ItemDownload& item, TextView page) {
  constexpr TextView kKey = "\"desc\"";
  constexpr Rewrite kRewrites[] = {{"data-original=", "src="}, {"  ", " "},
                                   {"=\"\r\n", "=\""},         {"=\"\n", "=\""},
                                   {"=\"\r", "=\""},           {"\"src=", "\" src="}};
  Text html = item.Inside(page, "detail-content\">");
  if (html.empty() && Contains(page, kKey)) {
    item.verdict().FindPlace(Kind::kDetail);
    html = Json::Behind(page, kKey).text();
  }
  html = WithDoubleQuotes(RemoveElements(Remove(html, "\\"), "<noscript>", "</noscript>"));
  return Rewritten(Rewritten(html, kRewrites), kMissingHttpsRewrites);
}

// The local page is the description, the remote one its pictures alone.
void SaveDescription(ItemDownload& item, const Text& html) {
  if (html.empty()) return;
  const DescriptionPage page(html);
  Text remote;
  for (size_t i = 0; i < page.addresses().size(); ++i) {
    const Text& address = page.addresses()[i];
    if (IsPictureAddress(address) && !page.IsLinkOrHost(i) && !page.IsPlaceholder(i) &&
        !IsUnwantedPicture(address))
      remote += PictureTag(WithHttps(address));
  }
  KindRules rules = item.RulesFor(Kind::kDetail);
  item.WriteDescriptionPages(item.SavePage(page, rules, {.address = WithHttps}), remote);
}

}  // namespace

void ScrapeLazadaItem(ItemDownload& item) {
  const Text page = item.ReadPage("Lazada");
  item.Name({.title = Replace(UpTo(TitleOf(page), " | "), "*", "×"),
             .id = FirstMatch(item.bareLink(), R"(([^/-]*)\.htm)")});
  if (item.Begin(Kind::kMain)) item.SaveMain(MainPictures(page));
  if (item.Begin(Kind::kSku)) item.SaveSku(SkuPictures(page), {.repeatsToo = true});
  if (item.Begin(Kind::kDetail)) SaveDescription(item, item.Completed(DescriptionOf(item, page)));
  if (g_optRecordTitleUrl.on() && item.IsRecognised()) {
    item.WriteText(item.folder(), "下图记录.txt", item.title() + "\r\n" + item.link());
  }
}

}  // namespace vantorel

// 易贝, in every country. Its newer pages leave out the quotes of most attributes.
#include "browser/item_reader.h"
#include "item/item_download.h"
#include "item/page_parts.h"
#include "item/signs.h"
#include "toolkit/json.h"
#include "toolkit/regex.h"
#include "toolkit/web_text.h"

namespace vantorel {
namespace {

// i.ebayimg.com/thumbs/images/g/KEY/s-l140.webp: the key alone tells the picture.
Text FullSize(const Text& address) {
  const Text large = ReplacePattern(SecureAddress(address), R"(/s-l\d+\.(\w+).*$)", "/s-l1600.$1");
  return Replace(Replace(large, "/s-l1600.webp", "/s-l1600.jpg"), "/thumbs/images/", "/images/");
}

// One for each place in the gallery, since variations name their pictures by place. That of a
// video is empty.
std::vector<Text> Gallery(TextView page) {
  std::vector<Text> places;
  for (const Json& media : Json::Behind(page, "\"mediaList\"").items()) {
    const Text address =
        FirstNotEmpty({media.Find("zoomImg")["URL"].text(), media["image"].Find("URL").text()});
    places.push_back(media["video"] ? Text() : address);
  }
  if (Distinct(places).empty()) {
    places.clear();
    for (const Json& picture : Json::Behind(page, "\"imgArr\"").items()) {
      places.push_back(
          FirstNotEmpty({picture["maxImageUrl"].text(), picture["displayImgUrl"].text()}));
    }
  }
  // Without these lists there is the markup: the gallery, or the one picture of an old page.
  for (TextView word : {"data-zoom-src", "ux-image-carousel-item", "icImg"}) {
    if (!Distinct(places).empty()) break;
    for (const Text& element : ElementsWith(page, word)) {
      places.push_back(SourceOf(ElementWith(element, "<img"), {"data-zoom-src", "data-src"}));
    }
  }
  return Each(std::move(places), FullSize);
}

std::vector<PictureToSave> SkuPictures(TextView page, const std::vector<Text>& gallery) {
  std::vector<PictureToSave> pictures;
  const Json values = Json::Behind(page, "\"menuItemMap\"");
  for (const auto& [id, places] : Json::Behind(page, "\"menuItemPictureIndexMap\"").members()) {
    for (const Text& place : Distinct(places.texts())) {
      const auto index = static_cast<size_t>(IntegerOf(place));
      if (index < gallery.size())
        pictures.push_back({gallery[index], values[id]["valueName"].text()});
    }
  }
  return pictures;
}

Text Title(TextView page) {
  const Text title = FirstNotEmpty({TextOfElementWith(page, "x-item-title__mainTitle"),
                                    CutBetweenFromEnd(TitleOf(page), "| eBay", ""), TitleOf(page)});
  return Trim(title);
}

// The seller's own HTML, in a frame or, on some old pages, in the page itself.
Text Description(ItemDownload& item, TextView page) {
  const Text frame = SourceOf(ElementWith(page, "desc_ifr"));
  // The frame's page has one of these blocks, also for a description of words alone.
  const Sign sign = AnyOf({"ds_div", "x-item-description", IsBareMarkup});
  const Text html = frame.empty() ? ElementWith(page, "desc_div")
                                  : item.Read(frame, sign, {.via = Via::kWebRequest});
  // The page on disk has another encoding than this one names.
  return WithPlainPictures(RemoveTags(html, "<meta"),
                           [](const Text& img) { return SourceOf(img, {"data-src"}); });
}

Trouble Barrier(const Page& page) {
  return IsOrLeadsTo(page, {"/splashui/"}) ? Trouble::kLoginNeeded : Trouble::kNone;
}

}  // namespace

void ScrapeEbayItem(ItemDownload& item) {
  const auto holdsItem = [](const Text& page) {
    return Contains(page, "desc_ifr") || !Distinct(Gallery(page)).empty();
  };
  const Text page = item.UsePage(ReadOrAskUser(item.link(), {holdsItem, Barrier}));
  item.Name({.title = Title(page),
             .id = FirstMatch(UpToQuery(item.link()), R"(/(\d+)/?$)"),
             .folder = "易贝{id}_Vantorel",
             .shortcut = "易贝ID：{id}"});
  const std::vector<Text> gallery = Gallery(page);
  if (item.Begin(Kind::kMain)) item.SaveMain(gallery);
  const std::vector<PictureToSave> skus = SkuPictures(page, gallery);
  if (!skus.empty() && item.Begin(Kind::kSku))
    item.SaveSku(skus, {.shrunk = true, .repeatsToo = true});
  if (item.Begin(Kind::kDetail)) {
    // The page of a product that many sellers offer has no description.
    if (Contains(UpToQuery(item.link()), "/p/")) item.verdict().FindPlace(Kind::kDetail);
    // Styles and links of sellers' templates name pictures that the description doesn't show.
    item.SaveDescription(
        Description(item, page),
        {.rewrites = {}, .isPicture = [](const Text&) { return false; }, .everyImg = true});
  }
}

}  // namespace vantorel

#include "sites/items/amazon_page.h"

#include <algorithm>
#include <map>
#include <set>

#include "item/addresses.h"
#include "item/description.h"
#include "item/page_parts.h"
#include "toolkit/encoding.h"
#include "toolkit/html.h"
#include "toolkit/json.h"
#include "toolkit/names.h"
#include "toolkit/regex.h"
#include "toolkit/web_text.h"

namespace vantorel {
namespace {

constexpr Letters kAny = Letters::kAnyCase;

Text IdAtFront(TextView path) { return Trim(UpTo(UpTo(path, "/"), "?")); }

TextView NameOfTag(TextView tag) { return tag.substr(1, tag.find_first_of(" \t\r\n/<>", 1) - 1); }

// The page, cut in front of each tag that is wanted. The first part is what precedes them all.
std::vector<Text> SplitAtTags(TextView page, const std::function<bool(TextView tag)>& isWanted) {
  std::vector<Text> parts;
  size_t done = 0;
  for (size_t at = page.find('<'); at != kNotFound; at = page.find('<', at + 1)) {
    if (!isWanted(page.substr(at))) continue;
    parts.emplace_back(page.substr(done, at - done));
    done = at;
  }
  parts.emplace_back(page.substr(done));
  return parts;
}

// At tags of those names whose id begins so, wherever it stands among their attributes.
std::vector<Text> SplitAtIds(TextView page, std::initializer_list<TextView> names, TextView front) {
  return SplitAtTags(page, [&](TextView tag) {
    return std::ranges::count(names, NameOfTag(tag)) && AttributeOf(tag, "id").starts_with(front);
  });
}

// A tag whose class ends so keeps no other attribute, so that a cut can look for `ending">`.
Text WithClassAlone(TextView page, TextView ending) {
  if (!Contains(page, ending)) return page;
  std::vector<Text> parts =
      SplitAtTags(page, [&](TextView tag) { return AttributeOf(tag, "class").ends_with(ending); });
  for (Text& part : std::span(parts).subspan(1)) {
    part = "<" + Text(NameOfTag(part)) + " class=\"" + AttributeOf(part, "class") + "\">" +
           part.substr(StartTagOf(part).size());
  }
  return Join(parts, "");
}

Text Largest(const Text& hiRes, const Text& large, const Text& thumbnail) {
  constexpr Rewrite kSizes[] = {{"_SS40_", "_SL1500_"},
                                {"_US40_", "_SL1500_"},
                                {"_SR38,50_", "_SL1500_"},
                                {"._SX38_SY50_CR,0,0,38,50_"},
                                {" "},
                                {"\t"}};
  return WholeAddress(Rewritten(FirstNotEmpty({hiRes, large, thumbnail}), kSizes));
}

// Each entry of the list names one picture in several sizes.
std::vector<Text> LargestOfEach(const Json& list) {
  std::vector<Text> addresses;
  for (const Json& sizes : list.items()) {
    addresses.push_back(
        Largest(sizes["hiRes"].text(), sizes["large"].text(), sizes["thumb"].text()));
  }
  return Distinct(std::move(addresses));
}

// 'colorImages': { 'initial': […] }, the list alone, or 'initial': A.$.parseJSON('[…]')
Json GalleryOf(TextView page, TextView key) {
  const Json gallery = Json::Behind(page, key);
  if (gallery) return gallery.IsList() ? gallery : gallery["initial"];
  const Text call = UpTo(Piece(page, key), "colorToAsin");
  return Json::Parse(Json::Behind(call, "parseJSON").text());
}

// For a list that can't be read as data.
std::vector<Text> CutOutPictures(TextView page) {
  const TextView list = Contains(page, "'colorImages'") ? "'colorImages'" : "colorImages";
  const Text block = Remove(UpTo(Piece(page, list, "colorToAsin"), "colorImages"), "\\");
  std::vector<Text> addresses;
  for (const Text& entry : Pieces(block, "hiRes\":")) {
    const Text hiRes = Trim(entry).starts_with('"') ? Piece(entry, "\"") : Text();
    addresses.push_back(
        Largest(hiRes, Piece(entry, "\"large\":\"", "\""), Piece(entry, "\"thumb\":\"", "\"")));
  }
  return Distinct(std::move(addresses));
}

// As the page shows it. As names of files "#5" and "5#" would be one colour.
Text ColorName(TextView listed) { return Trim(UpTo(DecodeEntities(listed), ".jpg")); }

// Print-on-demand items number their variants: "MC_Assembly_1#B07ABC".
Text PlainId(TextView id) { return ReplacePattern(id, R"(\AMC_\w+#)", ""); }

// `before` is what leads up to the entry, and may open a link around it.
Text ColorId(TextView entry, TextView before, TextView shownId, TextView itemPath) {
  Text id = GetTextBetween(entry, "data-defaultAsin=\"", "\"");
  if (id.empty()) id = GetTextBetween(entry, "data-dp-url=\"" + Text(itemPath), "\"");
  if (id.empty() && Contains(entry, "data-dp-url=\"\"")) {  // the colour that the page shows
    id = shownId;
  }
  if (id.empty()) id = UpTo(AfterLast(before, "href=\"" + Text(itemPath)), "\"");
  return PlainId(IdAtFront(id));
}

std::vector<AmazonColor> OlderColors(Text page, TextView itemPath) {
  if (!Contains(page, "color_name_")) page = Replace(page, "size_name_", "color_name_");
  const std::vector<Text> parts = SplitAtIds(page, {"li", "div"}, "color_name_");
  const Text shownId = IdAtFront(Json::Behind(page, "\"productAsin\"").text());
  std::vector<AmazonColor> colors;
  for (size_t i = 1; i < parts.size(); ++i) {
    // No next entry ends the last one, which would take any address of the page for its swatch.
    const Text entry = i + 1 < parts.size() ? parts[i] : UpTo(parts[i], "</ul>");
    const Text name = Piece(entry, Contains(entry, "to select") ? "to select" : "alt=\"", "\"");
    AmazonColor color{.name = ColorName(name),
                      .id = ColorId(entry, parts[i - 1], shownId, itemPath)};
    if (Contains(entry, "http")) {
      color.swatch = DecodeEntities("http" + UpTo(UpTo(After(entry, "http"), "\""), ")"));
      color.largeSwatch = Contains(color.swatch, "_")
                              ? UpTo(color.swatch, "_") + "_UL1500_" + AfterLast(color.swatch, "_")
                              : color.swatch;
    }
    colors.push_back(std::move(color));
  }
  return colors;
}

// The data of all variants stand in a string of a script.
Text VariantData(TextView page) {
  constexpr TextView kCall = "parseJSON(", kKey = "\"colorToAsin\"";
  const size_t call = FindLast(page, kCall, Find(page, kKey));
  const Text data = call == kNotFound ? Text() : Json::Parse(page, call + kCall.size()).text();
  return Contains(data, kKey) ? data : Text(page);
}

bool HasAsWords(const Text& text, const Text& words) {
  return Contains(" " + text + " ", " " + words + " ");
}

// A variant is a colour, "Red", or one in a size or cut, "Men Red 2 l". The ids of variants named
// by their colour alone are those of another size.
void AddPicturesOfVariants(std::vector<AmazonColor>& colors, TextView page) {
  const Text data = VariantData(page);
  std::vector<Text> names;
  std::map<Text, std::vector<Text>> idsOf, picturesOf;  // by the name or id of a variant
  for (const auto& [name, list] : Json::Behind(data, "\"colorImages\"").members()) {
    names.push_back(ColorName(PlainId(name)));
    picturesOf[names.back()] = LargestOfEach(list);
  }
  for (const auto& [name, variant] : Json::Behind(data, "\"colorToAsin\"").members()) {
    const Text id = PlainId(variant["asin"].text()), color = ColorName(PlainId(name));
    if (!id.empty()) idsOf[color].push_back(id);
    if (picturesOf[id].empty()) picturesOf[id] = picturesOf[color];
  }
  for (const auto& [id, values] : Json::Behind(page, "\"dimensionValuesDisplayData\"").members()) {
    for (const Text& value : values.texts()) idsOf[ColorName(value)].push_back(PlainId(id));
  }
  // "Men Navy Blue" is no variant of "Blue" where there is a "Navy Blue" too.
  const auto isVariantOf = [&](const Text& name, const Text& color) {
    return HasAsWords(name, color) && std::ranges::none_of(colors, [&](const AmazonColor& other) {
             return other.name.size() > color.size() && HasAsWords(name, other.name);
           });
  };
  for (AmazonColor& color : colors) {
    std::vector<Text> keys = idsOf[color.name];
    if (color.id.empty() && !keys.empty()) color.id = keys.front();
    keys.insert(keys.begin(), {color.name, color.id});
    for (const Text& name : names) {
      if (isVariantOf(name, color.name)) keys.push_back(name);
    }
    for (const Text& key : keys) {
      if (color.pictures.empty()) color.pictures = picturesOf[key];
    }
  }
  // Other pages than those of clothes list only the first picture of a colour.
  const auto hasSeveral = [](const AmazonColor& color) { return color.pictures.size() > 1; };
  const auto several = std::ranges::count_if(colors, hasSeveral);
  const bool listsAll = several > 1 || (several == 0 && AmazonPictures(page).size() < 2);
  for (AmazonColor& color : colors) {
    color.hasAllPictures = hasSeveral(color) || (listsAll && !color.pictures.empty());
  }
}

// "a._SS64_.jpg" is a small copy of "a.jpg".
Text WithoutSize(const Text& address) {
  const size_t size = Find(address, "._", FindLast(address, "/"));
  return size == kNotFound ? address : address.substr(0, size) + ("." + AfterLast(address, "."));
}

// Pages without a gallery, as those of books, still show one picture.
Text ShownPicture(TextView page) {
  for (TextView id : {"landingImage", "imgBlkFront", "ebooksImgBlkFront"}) {
    const Text img = ElementWith(page, " id=\"" + Text(id) + "\"");
    const Text sizes = Replace(AttributeOf(img, "data-a-dynamic-image"), "&quot;", "\"");
    const Text address =
        FirstNotEmpty({AttributeOf(img, "data-old-hires"), WithoutSize(Piece(sizes, "\"")),
                       WithoutSize(SourceOf(img))});
    if (!address.empty()) return SecureAddress(address);
  }
  return {};
}

// <li data-asin="ID"><span id="color_name_0"><img alt="Red" src="…" class="swatch-image">, where
// the span stands several times and the <li> may be missing.
std::vector<AmazonColor> NewerColors(TextView page) {
  const std::vector<Text> parts = SplitAtIds(page, {"span"}, "color_name_");
  std::vector<AmazonColor> colors;
  std::set<Text> known;
  Text id;  // of the <li> that is open
  for (size_t i = 1; i < parts.size(); ++i) {
    const Text& before = parts[i - 1];
    if (Contains(before, "<li")) id = AttributeOf("<li" + AfterLast(before, "<li"), "data-asin");
    if (Contains(AfterLast("<li" + before, "<li"), "</li>")) id.clear();
    const Text number = UpTo(AttributeOf(parts[i], "id"), "-");
    for (const Text& img : ElementsWith(UpTo(parts[i], "</li>"), "<img")) {
      if (!Contains(img, "swatch-image") || !known.insert(number).second) continue;
      const Text swatch = SourceOf(img, {"data-src"});
      colors.push_back({.name = ColorName(AttributeOf(img, "alt")),
                        .id = PlainId(id),
                        .swatch = swatch,
                        .largeSwatch = WithoutSize(swatch)});
    }
  }
  return colors;
}

Text WithoutNoscript(TextView html) { return RemoveElements(html, "<noscript>", "</noscript>"); }

// The seller's own text.
Text WrittenDescription(TextView page) {
  constexpr TextView kId = "productDescription";
  for (const Text& part : SplitAtIds(page, {"div"}, kId)) {
    if (AttributeOf(part, "id") == kId && Contains(AttributeOf(part, "class"), "a-section")) {
      return UpTo(part.substr(StartTagOf(part).size()), "<style type=\"text/css\">");
    }
  }
  const Text wrapped = Piece(WithClassAlone(page, "productDescriptionWrapper"),
                             "productDescriptionWrapper\">", "  <div class=\"emptyClear");
  if (!wrapped.empty()) return wrapped;
  const Text encoded =
      Piece(page, "productDescriptionWrapper%22%3E", "%3Cdiv%20class%3D%22emptyClear%22%3E");
  return Utf8BytesToGbkText(PercentDecode(encoded));
}

// What pages without one have in its place.
Text OtherDescription(TextView page) {
  Text html = Join(InsidesOf(page, "aplus-3p-fixed-width"), "");
  if (html.empty()) {
    const Text rest =
        FirstNotEmpty({After(page, "bucketDivider\"/>"),
                       After(WithClassAlone(page, "bucketDivider"), "bucketDivider\">")});
    const std::vector<Text> parts = SplitAtIds(rest, {"div"}, "important-information_feature_div");
    if (parts.size() > 1) html = parts.front();
  }
  html = WithoutNoscript(html);
  return html.empty() ? GetTextBetween(page, "Product details", "<!--rbd-->") : html;
}

// "grey-pixel.gif" and "transparent-pixel._V192234675_.gif" keep a place free, as that of a picture
// which is loaded later.
bool IsSpacer(TextView address) {
  const Text name = AfterLast(address, "/");
  return ContainsAny(name, {".gif"}) &&
         ContainsAny(name, {"pixel", "transparent", "spacer", "blank"});
}

// Some stand in an attribute, as markup of their own. Those in a <video> are for browsers that
// can't play it.
std::vector<Text> PicturesIn(TextView html) {
  std::vector<Text> addresses;
  const Text shown = RemoveElements(html, "<video", "</video>");
  for (const Text& img : Pieces(Replace(shown, "<img", "<img", kAny), "<img"))
    addresses.push_back(SourceOf("<img" + img, {"data-original", "data-a-hires"}));
  std::erase_if(addresses, [](const Text& address) {
    return IsSpacer(address) || !(Contains(address, "/images/") || HasPictureEnding(address));
  });
  return addresses;
}

// Devices are compared with others of their maker, in a table or by linked pictures.
Text WithoutOtherModels(Text html, TextView id) {
  for (const Text& table : ElementsWith(html, "<table")) {
    if (ContainsAny(table, {"/dp/", "/gp/product/", "comparison"})) html = Remove(html, table);
  }
  for (const Text& link : ElementsWith(html, "<a ")) {
    const bool isOwn = Contains(link, id);
    if (ContainsAny(link, {"/dp/", "/gp/product/"}) && !isOwn) html = Remove(html, link);
  }
  return html;
}

// Newer pages show them beside the seller's text, with thumbnails of the maker's other goods.
std::vector<Text> PicturesOfMaker(TextView page) {
  Text html;
  for (TextView section : {" id=\"aplus_feature_div\"", " id=\"aplus3p_feature_div\""}) {
    html += Join(ElementsWith(page, section), "");
  }
  // btfContent1_feature_div, btfContent2_feature_div, …
  html += WithoutOtherModels(Join(ElementsWith(page, " id=\"btfContent"), ""),
                             AmazonItemId(page, "/dp/"));
  return Without(Distinct(PicturesIn(WithoutNoscript(html))), "_AC_SR");
}

Text PictureTags(const std::vector<Text>& addresses) {
  return Join(Each(addresses, PictureTag), "");
}

Text Reduced(TextView html) {
  constexpr Rewrite kShown[] = {{"\r\n\r\n"}, {"display:none;", " "}, {"height=\"50\""}};
  return Contains(html, "<img") ? PictureTags(PicturesIn(html)) : Rewritten(html, kShown);
}

}  // namespace

TextView AmazonItemPath(TextView link) { return Contains(link, "/dp/") ? "/dp/" : "/gp/product/"; }

// The first address on a page may be that of an advertised item, so its order form and its own
// address come first.
Text AmazonItemId(TextView page, TextView itemPath) {
  const Text own = AttributeOf(ElementWith(UpTo(page, "<body"), "rel=\"canonical\""), "href");
  return IdAtFront(
      FirstNotEmpty({AttributeOf(ElementWith(page, " id=\"ASIN\""), "value"),
                     After(own, AmazonItemPath(own)), GetTextBetween(page, itemPath, "\"")}));
}

// The sections stand there also when they are empty.
bool LacksLowerHalf(TextView page) {
  return Contains(page, " id=\"dp-container\"") &&
         !ContainsAny(page, {" id=\"aplus_", " id=\"productDescription_", " id=\"bookDescription_",
                             " id=\"productDetails_", " id=\"detailBullets_",
                             " id=\"legal_feature_div", " id=\"btfContent"});
}

Text AmazonTitle(TextView page, TextView host) {
  // A hidden field of the order form has the id of the heading too.
  Text title = TextOfElementWith(RemoveTags(page, "<input"), " id=\"productTitle\"");
  if (title.empty()) title = Json::Behind(page, "],\"title\"").text();
  if (title.empty()) {  // "Amazon.com: Title: Department"
    title = GetTextBetween(Replace(page, "</title>", ":", kAny), After(host, "www.") + ": ", ":");
  }
  return Trim(Remove(title, "\\"));
}

std::vector<Text> AmazonPictures(TextView page) {
  for (TextView key : {"'colorImages'", "colorImages", "\"colorImages\""}) {
    std::vector<Text> addresses = LargestOfEach(GalleryOf(page, key));
    if (!addresses.empty()) return addresses;
  }
  const std::vector<Text> addresses = CutOutPictures(page);
  return addresses.empty() ? Distinct({ShownPicture(page)}) : addresses;
}

Text AmazonMainVideo(TextView page) {
  for (const Json& videos : Json::AllBehind(VariantData(page), "\"videos\"")) {
    for (const Text& address : videos.texts("url")) return address;
  }
  return {};
}

std::vector<AmazonColor> AmazonColors(TextView page, TextView itemPath) {
  std::vector<AmazonColor> colors = NewerColors(page);
  if (colors.empty()) colors = OlderColors(page, itemPath);
  if (!colors.empty()) AddPicturesOfVariants(colors, page);
  for (size_t i = 0; i < colors.size(); ++i)
    colors[i].name = FirstNotEmpty({CleanTitleForFileName(colors[i].name), NumberText(i + 1)});
  return colors;
}

Text AmazonFeatureList(TextView page) {
  constexpr Rewrite kPlain[] = {
      {"<span class=\"a-list-item\">", "", kAny}, {"</span>", "", kAny}, {"\t"}};
  // Newer pages have lists of the older kind too, but for insurances.
  constexpr TextView kFeatures = " id=\"feature-bullets\"", kOlder = "a-vertical a-spacing-none";
  const Text entries =
      Contains(page, kFeatures)
          ? After(Piece(InsideOf(page, kFeatures).value_or(""), "<ul", "</ul>"), ">")
          : Piece(WithClassAlone(page, kOlder), kOlder + Text("\">"), "</ul>");
  return entries.empty() ? entries : "<ul>" + Rewritten(entries, kPlain) + "</ul>";
}

Text AmazonDescription(TextView page) {
  const Text written = Reduced(WithoutNoscript(WrittenDescription(page)));
  std::vector<Text> ofMaker = PicturesOfMaker(page);
  std::erase_if(ofMaker,
                [&](const Text& address) { return Contains(written, PictureTag(address)); });
  if (!ofMaker.empty()) return written + PictureTags(ofMaker);
  return written.empty() ? Reduced(OtherDescription(page)) : written;
}

}  // namespace vantorel

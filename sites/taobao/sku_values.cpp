#include "sites/taobao/sku_values.h"

#include <algorithm>

#include "item/addresses.h"
#include "sites/taobao/item_page.h"
#include "sites/taobao/picture_address.h"
#include "toolkit/names.h"
#include "toolkit/search.h"
#include "toolkit/web_text.h"

namespace vantorel {
namespace {

constexpr auto kExact = Letters::kExact;

struct NameMarks {
  TextView start, end = "\"";
};
constexpr NameMarks kSpan{"<span>", "</span>"}, kConfig{"name\":\""}, kPictureText{"alt=\""},
    kTitle{"title=\""}, kPictureTitle{"title=\"", "\" bigpic="};

// The first one whose marker is on the page.
struct ListLayout {
  TextView marker;
  NameMarks name, otherName = {};
  size_t large = 0;           // see PictureOfValue
  bool everyList = false;     // not only the one behind the first marker
  bool wideBrackets = false;  // they stay in file names that way, others go
};
constexpr ListLayout kLists[] = {
    {.marker = "tb-img", .name = kSpan, .wideBrackets = true},
    {"prop prop-single", kConfig, kPictureText, 1},
    {">颜色</dt>", {"title=\"", "\"><img"}, kTitle},
    {">颜色</span>", kConfig, kPictureText, 1},
    {"sku-attr sku-color clearfix", kConfig, kPictureTitle},
    {.marker = "sku-attr-list util-clearfix",
     .name = kConfig,
     .otherName = kPictureTitle,
     .everyList = true},
};

// The start marker may stand in front of other texts as well: the last one counts.
Text NameBetween(TextView html, const NameMarks& marks) {
  if (marks.start.empty()) return {};
  const Text name = GetTextBetween(html, marks.start, marks.end, 0, kExact);
  return Contains(name, marks.start) ? AfterLast(name, marks.start) : name;
}

// The full-size picture among the addresses beside a value's name, or nothing. `large` tells which
// one it is, from 0, where a value has several.
Text PictureOfValue(TextView html, size_t large = 0) {
  constexpr Rewrite kWhole[] = {{"'", "\""},           {")", "\""},
                                {"&quot;", "\""},      {"(//", "(http://"},
                                {"\"//", "\"http://"}, {"https://", "http://", Letters::kAnyCase}};
  std::vector<Text> pictures = QuotedAddresses(Rewritten(html, kWhole));
  std::erase_if(pictures, [](const Text& address) {
    return !IsItemPicture(address) || Contains(address, "lazyload.png");
  });
  if (pictures.empty()) return {};
  return FullSizePicture(pictures[std::min(large, pictures.size() - 1)]);
}

Text PictureAt(TextView address) { return PictureOfValue("\"" + Text(address) + "\""); }

// Tmall's pages list the pictures apart from the values.
Text TmallPicture(TextView page, TextView id) {
  for (const Text& key : {id + Text(";\":[\""), id + Text("\":{\"colorMaterialImg\":\""),
                          "\"" + Text(id) + "\":\""}) {
    const Text address = PictureAt(GetTextBetween(page, key, "\"", 0, kExact));
    if (!address.empty()) return address;
  }
  return {};
}

// The values of a page in one of kLists.
class ListReader {
 public:
  ListReader(TextView page, TextView link, const ListLayout& layout)
      : page_(page),
        layout_(layout),
        isTmall_(Contains(link, "tmall")),
        named_(NamedValues(page)) {}

  std::vector<SkuValue> Values() const {
    const Text list = layout_.everyList ? Join(Pieces(page_, layout_.marker, "</ul>"), "")
                                        : Piece(page_, layout_.marker, "</ul>");
    const std::vector<SkuValue> listed = ValuesOf(Pieces(list, "<li", "</li>"));
    // Values that are no list items stand in front of the page's next list, whatever that holds.
    // One picture there may be an icon beside the label.
    const Text front = UpTo(list, "<li");
    const Text closed = UpTo(UpTo(front, "</table>"), "</dl>");
    const std::vector<SkuValue> others = ValuesOutsideList(closed);
    const size_t enough = closed.size() < front.size() ? 1 : 2;
    return listed.empty() || others.size() >= enough ? others : listed;
  }

 private:
  // What encloses one value differs, so the cut is taken that gives the most pictures a name.
  std::vector<SkuValue> ValuesOutsideList(TextView block) const {
    std::vector<SkuValue> best;
    const auto consider = [&](TextView marker, bool markerEndsValue) {
      if (marker.empty()) return;
      std::vector<Text> pieces = Split(block, marker);
      for (Text& piece : pieces) piece = markerEndsValue ? piece + marker : marker + piece;
      if (!markerEndsValue && !pieces.empty()) pieces.erase(pieces.begin());
      std::vector<SkuValue> values = ValuesOf(pieces);
      // Nothing but its name tells a value from an icon here.
      std::erase_if(values, [](const SkuValue& value) { return value.name.empty(); });
      if (values.size() > best.size()) best = std::move(values);
    };
    for (const TextView start : {"data-value=\"", "<tr", "<dd", "<td", "<div", "<a "}) {
      consider(start, false);
    }
    consider(layout_.name.start, false);
    if (layout_.name.end != "\"") consider(layout_.name.end, true);
    consider("<img", false);
    return best;
  }

  std::vector<SkuValue> ValuesOf(const std::vector<Text>& pieces) const {
    std::vector<SkuValue> values;
    for (const Text& html : pieces) {
      const Text id = GetTextBetween(html, "data-value=\"", "\"");
      Text address = isTmall_ && !id.empty() ? TmallPicture(page_, id) : Text();
      if (address.empty()) address = PictureOfValue(html, layout_.large);
      if (!address.empty()) values.push_back(ValueOf(html, id, address));
    }
    return values;
  }

  SkuValue ValueOf(TextView html, const Text& id, const Text& address) const {
    Text name = NameBetween(html, layout_.name);
    if (name.empty()) name = NameBetween(html, layout_.otherName);
    // Taobao's lists show the site's own word for a colour that the seller has renamed.
    const auto own = std::ranges::find(named_, id, &NamedValue::id);
    if (own != named_.end() && !own->name.empty() && (!isTmall_ || name.empty())) {
      return PicturedValue(own->name, address, id);
    }
    SkuValue value = PicturedValue(name, address, id);
    constexpr Rewrite kWide[] = {{"\"", "）"}, {")", "）"}, {"(", "（"}};
    if (layout_.wideBrackets) value.name = CleanTitleForFileName(Rewritten(name, kWide));
    return value;
  }

  const TextView page_;
  const ListLayout& layout_;
  const bool isTmall_;
  const std::vector<NamedValue> named_;
};

std::vector<SkuValue> PicturedValuesOn(TextView page, TextView link) {
  const Text labelled = PageForSkuLists(page, link);
  const auto layout = std::ranges::find_if(
      kLists, [&](const ListLayout& list) { return Contains(labelled, list.marker); });
  std::vector<SkuValue> values;
  if (layout != std::end(kLists)) values = ListReader(labelled, link, *layout).Values();
  if (values.empty()) values = OfferValues(Json::Behind(page, "skuProps\""), PictureAt);
  return values.empty() ? PropertyValues(page, PictureAt) : values;
}

void AddOfferValues(const Json& data, ToFullSize fullSize, std::vector<SkuValue>& values) {
  // The key of the picture has changed over the years.
  Text picture = fullSize(data["imageUrl"].text());
  for (const auto& [key, value] : data.members()) {
    if (picture.empty() && IsItemPicture(WholeAddress(value.text()))) {
      picture = fullSize(value.text());
    }
  }
  if (data["name"] && !picture.empty()) {
    values.push_back(PicturedValue(data["name"].text(), picture));
    return;
  }
  for (const Json& part : data.items()) AddOfferValues(part, fullSize, values);
}

}  // namespace

SkuValue PicturedValue(Text nameOnPage, Text address, Text id) {
  return {std::move(id), CleanTitleForFileName(nameOnPage), nameOnPage, std::move(address)};
}

std::vector<SkuValue> SkuValues(TextView page, TextView link) {
  std::vector<SkuValue> values = PicturedValuesOn(page, link);
  for (SkuValue& value : values) value.sizes = SizesBeside(page, value.nameOnPage);
  return values;
}

std::vector<Text> SizesBeside(TextView page, TextView nameOnPage) {
  if (nameOnPage.empty()) return {};
  // "红色>S" and "棉>红色>S" with their ">" escaped, but not "深红色>S".
  constexpr TextView kSign = "\\u0026gt;";
  const Text key = Text(nameOnPage) + kSign;
  std::vector<Text> found;
  for (size_t at = Find(page, key); at != kNotFound; at = Find(page, key, at + key.size())) {
    const TextView before = page.substr(0, at), behind = page.substr(at + key.size());
    if (before.ends_with('"') || before.ends_with(kSign)) {
      found.push_back(Replace(UpTo(behind, "\""), kSign, " "));
    }
  }
  if (found.empty()) {  // "S 红色 ",
    found = Split(page, " " + Text(nameOnPage) + " \",");
    if (!found.empty()) found.pop_back();
    for (Text& size : found) size = AfterLast(size, "\"");
  }
  return Distinct(std::move(found));  // pages tell each combination several times
}

std::vector<SkuValue> OfferValues(const Json& properties, ToFullSize fullSize) {
  std::vector<SkuValue> values;
  AddOfferValues(properties, fullSize, values);
  return values;
}

std::vector<SkuValue> PropertyValues(TextView page, ToFullSize fullSize) {
  std::vector<SkuValue> values;
  for (const Json& list : Json::AllBehind(page, "skuPropertyValues\"")) {
    for (const Json& value : list.items()) {
      const Text picture = fullSize(value.Find("skuPropertyImagePath").text());
      Json name = value.Find("propertyValueDisplayName");
      if (!name) name = value["skuPropertyValueTips"];
      if (!picture.empty()) values.push_back(PicturedValue(name.text(), picture));
    }
    if (!values.empty()) break;
  }
  return values;
}

std::vector<NamedValue> NamedValues(TextView page) {
  std::vector<NamedValue> values;
  for (const auto& [id, name] : Json::Behind(page, "propertyMemoMap").members()) {
    values.push_back({id, name.text(), PictureOfValue(ListItemOf(page, id))});
  }
  return values;
}

Text ListItemOf(TextView page, TextView id) {
  return GetTextBetween(page, "data-value=\"" + Text(id) + "\"", "</li>");
}

}  // namespace vantorel

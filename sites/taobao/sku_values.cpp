#include "sites/taobao/sku_values.h"

#include <algorithm>

#include "item/item_download.h"
#include "sites/taobao/item_page.h"
#include "sites/taobao/picture_address.h"
#include "toolkit/names.h"
#include "toolkit/search.h"
#include "toolkit/web_text.h"

namespace vantorel {
namespace {

constexpr auto kExact = Letters::kExact;

struct NameMarks {
  TextView start, end;
};
constexpr NameMarks kSpan{"<span>", "</span>"}, kConfig{"name\":\"", "\"}' data"},
    kPictureText{"alt=\"", "\">"}, kPictureTitle{"title=\"", "\" bigpic="};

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
    {">颜色</dt>", {"title=\"", "\"><img"}},
    {">颜色</span>", kConfig, kPictureText, 1},
    {"sku-attr sku-color clearfix", kConfig, kPictureTitle},
    {.marker = "sku-attr-list util-clearfix",
     .name = kConfig,
     .otherName = kPictureTitle,
     .everyList = true},
};

// The first list that has pictures.
struct ScriptLayout {
  TextView marker, end, name;
  TextView picture = {};  // where a value has other addresses as well
};
constexpr ScriptLayout kScripts[] = {
    {"skuProps\":[", "}],", "name\":\""},
    {"skuPropertyValues\":[", "]", "propertyValueDisplayName\":\"", "skuPropertyImagePath\":\""},
};

// The start marker may stand in front of other texts as well: the last one counts.
Text NameBetween(TextView html, const NameMarks& marks) {
  const Text name = GetTextBetween(html, marks.start, marks.end, 0, kExact);
  return Contains(name, marks.start) ? AfterLast(name, marks.start) : name;
}

// Tmall's pages list the pictures apart from the values.
Text TmallPicture(TextView page, TextView id) {
  for (const Text& key : {id + Text(";\":[\""), id + Text("\":{\"colorMaterialImg\":\""),
                          "\"" + Text(id) + "\":\""}) {
    const Text address = WholeAddress(GetTextBetween(page, key, "\"", 0, kExact));
    if (IsItemPicture(address)) return FullSizePicture(address);
  }
  return {};
}

void AddValue(std::vector<SkuValue>& values, Text id, Text nameOnPage, Text address,
              bool wideBrackets = false) {
  if (address.empty()) return;
  constexpr Rewrite kWide[] = {{"\"", "）"}, {"(", "（"}};  // double quotes were closing brackets
  const Text name = CleanTitleForFileName(wideBrackets ? Rewritten(nameOnPage, kWide) : nameOnPage);
  values.push_back({std::move(id), name, std::move(nameOnPage), std::move(address)});
}

std::vector<SkuValue> ListedValues(TextView page, TextView link, const ListLayout& layout) {
  const bool isTmall = Contains(link, "tmall");
  const Text list = layout.everyList ? Join(Pieces(page, layout.marker, "</ul>"), "")
                                     : Piece(page, layout.marker, "</ul>");
  const std::vector<NamedValue> named = NamedValues(page);
  std::vector<SkuValue> values;
  // Sites write alt="红" >, and browsers alt="红">.
  for (const Text& item : Pieces(Replace(list, "\" >", "\">"), "<li", "</li>")) {
    const Text id = GetTextBetween(item, "data-value=\"", "\"");
    Text name = NameBetween(item, layout.name);
    if (name.empty() && !layout.otherName.start.empty()) name = NameBetween(item, layout.otherName);
    if (name.empty()) {
      const auto known = std::ranges::find(named, id, &NamedValue::id);
      if (known != named.end()) name = known->name;
    }
    Text address = isTmall && !id.empty() ? TmallPicture(page, id) : Text();
    if (address.empty()) address = PictureOfValue(item, layout.large);
    AddValue(values, id, name, address, layout.wideBrackets);
  }
  return values;
}

// A text in a script ends in front of a comma: it may hold double quotes that were closing
// brackets.
Text ScriptText(TextView entry, TextView key) { return Piece(entry + Text(","), key, "\","); }

}  // namespace

std::vector<SkuValue> SkuValues(TextView page, TextView link) {
  for (const ListLayout& layout : kLists) {
    if (Contains(page, layout.marker)) return ListedValues(page, link, layout);
  }
  const Text script = NormaliseItemPageColons(page);
  for (const ScriptLayout& layout : kScripts) {
    for (const Text& list : Pieces(script, layout.marker, layout.end)) {
      std::vector<SkuValue> values;
      for (const Text& entry : Pieces(list, "{", "}")) {
        const Text picture =
            layout.picture.empty() ? entry : "\"" + ScriptText(entry, layout.picture) + "\"";
        AddValue(values, {}, ScriptText(entry, layout.name), PictureOfValue(picture));
      }
      if (!values.empty()) return values;
    }
  }
  return {};
}

std::vector<Text> SizesBeside(TextView page, TextView nameOnPage) {
  if (nameOnPage.empty()) return {};
  // "红色\u0026gt;S", or "S 红色 ",
  std::vector<Text> found = Pieces(page, "\"" + Text(nameOnPage) + "\\u0026gt;", "\"");
  if (found.empty()) {
    found = Split(page, " " + Text(nameOnPage) + " \",");
    if (!found.empty()) found.pop_back();
    for (Text& size : found) size = AfterLast(size, "\"");
  }
  std::vector<Text> sizes;  // pages tell each combination several times
  for (Text& size : found) {
    if (!size.empty() && std::ranges::find(sizes, size) == sizes.end()) sizes.push_back(size);
  }
  return sizes;
}

std::vector<NamedValue> NamedValues(TextView page) {
  std::vector<NamedValue> values;
  for (const Text& entry : Split(GetTextBetween(page, "propertyMemoMap: {\"", "\"}"), "\",\"")) {
    values.push_back({UpTo(entry, "\":\""), After(entry, "\":\"")});
  }
  return values;
}

Text PictureOfValue(TextView html, size_t large) {
  constexpr Rewrite kWhole[] = {{"'", "\""},           {"(//", "(http://"},
                                {"\"//", "\"http://"}, {"https://", "http://", Letters::kAnyCase},
                                {".jpg_640x640"},      {".jpg_80x80"}};
  std::vector<Text> pictures = QuotedAddresses(Rewritten(html, kWhole));
  std::erase_if(pictures, [](const Text& address) {
    return !IsItemPicture(address) || Contains(address, "lazyload.png");
  });
  if (pictures.empty()) return {};
  return FullSizePicture(pictures[std::min(large, pictures.size() - 1)]);
}

}  // namespace vantorel

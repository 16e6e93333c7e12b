#include "item/page_parts.h"

#include <algorithm>

#include "item/addresses.h"
#include "item/description.h"
#include "item/img_source.h"
#include "toolkit/html.h"
#include "toolkit/regex.h"

namespace vantorel {
namespace {

Json ListNamedIn(const Json& data, TextView name, TextView key) {
  const auto isNamed = [&](const Text& text) { return EndsWith(Trim(text), name); };
  const Json list = data[key];
  if (!list.items().empty() && std::ranges::any_of(data.texts(), isNamed)) return list;
  for (const Json& part : data.items()) {
    if (const Json found = ListNamedIn(part, name, key)) return found;
  }
  return {};
}

// Some lists have links to their pictures alone.
bool HasPictures(const Text& html) {
  return Contains(html, "<img", Letters::kAnyCase) || HasPictureEnding(html);
}

}  // namespace

Text ElementWith(TextView page, TextView word) {
  const std::vector<Text> elements = ElementsWith(page, word);
  return elements.empty() ? Text() : elements.front();
}

Text TextOfElementWith(TextView page, TextView word) {
  return TrimLineBreaks(Replace(ElementWith(page, word), "&nbsp;", " "));
}

Text FirstNotEmpty(std::initializer_list<Text> texts) {
  for (const Text& text : texts) {
    if (!text.empty()) return text;
  }
  return {};
}

Text OnOneLine(TextView text) {
  constexpr Rewrite kBreaks[] = {{"\r"}, {"\n", " "}, {"\t", " "}, {"<br/>", " "}, {"<br>", " "}};
  return Trim(Rewritten(DecodeEntities(text), kBreaks));
}

Text SecureAddress(TextView address, TextView base) {
  const Text path = RemoveLineBreaks(Remove(address, "\\"));
  return path.starts_with("//") ? "https:" + path : WholeAddress(path, base);
}

Text SourceOf(TextView img, std::initializer_list<TextView> lazy) {
  for (TextView name : lazy) {
    // Once the picture is loaded, the attribute may say "done".
    const Text address = AttributeOf(img, name);
    if (Contains(address, "/")) return SecureAddress(address);
  }
  return SecureAddress(WrittenSourceOf(img));
}

Text WrittenSourceOf(TextView img) {
  const std::optional<ImgSource> real = RealSourceOf(StartTagOf(img));
  return real ? DecodeEntities(real->value) : Text();
}

Text AttributeIn(TextView page, TextView mark, TextView name) {
  for (const ListedTag& listed : TagsWith(page, mark)) {
    if (Text value = AttributeOf(listed.tag, name); !value.empty()) return value;
  }
  return {};
}

std::vector<Text> AttributesIn(TextView html, TextView name) {
  std::vector<Text> values;
  for (const ListedTag& listed : TagsWith(html, name)) {
    if (Text value = RemoveBlanks(AttributeOf(listed.tag, name)); !value.empty())
      values.push_back(std::move(value));
  }
  return values;
}

std::vector<PictureToSave> PicturesIn(TextView html, TextView attribute,
                                      std::initializer_list<TextView> names) {
  std::vector<PictureToSave> pictures;
  for (const ListedTag& listed : TagsWith(html, attribute)) {
    const bool isNamed = names.size() > 0;
    pictures.push_back(
        {AttributeOf(listed.tag, attribute), isNamed ? listed.NameIn(names) : Text()});
  }
  return pictures;
}

std::vector<PictureToSave> PicturesWith(TextView html, TextView mark,
                                        std::initializer_list<TextView> names) {
  std::vector<PictureToSave> pictures;
  for (const ListedTag& listed : TagsWith(html, mark))
    pictures.push_back({WrittenSourceOf(ElementWith(listed.entry, "<img")), listed.NameIn(names)});
  return pictures;
}

std::vector<Text> PictureAddresses(TextView html) {
  std::vector<Text> addresses;
  for (const ListedTag& img : TagsWith(html, "<img"))
    addresses.push_back(RemoveBlanks(WrittenSourceOf(img.tag)));
  return addresses;
}

Text VideoIn(TextView html) {
  for (const Text& video : ElementsWith(html, "<video")) {
    const Text address = FirstNotEmpty({SourceOf(video), SourceOf(ElementWith(video, "<source"))});
    if (address.starts_with("http") && !Contains(address, ".m3u8")) return address;
  }
  return {};
}

Text WithPlainPictures(TextView html, const std::function<Text(const Text& img)>& source) {
  const Text markup =
      Replace(RemoveElements(html, "<script", "</script>"), "<img", "<img", Letters::kAnyCase);
  Text plain;
  size_t done = 0;
  for (const Text& img : ElementsWith(markup, "<img")) {
    if (!img.starts_with("<img")) continue;
    const size_t at = Find(markup, img, done);
    if (at == kNotFound) break;
    plain.append(markup, done, at - done);
    done = at + img.size();
    const Text address = source(img);
    if (address.empty()) continue;
    plain += "<img src=\"" + Replace(address, "\"", "%22") + "\"";
    for (TextView name : {"width", "height", "style", "align", "alt", "usemap"}) {
      // 27" in an alt text is not 27', but styles take either kind.
      const Text value = Replace(AttributeOf(img, name), "\"", name == "alt" ? "&quot;" : "'");
      if (!value.empty()) plain += " " + Text(name) + "=\"" + value + "\"";
    }
    plain += ">";
  }
  return plain.append(markup, done);
}

Text WithPlainPictures(TextView html) {
  return WithPlainPictures(html, [](const Text& img) { return SourceOf(img); });
}

Text WithLineEndsOf(TextView page, TextView marker) {
  return Contains(page, marker) ? Text(marker) : Remove(marker, "\r");
}

std::optional<Text> InsideOfList(TextView page, TextView mark) {
  const std::vector<Text> elements = ElementsWith(page, mark);
  if (elements.empty()) return std::nullopt;
  // The arrow beside a list, or its heading, often has a mark that begins like that of the list.
  const auto marked = std::ranges::find_if(elements, HasPictures);
  if (marked != elements.end()) {
    const Text list = ElementWith(*marked, "<ul");
    return InsideOf(HasPictures(list) ? list : *marked, "<");
  }
  const Text& first = elements.front();
  const Text inside = RemoveLineBreaks(InsideOf(first, "<").value_or(""));
  if (inside.empty() && StartsWith(first, "<div", Letters::kAnyCase)) return inside;
  // It stands behind them, in the same <div>.
  const Text behind = "<div>" + After(MarkupOf(page), first);
  return UpTo(first + InsideOf(behind, "<div>").value_or(""), "</ul>");
}

std::optional<Text> InsideOfColours(TextView page, TextView mark) {
  const std::optional<Text> list = InsideOfList(page, mark);
  if (!list || std::ranges::any_of(ElementsWith(page, mark), HasPictures)) return list;
  // In front of the pictures stands their heading. It may end in a link, to the table of sizes, but
  // where words begin with a link or a button, or follow one, that was a colour.
  const Text inFront = DecodeEntities(ReplacePattern(*list, R"(<(?:ul|img)\b.*)", ""));
  constexpr TextView kWordsOfChoice =
      R"((?:^<[^>]*>(?:\s*<[^>]*>)*?\s*<(?:a|li|label|button|option)\b|)"
      R"(</(?:a|li|label|button|option)\b|<input\b)[^>]*>(?:\s*<[^>]*>)*\s*([\w一-龥]))";
  return FirstMatch(inFront, kWordsOfChoice).empty() ? list : inFront;
}

Text UpToIfOpen(TextView page, const Text& inside, TextView end) {
  return Contains(page, inside + "</div", Letters::kAnyCase) ? inside : UpTo(inside, end);
}

Text FromLast(TextView page, TextView mark) {
  const size_t at = FindLast(page, AsWrittenOn(page, mark));
  const size_t tag = at == kNotFound ? at : FindLast(page, "<", at + 1);
  return tag == kNotFound ? Text() : Text(page.substr(tag));
}

Text AddressIn(const Json& object) {
  for (const Text& text : object.texts()) {
    if (Contains(text, "//")) return text;
  }
  return {};
}

std::vector<Text> TextsBehind(TextView page, TextView key) {
  std::vector<Text> texts;
  for (const Json& value : Json::AllBehind(page, key)) texts.push_back(value.text());
  return texts;
}

Text TextBehind(TextView page, TextView key) {
  const std::vector<Text> texts = Distinct(TextsBehind(page, key));
  return texts.empty() ? Text() : texts.front();
}

Json FirstBehind(TextView page, TextView key) {
  for (size_t at = 0; (at = Find(page, key, at)) != kNotFound;) {
    at += key.size();
    TextView value = page.substr(at);
    SkipWhiteSpace(value);
    if (value.starts_with(':')) return Json::Parse(value, 1);
  }
  return {};
}

Json ListNamed(TextView page, TextView name, TextView key) {
  if (!Contains(page, key)) return {};
  // Data stand behind "specs = ", in an attribute, between tags, in a call or in a larger object
  // that also holds expressions.
  for (TextView before : {"=", ">", "(", ":"}) {
    for (const Json& data : Json::AllBehind(page, before)) {
      const Text text = Replace(data.text(), "&quot;", "\"");
      const Json list = ListNamedIn(Contains(text, key) ? Json::OfReply(text) : data, name, key);
      if (list) return list;
    }
  }
  return {};
}

std::vector<Json> ObjectsAround(TextView page, TextView key) {
  std::vector<Json> objects;
  RegexMatcher found;
  found.Create(R"(\{[^{}]*\b)" + Text(key) + R"(["']?\s*:[^{}]*\})", page);
  for (size_t i = 1; i <= found.MatchCount(); ++i)
    objects.push_back(Json::Parse(found.MatchText(i)));
  return objects;
}

}  // namespace vantorel

#include "item/page_parts.h"

#include "item/addresses.h"
#include "item/img_source.h"
#include "toolkit/html.h"

namespace vantorel {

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
  return Trim(Rewritten(text, kBreaks));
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
  const std::optional<ImgSource> real = RealSourceOf(StartTagOf(img));
  return real ? SecureAddress(DecodeEntities(real->value)) : Text();
}

std::vector<PictureToSave> PicturesWith(TextView html, TextView mark,
                                        std::initializer_list<TextView> names) {
  std::vector<PictureToSave> pictures;
  for (const Text& entry : ElementsWith(html, mark)) {
    const Text img = ElementWith(entry, "<img");
    PictureToSave picture{SourceOf(img)};
    for (const Text& element : {img, entry}) {
      for (TextView name : names) {
        if (picture.name.empty()) picture.name = AttributeOf(element, name);
      }
    }
    pictures.push_back(std::move(picture));
  }
  return pictures;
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
      const Text value = Replace(AttributeOf(img, name), "\"", "'");
      if (!value.empty()) plain += " " + Text(name) + "=\"" + value + "\"";
    }
    plain += ">";
  }
  return plain.append(markup, done);
}

Text WithLineEndsOf(TextView page, TextView marker) {
  return Contains(page, marker) ? Text(marker) : Remove(marker, "\r");
}

}  // namespace vantorel

#include "browser/part_content.h"

#include <algorithm>

#include "item/page_parts.h"
#include "toolkit/html.h"
#include "toolkit/web_text.h"

namespace vantorel {
namespace {

constexpr auto kAnyCase = Letters::kAnyCase;
constexpr size_t kLongestNotice = 60;

// Photos are JPEGs, whatever their names say.
bool IsNamed(TextView address, std::initializer_list<TextView> words) {
  const Text name = "/" + AfterLast(UpToQuery(address), "/");
  return !ContainsAny(name, {".jpg", ".jpeg"}) && ContainsAny(name, words);
}
bool IsSpinner(TextView address) { return IsNamed(address, {"loading", "spinner", "/spin."}); }
bool IsPlaceholder(TextView address) {
  return IsNamed(address, {"/s.gif", "/blank.", "/spacer.", "/spaceball.", "placeholder"});
}

bool IsFlat(TextView element) { return !AttributeOf(element, "data-flat").empty(); }

bool SaysLoading(TextView words) {
  return words.size() <= kLongestNotice &&
         (ContainsAny(words, {"加载中", "正在加载", "载入中", "loading...", "loading…"}) ||
          SameText(words, "loading"));
}

bool AreTheSitesOwn(TextView words) {
  constexpr TextView kHeadings[] = {"图文详情", "宝贝详情", "商品详情", "Description"};
  if (words.size() > kLongestNotice) return false;
  return SaysLoading(words) || EndsWith(words, "...") || EndsWith(words, "…") ||
         ContainsAny(words,
                     {"加载", "请稍", "繁忙", "重试", "please wait", "try again", "failed"}) ||
         std::ranges::any_of(kHeadings, [&](TextView heading) { return SameText(words, heading); });
}

std::vector<Text> PicturesIn(TextView html) {
  std::vector<Text> pictures;
  for (const Text& img : ElementsWith(html, "<img")) {
    if (Text address = RealPictureOf(img); !address.empty()) pictures.push_back(std::move(address));
  }
  return pictures;
}

// Those like <div class="desc-loading"> that hold no picture and no text of the seller's.
std::vector<Text> StandInsOfClass(TextView html, TextView word) {
  std::vector<Text> elements = ElementsWith(html, word);
  std::erase_if(elements, [&](const Text& element) {
    return element.starts_with("<img") ||
           !Contains(AttributeOf(element, "class"), word, kAnyCase) ||
           !PicturesIn(element).empty() || StripHtmlTags(element).size() > kLongestNotice;
  });
  return elements;
}

}  // namespace

Text RealPictureOf(TextView img) {
  const Text address = SourceOf(img, {"data-src"});
  return IsSpinner(address) || IsPlaceholder(address) ? Text() : address;
}

PartContent ContentOfPart(TextView html) {
  int spinners = 0, placeholders = 0, flatOnes = 0;
  for (const Text& img : ElementsWith(html, "<img")) {
    if (!RealPictureOf(img).empty()) continue;
    ++(IsFlat(img) ? flatOnes : IsSpinner(SourceOf(img)) ? spinners : placeholders);
  }
  Text rest(html);
  for (const TextView word : {"loading", "Loading", "spin", "skeleton", "placeholder"}) {
    for (const Text& element : StandInsOfClass(html, word)) {
      ++(IsFlat(element) ? flatOnes : word == "placeholder" ? placeholders : spinners);
      rest = Remove(rest, element);
    }
  }

  PartContent content{.pictures = PicturesIn(html), .words = StripHtmlTags(rest)};
  if (spinners > 0 || placeholders > 1 || SaysLoading(content.words)) {
    content.more = PartContent::kIsComing;
  } else if (placeholders + flatOnes > 0) {
    content.more = PartContent::kMayCome;
  }
  if (AreTheSitesOwn(content.words)) content.words.clear();
  return content;
}

}  // namespace vantorel

#include "item/part_content.h"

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

// Headings and notices are made of these words alone: "图文详情", "加载失败，点击重试". A seller's
// text may have some of them too: "拍下后请稍候…".
bool AreTheSitesOwn(TextView words) {
  constexpr TextView kWords =
      "图片 图文 详情 描述 介绍 宝贝 商品 内容 页面 网页 数据 信息 网络 系统 服务器 服务 "
      "正在 努力 拼命 飞速 加载 载入 读取 打开 获取 刷新 点击 点我 重新 重试 再试 试试 "
      "失败 出错 错误 异常 超时 断开 繁忙 忙碌 拥挤 不给力 开小差 稍候 稍后 稍等 片刻 一会儿 一会 "
      "一下 抱歉 对不起 哎呀 现在 请 您 亲 中 了 太 "
      "description something network refresh loading please failed server moment reload again "
      "later "
      "sorry retry error went wrong load wait busy page oops try the to is it "
      "， 。 ！ ？ … 、 ～ ： . , ! ? ~ :";
  if (words.size() > kLongestNotice) return false;
  Text rest(words);
  for (const Text& word : Split(kWords, " ")) rest = Remove(rest, word, kAnyCase);
  return Trim(rest).empty();
}

bool ShowsFrame(TextView html) {
  for (const TextView tag : {"<video", "<iframe", "<embed", "<object"}) {
    if (!std::ranges::all_of(ElementsWith(html, tag), IsFlat)) return true;
  }
  return false;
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

  PartContent content{
      .pictures = PicturesIn(html), .words = StripHtmlTags(rest), .hasFrame = ShowsFrame(html)};
  if (spinners > 0 || placeholders > 1 || SaysLoading(content.words)) {
    content.more = PartContent::kIsComing;
  } else if (placeholders + flatOnes > 0) {
    content.more = PartContent::kMayCome;
  }
  if (AreTheSitesOwn(content.words)) content.words.clear();
  return content;
}

bool IsYetToCome(TextView html) {
  constexpr size_t kLongestSigns = 5'000;
  if (html.size() > kLongestSigns) return false;
  const PartContent content = ContentOfPart(html);
  return content.more == PartContent::kIsComing && content.pictures.empty() &&
         content.words.empty() && !content.hasFrame;
}

}  // namespace vantorel

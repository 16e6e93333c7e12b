#include "sites/jd/description.h"

#include "item/page_parts.h"
#include "item/part_content.h"
#include "platform/http.h"
#include "sites/jd/picture_address.h"
#include "toolkit/json.h"
#include "toolkit/regex.h"

namespace vantorel {
namespace {

constexpr TextView kSlicesHost = "https://img30.360buyimg.com";
constexpr TextView kMobilePage = "https://in.m.jd.com/product/graphext/";
constexpr TextView kOlderMobileInterface = "https://wqsitem.jd.com/detail/";
constexpr TextView kUrl = R"(url\(\s*(?:&quot;|['"])?(.*?)(?:&quot;|['"])?\s*\))";

Text WithoutElementsWith(TextView html, TextView word) {
  Text kept;
  size_t done = 0;
  for (const Text& element : ElementsWith(html, word)) {
    const size_t at = Find(html, element, done);
    if (at == kNotFound) break;
    kept.append(html, done, at - done);
    done = at + element.size();
  }
  return kept.append(html, done);
}

Text StyleSheetAddress(TextView html) {
  return SecureAddress(FirstNotEmpty(
      {FirstMatch(html, R"(cssurl\s*=\s*['"]([^'"]+))"),
       FirstMatch(html, R"(<link[^>]*href\s*=\s*['"]([^'"]*/css/(?:mobile|pc)/[^'"]+))")}));
}

// By the class that a rule ends in: ".ssd-module-wrap .M123{background-image:url(//a.jpg)}".
std::map<Text, Text> Backgrounds(TextView style) {
  constexpr size_t kLongestAddress = 1000;  // it is copied into every block of its class
  std::map<Text, Text> pictures;
  for (const Text& rule : Split(style, "}")) {
    const Text address = FirstMatch(rule, kUrl);
    if (address.size() > kLongestAddress) continue;
    const Text name = FirstMatch(rule, R"(\.([\w-]+)\s*\{[^{]*$)");
    if (Contains(address, "//") && !name.empty()) pictures[name] = address;
  }
  return pictures;
}

// The picture goes into its block, where the editors of other shops keep it.
Text WithBackgroundsAsPictures(TextView html, const std::map<Text, Text>& backgrounds) {
  Text shown = UpTo(html, "<div");
  for (const Text& behind : Pieces(html, "<div")) {
    Text block = "<div" + behind;
    for (const Text& name : Split(AttributeOf(block, "class"), " ")) {
      const auto picture = backgrounds.find(name);
      if (picture == backgrounds.end()) continue;
      block.insert(StartTagOf(block).size(),
                   "<img src=\"" + picture->second + "\" style=\"display:block;width:100%\">");
      break;
    }
    shown += block;
  }
  return shown;
}

Text Slices(TextView html) {
  Text pictures;
  const Text list = AttributeOf(ElementWith(html, "zbViewWeChatMiniImages"), "value");
  for (const Text& path : Split(list, ",")) {
    if (!Trim(path).empty()) pictures += PictureTag(SecureAddress(path, kSlicesHost));
  }
  return pictures;
}

// Backgrounds too. A picture that is named on several hosts gets its first address everywhere.
Text WithUnscaledPictures(TextView html) {
  const DescriptionPage page(
      ReplacePattern(html, R"((url\(\s*(?:&quot;|['"])?|background\s*=\s*['"])//)", "$1https://"));
  std::map<Text, Text> firstAddresses;
  return page.With(Each(page.addresses(), [&](const Text& address) {
    return firstAddresses.emplace(JdPictureKey(address), JdUnscaledPicture(address)).first->second;
  }));
}

bool HasPictures(const Text& plain) {
  return !JdDescriptionPictures(DescriptionPage(plain)).empty();
}

bool HasWords(const Text& plain) { return !ContentOfPart(plain).words.empty(); }

Text ContentOf(const Text& reply) { return Json::Behind(reply, "\"content\"").text(); }

// An item without a description has an empty or null "content". A reply that was cut has none.
bool HasContent(const Text& reply) {
  return Json::Behind(reply, "\"content\"") ||
         !FirstMatch(reply, R"("content"\s*:\s*(null|""))").empty();
}

// A notice has rules too, but inside its markup.
bool IsStyleSheet(const Text& reply) {
  return !Contains(reply, "</") && !FirstMatch(reply, R"((\.[\w-]+)\s*\{)").empty();
}

using ReadSheet = std::function<Text(const Text& address)>;

Text Plain(TextView given, const ReadSheet& readSheet) {
  Text style;
  for (const Text& part : Pieces(given, "<style", "</style>")) style += After(part, ">");
  Text html = RemoveElements(RemoveElements(given, "<style", "</style>"), "<script", "</script>");
  for (TextView advert : {"ssd-module-goods", "ssd-module-shopActivity"}) {
    html = WithoutElementsWith(html, advert);
  }

  const Text slices = Slices(html), sheet = StyleSheetAddress(html);
  html = ReplacePattern(html, R"(<link[^>]*>|\scssurl\s*=\s*(['"])[^'"]*\.css[^'"]*\1)", "");
  if (!slices.empty()) {
    html = ReplacePattern(html, R"((zbViewWeChatMiniImages[^>]*?)\svalue\s*=\s*(['"]).*?\2)", "$1");
    const Text blocks = ElementWith(html, "ssd-module");
    html = blocks.empty() ? html + slices
                          : UpTo(html, blocks) + slices +
                                WithoutElementsWith(After(html, blocks), "ssd-module");
    style.clear();
  } else if (Backgrounds(style).empty() && !sheet.empty() && Contains(html, "ssd-module")) {
    style += Remove(readSheet(sheet), "<");
  }
  html = WithBackgroundsAsPictures(html, Backgrounds(style));

  html = WithUnscaledPictures(WithPlainPictures(html, [](const Text& img) {
    const Text address = SourceOf(img, {"data-lazyload", "data-src", "original"});
    return IsJdIcon(address) ? Text() : address;
  }));
  // The rules still place the texts that stand on the pictures.
  style = ReplacePattern(style, kUrl, "none");
  return style.empty() ? html : "<style>" + style + "</style>" + html;
}

}  // namespace

Text PlainJdDescription(ItemDownload& item, TextView html) {
  return Plain(html, [&](const Text& sheet) {
    return item.Read(sheet, IsStyleSheet, {Encoding::kDetected});
  });
}

Text PlainJdDescription(SourcesInTurn& sources, TextView html) {
  return Plain(html, [&](const Text& sheet) {
    return sources.Take(ReadOnce(sheet, {Encoding::kDetected}), IsStyleSheet);
  });
}

std::vector<Text> JdDescriptionPictures(const DescriptionPage& description) {
  std::vector<Text> pictures;
  for (size_t i = 0; i < description.addresses().size(); ++i) {
    const Text& address = description.addresses()[i];
    if (description.IsLinkOrHost(i)) continue;
    if (description.IsImgSource(i) || (HasPictureEnding(address) && !IsJdIcon(address))) {
      pictures.push_back(address);
    }
  }
  return Distinct(std::move(pictures));
}

Text ReadJdDescription(ItemDownload& item, const JdItem& facts, JdMobileDescription& forPhones) {
  const bool isNamed = !facts.descriptionAddress.empty();
  const Page reply = isNamed ? AskJd(facts.descriptionAddress, facts.id) : Page();
  Text withoutPictures;
  const Text inPage = WithWholeSources(facts.descriptionHtml, item.link());
  for (const Text& html : {WithWholeSources(ContentOf(reply.text), reply.url), inPage}) {
    const Text plain = PlainJdDescription(item, html);
    if (HasPictures(plain)) return plain;
    if (html != inPage || HasWords(plain)) withoutPictures = plain;
  }
  // After a notice or a lost connection the next run may bring the description. The pictures for
  // phones would have taken its file names by then. Status 403 or 404 would only come again.
  const bool mayCome =
      reply.failed() ? reply.trouble == Trouble::kNoConnection : isNamed && !HasContent(reply.text);
  if (!mayCome) {
    const Text& other = forPhones.Html();
    // One of words alone is whole, whoever refuses to answer after it.
    const Text& best = HasPictures(other) || !HasWords(withoutPictures) ? other : withoutPictures;
    if (!best.empty()) {
      item.verdict().FindPlace(Kind::kDetail);
      return best;
    }
  }
  if (isNamed) {
    item.Need(reply, HasContent);
  } else {
    const bool isOnPage = !inPage.empty() && !IsYetToCome(inPage);
    if (isOnPage || forPhones.sources.haveAnswered()) item.verdict().FindPlace(Kind::kDetail);
    forPhones.sources.TellRefusal();
  }
  return withoutPictures;
}

const Text& JdMobileDescription::Html() {
  const ReadsWithin limit(std::chrono::seconds(10));
  if (!html_) html_ = Read();
  return *html_;
}

Text JdMobileDescription::Read() {
  if (facts_.id.empty()) return {};
  const Page page = AskJd(Text(kMobilePage) + facts_.id + ".html", facts_.id);
  // A login or the home page may come in its place, with pictures of their own.
  const bool isOwn = page.url.empty() || Contains(UpTo(page.url, "?"), "/graphext/");
  const Sign sign = PageWithAnyOf({"360buyimg.com", "ssd-module", "/jfs/", "详情"});
  const Text html =
      sources.TakeIfAny(page, [=](const Text& text) { return isOwn && sign.IsOn(text); });
  Text plain = PlainJdDescription(
      sources,
      ReplacePattern(WithWholeSources(html, page.url),
                     R"(<title.*?</title>|</?(?:!doctype|html|head|meta|body)\b[^>]*>)", ""));
  if (HasPictures(plain)) return plain;
  const Text words = HasWords(plain) ? plain : Text();

  const Text number = FirstNotEmpty({facts_.mobileDescriptionId, "d" + facts_.id});
  const Page reply =
      AskJd(Text(kOlderMobileInterface) + facts_.id + "_" + number + "_normal.html", facts_.id);
  plain = PlainJdDescription(
      sources, WithWholeSources(ContentOf(sources.TakeIfAny(reply, HasContent)), reply.url));
  return HasPictures(plain) || (words.empty() && HasWords(plain)) ? plain : words;
}

}  // namespace vantorel

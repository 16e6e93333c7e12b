/*
 * Turns the text of a JD page into a JdItem and reads those pages and the replies of interfaces.
 * Most facts have a function of their own that tries the layouts in turn, so JdItemOn needs no
 * telling which page it got. MobileData narrows the text to the data of the page for phones and is
 * empty elsewhere, so that lookups in it find nothing there. Pages must be decoded before they are
 * parsed, since several patterns hold Chinese words. No state is kept between calls.
 */
#include "sites/jd/item_page.h"

#include <set>

#include "item/addresses.h"
#include "item/page_parts.h"
#include "item/part_content.h"
#include "sites/jd/picture_address.h"
#include "toolkit/html.h"
#include "toolkit/json.h"
#include "toolkit/regex.h"

namespace vantorel {
namespace {

constexpr TextView kItemHost = "item.jd.com", kMobileHost = "item.m.jd.com";
constexpr TextView kDescription = "id=\"detail-main\"",
                   kOlderDescription = "id=\"J-detail-content\"";

Text ValueBehind(TextView script, TextView key) { return Trim(Json::Behind(script, key).text()); }

// From the first of its two objects on.
TextView MobileData(TextView page) {
  // Relies on kNotFound being greater than any position, so that one object is enough.
  const size_t start = std::min(Find(page, "._itemOnly"), Find(page, "._itemInfo"));
  return start == kNotFound ? TextView() : page.substr(start);
}

Text Title(TextView page) {
  Text forPhones;  // the first may be shortened
  for (const Json& name : Json::AllBehind(MobileData(page), "\"skuName\"")) {
    // A whole name replaces a shortened one even if it has fewer letters: after "Red wool sc..."
    // comes "Red scarf", and the latter is kept. Otherwise the longer name wins.
    const bool isShortened = EndsWith(forPhones, "...") && !EndsWith(name.text(), "...");
    if (isShortened || name.text().size() > forPhones.size()) forPhones = name.text();
  }
  // The page's <title> comes last and loses JD's ending: "围巾【行情 报价】-京东" becomes "围巾".
  return FirstNotEmpty({forPhones, TextOfElementWith(page, "sku-title-name"),
                        ValueBehind(UpTo(After(page, "skuid:"), "</script"), "name:"),
                        TextOfElementWith(page, "sku-name"),
                        ReplacePattern(Trim(TitleOf(page)), "(【[^【]*】)?\\s*-\\s*京东$", "")});
}

Text Shop(TextView page) {
  return FirstNotEmpty({TextOfElementWith(page, "dianpuname1"),
                        GetTextBetween(ElementWith(page, "top-name"), " title=\"", "\""),
                        ValueBehind(MobileData(page), "\"shopName\"")});
}

// Strangers may be shown "4??9".
Text Price(TextView page) {
  const Text shown = FirstNotEmpty(
      {TextOfElementWith(page, "product-price--value"), TextOfElementWith(page, "id=\"jd-price\""),
       Json::Behind(MobileData(page), "\"priceFloor\"").Find("price").text()});
  return FirstMatch(Remove(shown, ","), R"(^(?:￥|&yen;|\s)*(\d+(?:\.\d+)?)$)");
}

// The lists of properties go first, where "货号：Q7" gives "Q7". The table is searched only if no
// line in them starts with that label.
Text ArticleNumber(TextView page) {
  for (TextView list : {"parameter2", "detail-list"}) {
    for (const Text& line : ElementsWith(ElementWith(page, list), "<li")) {
      const Text text = TrimLineBreaks(line);
      if (StartsWith(text, "货号：")) return Trim(After(text, "："));
    }
  }
  // In a table: the label's cell closes and the next one opens, as in <dt>货号</dt><dd>Q7</dd>.
  return TrimLineBreaks(
      FirstMatch(page, R"(>\s*货号\s*(?:<[/!][^>]*>\s*)+(?:<[^/][^>]*>\s*)+([^<]*))"));
}

// Each layout is tried only while the ones before have given nothing, so their pictures never mix.
// HoldsJdItem takes a page for an item's by this result, so a change here also changes which pages
// are accepted.
std::vector<Text> MainPictures(TextView page) {
  std::vector<Text> listed = Json::Behind(After(page, "pageConfig"), "imageList").texts();
  if (listed.empty()) {
    for (const Text& img : ElementsWith(UpTo(ElementWith(page, "spec-items"), "</ul>"), "<img")) {
      listed.push_back(FirstNotEmpty({AttributeOf(img, "data-url"), SourceOf(img)}));
    }
  }
  if (listed.empty()) {
    for (const Text& img : ElementsWith(ElementWith(page, "image-carousel-track"), "<img")) {
      const Text address = SourceOf(img, {"data-src"});
      if (!IsJdIcon(address) && !Contains(AttributeOf(img, "class"), "icon")) {
        listed.push_back(address);
      }
    }
  }
  for (const Json& list : Json::AllBehind(MobileData(page), "\"image\"")) {
    if (listed.empty() && list.IsList()) listed = list.texts();
  }
  return JdFullSizePictures(listed);
}

// The page may have its block twice, and two choices whose names differ by a blank alone.
std::vector<PictureToSave> SkuPictures(TextView page) {
  std::vector<PictureToSave> pictures;
  std::set<std::pair<Text, Text>> known;
  const auto add = [&](const Text& address, const Text& name) {
    // Picture and name together make a choice known. One picture under two names stays twice, but
    // "Red" and "Red " with the same picture count once, whatever the size or host in their
    // addresses.
    if (address.empty() || !known.insert({JdPictureKey(address), Trim(name)}).second) return;
    pictures.push_back({JdFullSizePicture(address), name});
  };
  const auto pictureOf = [](const Text& choice) {
    return SourceOf(ElementWith(choice, "data-img"), {"data-lazy-img", "data-lazyload"});
  };
  for (const Text& block : ElementsWith(page, "choose-attr-")) {
    // The block's own start tag is cut off, or a "data-value" in it would make the whole block
    // pass for a choice.
    for (const Text& choice : ElementsWith(block.substr(StartTagOf(block).size()), "data-value")) {
      add(pictureOf(choice), AttributeOf(choice, "data-value"));
    }
  }
  for (const Text& choice : ElementsWith(ElementWith(page, "choose-color"), "<a ")) {
    add(pictureOf(choice), FirstNotEmpty({AttributeOf(choice, "title"), TrimLineBreaks(choice)}));
  }
  for (const ListedTag& img : TagsWith(page, "specification-item-sku-image"))
    add(SourceOf(img.tag), img.NameIn({}));
  std::set<Text> colours;  // each comes in several sizes, whose pictures differ in their address
  for (const Json& sku : Json::Behind(MobileData(page), "\"newColorSize\"").items()) {
    const Text colour = sku["color"].text();
    // Red in S, M and L is added once, with the picture of the first. Entries without a colour
    // skip this test and are told apart by their pictures alone.
    if (colour.empty() || colours.insert(colour).second) add(sku["imagePath"].text(), colour);
  }
  return pictures;
}

// An item whose script lists no choices gives false, so AddDrawnColours makes no further reads for
// it.
bool LeavesColoursToScript(TextView page) {
  const std::optional<Text> panel = InsideOf(page, "id=\"" + Text(kJdColourPanel) + "\"");
  if (!panel || Json::Behind(After(page, "pageConfig"), "colorSize").items().empty()) return false;
  const PartContent content = ContentOfPart(*panel);
  return content.pictures.empty() && content.words.empty();
}

Text DescriptionHtml(TextView page) {
  // Today's block is filled only once it is scrolled to. Until then the banners above and below it
  // must not pass for the description.
  const Text html = InsideOf(page, kDescription).value_or("");
  if (ContainsAny(html, {"<img", "url(", "ssd-module", "zbViewWeChatMiniImages"})) {
    return InsideOf(page, "id=\"detail-top\"").value_or("") + html +
           InsideOf(page, "id=\"detail-footer\"").value_or("");
  }
  // Where the page has the inner block, the outer one holds the shop's banner too.
  const std::optional<Text> inner = InsideOf(page, kOlderDescription);
  // An inner block that is there but empty gives an empty description, and doesn't fall back to
  // the outer one.
  return inner ? *inner : InsideOf(page, "class=\"detail-content\"").value_or("");
}

// A page in UTF-8 may hold a few broken bytes, so its <meta> is believed first. The mere word "gbk"
// tells nothing: pages in UTF-8 still have <script charset="gbk">.
Page ReadItemPage(const Text& address, const Text& headers) {
  // This first decoding serves to find the <meta>, whose letters are the same bytes in GBK and
  // UTF-8. The text is then turned back into bytes and decoded by what was found.
  Page page = ReadUntil(
      "", address,
      {.encoding = Encoding::kGbk, .via = Via::kWebRequest, .headers = headers, .tries = 3});
  const bool saysUtf8 =
      SameText(FirstMatch(page.text, R"(<meta[^>]*charset=["']?([\w-]+))"), "utf-8");
  page.text = ConvertPage(BytesOfText(page.text), saysUtf8 ? Encoding::kUtf8 : Encoding::kDetected);
  return page;
}

}  // namespace

JdItem JdItemOn(TextView page) {
  JdItem item{.id = FirstMatch(page, R"(skuid\s*:\s*['"]?(\d+))"),
              .title = Title(page),
              .shop = Shop(page),
              .price = Price(page),
              .articleNumber = ArticleNumber(page),
              .mainPictures = MainPictures(page),
              .skuPictures = SkuPictures(page),
              .leavesColoursToScript = LeavesColoursToScript(page),
              .descriptionAddress = SecureAddress(FirstMatch(
                  After(page, "pageConfig"), R"(\bdesc\s*:\s*['"]((?:https?:)?//[^'"]+))")),
              .descriptionHtml = DescriptionHtml(page),
              .mainVideoId = ValueBehind(page, "\"mainVideoId\""),
              .descriptionVideoId = ValueBehind(page, "\"infoVideoId\"")};
  // Both "d123" and "123" in the page end up as "d123".
  const Text number = FirstMatch(MobileData(page), R"re("description"\s*:\s*"d?(\d+)")re");
  if (!number.empty()) item.mobileDescriptionId = "d" + number;
  const size_t description = std::min(Find(page, kDescription), Find(page, kOlderDescription));
  // Searched only up to the description, so that a video in there doesn't pass for the main one.
  // Without such a block the whole page is searched.
  item.mainVideo = VideoIn(page.substr(0, description));
  return item;
}

bool HoldsJdItem(const Text& page) { return !MainPictures(page).empty(); }

Text JdItemIdOf(TextView link) {
  // The query is cut off first, so an address inside it can't supply the id: "/100123.html?sku=5"
  // gives 100123. Only a link without such a path is searched for a parameter, as "?wareId=77".
  const Text id = FirstMatch(UpTo(link, "?"), R"(/(\d+)\.html)");
  return id.empty() ? FirstMatch(link, R"([?&](?:wareId|sku|skuId)=(\d+))") : id;
}

Text JdDesktopLink(TextView id) { return "https://" + Text(kItemHost) + "/" + id + ".html"; }

Page ReadJdDesktopPage(const Text& link) { return ReadItemPage(link, {}); }

Page ReadJdMobilePage(TextView id) {
  return ReadItemPage("https://" + Text(kMobileHost) + "/product/" + id + ".html", kPhoneAgent);
}

Page AskJd(const Text& address, TextView itemId) {
  return ReadOnce(
      address, {.encoding = Encoding::kDetected, .headers = "Referer: " + JdDesktopLink(itemId)});
}

}  // namespace vantorel

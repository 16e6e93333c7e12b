#include "sites/jd/item_page.h"

#include <set>

#include "item/addresses.h"
#include "item/page_parts.h"
#include "sites/jd/picture_address.h"
#include "toolkit/html.h"
#include "toolkit/json.h"
#include "toolkit/regex.h"

namespace vantorel {
namespace {

constexpr TextView kItemHost = "item.jd.com", kMobileHost = "item.m.jd.com";
constexpr TextView kPhoneAgent =
    "User-Agent: Mozilla/5.0 (iPhone; CPU iPhone OS 17_5 like Mac OS X) AppleWebKit/605.1.15 "
    "(KHTML, like Gecko) Version/17.5 Mobile/15E148 Safari/604.1";

Text ValueBehind(TextView script, TextView key) { return Trim(Json::Behind(script, key).text()); }

// From the first of its two objects on.
TextView MobileData(TextView page) {
  const size_t start = std::min(Find(page, "._itemOnly"), Find(page, "._itemInfo"));
  return start == kNotFound ? TextView() : page.substr(start);
}

Text Title(TextView page) {
  Text forPhones;  // the first may be shortened
  for (const Json& name : Json::AllBehind(MobileData(page), "\"skuName\"")) {
    const bool isShortened = EndsWith(forPhones, "...") && !EndsWith(name.text(), "...");
    if (isShortened || name.text().size() > forPhones.size()) forPhones = name.text();
  }
  return FirstNotEmpty({TextOfElementWith(page, "sku-title-name"),
                        ValueBehind(UpTo(After(page, "skuid:"), "</script"), "name:"),
                        TextOfElementWith(page, "sku-name"), forPhones,
                        ReplacePattern(Trim(TitleOf(page)), "(【[^【]*】)?\\s*-\\s*京东$", "")});
}

Text Shop(TextView page) {
  return FirstNotEmpty({TextOfElementWith(page, "dianpuname1"),
                        AttributeOf(ElementWith(page, "top-name"), "title"),
                        ValueBehind(MobileData(page), "\"shopName\"")});
}

// Strangers may be shown "4??9".
Text Price(TextView page) {
  const Text shown = FirstNotEmpty(
      {TextOfElementWith(page, "product-price--value"), TextOfElementWith(page, "id=\"jd-price\""),
       Json::Behind(MobileData(page), "\"priceFloor\"").Find("price").text()});
  return FirstMatch(Remove(shown, ","), R"(^(?:￥|&yen;|\s)*(\d+(?:\.\d+)?)$)");
}

Text ArticleNumber(TextView page) {
  for (TextView list : {"parameter2", "detail-list"}) {
    for (const Text& line : ElementsWith(ElementWith(page, list), "<li")) {
      const Text text = TrimLineBreaks(line);
      if (StartsWith(text, "货号：")) return Trim(After(text, "："));
    }
  }
  return TextOfElementWith(After(ReplacePattern(page, R"(>\s*货号\s*<)", ">货号<"), ">货号<"),
                           "value");
}

std::vector<Text> MainPictures(TextView page) {
  std::vector<Text> listed = Json::Behind(After(page, "pageConfig"), "imageList").texts();
  if (listed.empty()) {
    for (const Text& img : ElementsWith(UpTo(ElementWith(page, "spec-items"), "</ul>"), "<img")) {
      listed.push_back(FirstNotEmpty({AttributeOf(img, "data-url"), SourceOf(img)}));
    }
  }
  if (listed.empty()) {
    for (const Text& img : ElementsWith(ElementWith(page, "image-carousel-track"), "<img")) {
      if (!IsJdIcon(SourceOf(img))) listed.push_back(SourceOf(img));
    }
  }
  for (const Json& list : Json::AllBehind(MobileData(page), "\"image\"")) {
    if (listed.empty() && list.IsList()) listed = list.texts();
  }
  return JdFullSizePictures(listed);
}

// A name stands once, however often the page has its block and however many sizes it comes in.
std::vector<PictureToSave> SkuPictures(TextView page) {
  std::vector<PictureToSave> pictures;
  std::set<Text> names = {Text()};
  const auto add = [&](const Text& address, const Text& name) {
    if (address.empty() || !names.insert(Trim(name)).second) return;
    pictures.push_back({JdFullSizePicture(address), Trim(name)});
  };
  const auto pictureOf = [](const Text& choice) {
    return SourceOf(ElementWith(choice, "data-img"), {"data-lazy-img", "data-lazyload"});
  };
  for (const Text& block : ElementsWith(page, "choose-attr-")) {
    for (const Text& choice : ElementsWith(After(block, ">"), "data-value")) {
      add(pictureOf(choice), AttributeOf(choice, "data-value"));
    }
  }
  for (const Text& choice : ElementsWith(ElementWith(page, "choose-color"), "<a ")) {
    add(pictureOf(choice), FirstNotEmpty({AttributeOf(choice, "title"), TrimLineBreaks(choice)}));
  }
  if (Contains(page, "specification-item-sku-image")) {
    for (const Text& behind : Pieces(page, "<img")) {
      const Text choice = "<img" + behind;
      if (!Contains(AttributeOf(choice, "class"), "specification-item-sku-image")) continue;
      add(SourceOf(choice), TextOfElementWith(choice, "specification-item-sku-text"));
    }
  }
  for (const Json& sku : Json::Behind(MobileData(page), "\"newColorSize\"").items()) {
    add(sku["imagePath"].text(), sku["color"].text());
  }
  return pictures;
}

Text DescriptionHtml(TextView page) {
  Text html;
  for (TextView id : {"detail-top", "detail-main", "detail-footer"}) {
    html += InsideDiv(page, "id=\"" + Text(id) + "\"");
  }
  if (!html.empty()) return html;
  // What stands around this block is the shop's banner.
  constexpr TextView kOwnBlock = "id=\"J-detail-content\"";
  return InsideDiv(page, Contains(page, kOwnBlock) ? kOwnBlock : "class=\"detail-content\"");
}

// Bytes that are no valid UTF-8 may be so all the same. Only the <meta> tells: pages in UTF-8
// still have <script charset="gbk">.
Page ReadItemPage(const Text& address, const Text& headers) {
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
              .descriptionAddress = SecureAddress(FirstMatch(
                  After(page, "pageConfig"), R"(\bdesc\s*:\s*['"]((?:https?:)?//[^'"]+))")),
              .descriptionHtml = DescriptionHtml(page),
              .mainVideoId = ValueBehind(page, "\"mainVideoId\""),
              .descriptionVideoId = ValueBehind(page, "\"infoVideoId\"")};
  const Text number = FirstMatch(MobileData(page), R"re("description"\s*:\s*"d?(\d+)")re");
  if (!number.empty()) item.mobileDescriptionId = "d" + number;
  const size_t description =
      std::min(Find(page, "id=\"detail-main\""), Find(page, "id=\"J-detail-content\""));
  item.mainVideo = VideoIn(page.substr(0, description));
  return item;
}

bool HoldsJdItem(const Text& page) { return !MainPictures(page).empty(); }

Text JdItemIdOf(TextView link) {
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

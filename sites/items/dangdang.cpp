// 当当
#include "item/item_download.h"
#include "toolkit/escapes.h"
#include "toolkit/html.h"
#include "toolkit/search.h"

namespace vantorel {
namespace {

constexpr TextView kDangdangProductHost = "product.dangdang.com";

Text ProductNumber(TextView page) {
  const Text number = Piece(page, ">货号：", "</");
  return number.empty() ? Piece(page, ">型号：", "</") : number;
}

// The first price is the list price, where there are two.
Text Price(TextView page) {
  const std::vector<Text> prices = Pieces(page, "&yen;</span>", "</");
  return prices.empty() ? Text() : prices[prices.size() > 1 ? 1 : 0];
}

Text FullSize(const Text& address) {
  return Contains(address, "_") ? UpTo(address, "_") + "_u_1.jpg" : address;
}

std::vector<Text> MainPictures(TextView page) {
  return Each(Addresses(Piece(page, "main-img-slider", "</ul>"), "data-imghref=\""), FullSize);
}

// An option's name stands in front of its picture or behind it.
Text OptionName(TextView before, TextView behind) {
  for (const Text& name : {Piece(before, "title=\"", "\""), Piece(behind, "<span>", "</"),
                           Piece(before, "title =\"", "\"")}) {
    if (!name.empty()) return name;
  }
  return {};
}

std::vector<PictureToSave> OptionPictures(TextView page) {
  std::vector<PictureToSave> pictures;
  const Text options = Remove(Piece(page, "<!-- 地址区end -->", "<!-- 按钮区begin -->"), "\\");
  const std::vector<Text> pieces = Split(options, "img src=\"");
  for (size_t i = 1; i < pieces.size(); ++i) {
    pictures.push_back({FullSize(UpTo(pieces[i], "\"")), OptionName(pieces[i - 1], pieces[i])});
  }
  return pictures;
}

Text DescriptionOf(ItemDownload& item, TextView page, TextView productId) {
  const Text shop = Piece(page, "shopId\":\"", "\"");
  if (shop.empty()) return {};
  Text html = item.ReadIfAny(
      "http://" + Text(kDangdangProductHost) + "/?r=callback%2Fdetail&productId=" + productId +
          "&templateType=" + (shop == "0" ? "publish" : "cloth") + "&describeMap=&shopId=" + shop +
          "&categoryPath=" + Piece(page, "categoryPath\":\"", "\""),
      "\"html\":", {Encoding::kGbk});
  if (Contains(html, "\\")) html = UnescapeViaScript(html);
  html = Remove(Replace(html, "'", "\""), " src=\"images/loading.gif\"");
  if (const Text inner = Piece(html, "{\"data\":{\"html\":\""); !inner.empty()) html = inner;
  html = UpTo(html, "\",\"");
  for (TextView hidden : {"<textarea style=\"display:none\" id = \"attachImage-textarea\">",
                          "</textarea>", "display:none;"}) {
    html = Remove(html, hidden);
  }
  return html;
}

}  // namespace

void ScrapeDangdangItem(ItemDownload& item) {
  const Text page = item.ReadPage("当当", {Encoding::kGbk});
  const Text id = Piece(item.link(), Text(kDangdangProductHost) + "/", ".");
  const Text number = ProductNumber(page);
  item.Name({.title = Remove(UpTo(TitleOf(page), "当当"), "-"),
             .id = id,
             .articleNumber = number,
             .slash = "-"},
            RecordStyle::kFull);
  item.RecordAddressesAs(
      [](const Text& address) { return Replace(address, "_u_1.jpg", "_k_1.jpg"); });
  if (item.Begin(Kind::kMain)) item.SaveMain(MainPictures(page));
  if (item.Begin(Kind::kSku)) item.SaveSku(OptionPictures(page), {.extension = ".jpg"});
  if (item.Begin(Kind::kDetail)) {
    item.SaveDescription(RemoveElements(DescriptionOf(item, page, id), "<a href=", "</a>"));
  }
  item.AddToTable(
      {.shop = GetTextBetween(page, "class=\"nei_shang\" target=\"_blank\" title=\"", "\""),
       .title = Remove(UpTo(TitleOf(page), " - 当当"), "【简介_书评_在线阅读】"),
       .price = Price(page),
       .number = number});
}

}  // namespace vantorel

// 拼多多
#include "fetch/relay.h"
#include "item/item_download.h"
#include "sites/items/pinduoduo_reviews.h"
#include "toolkit/escapes.h"
#include "toolkit/search.h"

namespace vantorel {
namespace {

constexpr TextView kPinduoduoGoodsHost = "apiv2.yangkeduo.com";

Text WithPlainSlashes(TextView text) { return Replace(Replace(text, "\\u002F", "/"), "\\/", "/"); }

// The interface answers browsers only; then the relay; then sometimes a plain session.
Page ReadGoods(TextView address) {
  const Text headers =
      "Host: " + Text(kPinduoduoGoodsHost) +
      "\r\n"
      "User-Agent: Mozilla/5.0 (Windows NT 6.1; Win64; x64; rv:66.0) Gecko/20100101 "
      "Firefox/66.0\r\n"
      "Accept: text/html,application/xhtml+xml,application/xml;q=0.9,*/*;q=0.8\r\n"
      "Accept-Language: zh-CN,zh;q=0.8,zh-TW;q=0.7,zh-HK;q=0.5,en-US;q=0.3,en;q=0.2\r\n"
      "Connection: keep-alive\r\n"
      "Upgrade-Insecure-Requests: 1\r\n"
      "Pragma: no-cache\r\n"
      "Cache-Control: no-cache";
  constexpr TextView kMarker = "goods_name";
  Page goods = ReadOnce(address, {.headers = headers});
  if (!Contains(goods.text, kMarker)) goods = {FetchThroughRelay(address)};
  if (!Contains(goods.text, kMarker)) {
    goods = ReadUntil(kMarker, address, {.via = Via::kSession, .tries = 1});
  }
  return goods;
}

Text ReadMobilePage(TextView link) {
  const Text page = ReadPlain(link);
  return WithPlainSlashes(Contains(page, "url\":\"") ? page : FetchThroughRelay(link));
}

// The gallery lists main pictures (type 1) and description pictures (type 2).
std::vector<Text> GalleryPictures(TextView goods, TextView type) {
  Text gallery = Piece(goods, "gallery\":[", "]");
  if (gallery.empty()) gallery = goods;
  std::vector<Text> addresses;
  for (const Text& object : Pieces(gallery, "{", "}")) {
    const Text address = GetTextBetween(object, "url\":\"", "\"");
    if (Contains(object, type) && !address.empty()) {
      addresses.push_back(WholeAddress(Remove(RemoveBlanks(address), "\t")));
    }
  }
  return addresses;
}

// All values of the SKU ("红色 XL"), which stand in front of its picture.
Text SkuName(TextView before) {
  Text name = Trim(Join(Pieces(before, "\"spec_value\":\"", "\""), " "));
  if (name.empty()) name = "默认";
  return UnescapeIfUnicode(name);
}

std::vector<PictureToSave> SkuPictures(TextView mobilePage) {
  Text skus = Piece(mobilePage, "window.rawData=", "</script>");
  if (const Text list = After(skus, "\"skus\":[{"); !list.empty()) skus = list;
  std::vector<PictureToSave> pictures;
  const std::vector<Text> pieces = Split(skus, "\"thumbUrl\":\"");
  for (size_t i = 1; i < pieces.size(); ++i) {
    pictures.push_back({WholeAddress(UpTo(pieces[i], "\"")), SkuName(pieces[i - 1])});
  }
  return pictures;
}

Text DescriptionText(TextView mobilePage) {
  for (TextView marker : {"goods_desc\":\"", "goodsDesc\":\""}) {
    if (Contains(mobilePage, marker)) {
      return "<p>" + UnescapeViaScript(Piece(mobilePage, marker, "\"")) + "</p>";
    }
  }
  return {};
}

// Its pictures stand in the opposite order of the gallery.
Text DescriptionOf(const std::vector<Text>& pictures, TextView mobilePage) {
  Text html = DescriptionText(mobilePage);
  for (auto picture = pictures.rbegin(); picture != pictures.rend(); ++picture) {
    html += PictureTag(*picture) + "\r\n";
  }
  return Replace(html, "https://", "http://", Letters::kAnyCase);
}

}  // namespace

void ScrapePinduoduoItem(ItemDownload& item) {
  const Text id = Piece(item.link(), "goods_id=", "&");
  const Text address =
      id.empty() ? item.link() + "&" : "http://" + Text(kPinduoduoGoodsHost) + "/goods/" + id;
  const Text goods = WithPlainSlashes(item.UsePage(ReadGoods(address)));
  Text title = Piece(goods, "goods_name\":\"", "\"");
  title = UnescapeIfUnicode(title);
  item.Name({.title = title, .id = id, .slash = "-", .pictureSuffix = ""});
  const Text mobilePage = ReadMobilePage(item.link());

  if (item.Begin(Kind::kMain)) {
    const Text video = GetTextBetween(mobilePage, "//video", ".mp4");
    if (!video.empty()) item.SaveVideo("http://video" + video + ".mp4", id + ".mp4");
    const std::vector<Text> pictures = Distinct(GalleryPictures(goods, "type\":1"));
    const auto downward = [&](KindRules& rules) {
      rules.number = static_cast<int>(pictures.size());
      rules.step = -1;
    };
    item.SaveMain(pictures, {.adjust = downward});
  }
  if (item.Begin(Kind::kSku)) {
    item.SaveSku(SkuPictures(mobilePage), {.numbered = true, .shrunk = true});
  }
  const std::vector<Text> details = GalleryPictures(goods, "type\":2");
  if (item.Begin(Kind::kDetail) && !details.empty()) {
    item.SaveDescription(DescriptionOf(details, mobilePage), {.rewrites = {}});
  }
  if (item.Begin(Kind::kReview)) DownloadPinduoduoReviews(item, id);
}

}  // namespace vantorel

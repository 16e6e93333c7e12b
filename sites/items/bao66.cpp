// 包牛牛
#include "item/item_download.h"
#include "item/page_parts.h"
#include "shell/wishes.h"
#include "toolkit/escapes.h"

namespace vantorel {
namespace {

constexpr TextView kVideoInterface = "http://www.bao66.cn/ajax/product/video_play_info";

Text ValueOf(TextView json, const Text& key) {
  return UnescapeViaScript(GetTextBetween(json, key + "\":\"", "\""));
}

Text VideoAddress(ItemDownload& item, TextView page, TextView id) {
  const Text media = ValueOf(page, "mediaId"), path = ValueOf(page, "path");
  if (media.empty() && path.empty()) return {};
  const Text address = kVideoInterface + ("?mediaId=" + UrlEncodeGbk(media)) +
                       "&path=" + UrlEncodeText(path, {.keepSafe = true}) +
                       "&cover=" + ValueOf(page, "cover") + "&pid=" + UrlEncodeGbk(id);
  return ValueOf(item.ReadIfAny(address, "\"path_url\"", {.via = Via::kWebRequest}), "path_url");
}

Text Description(TextView page) {
  Text html = GetTextBetween(page, "商品详情图</div></div>", "</div>");
  if (Contains(html, "\\")) html = UnescapeViaScript(html);
  html = WithoutPlaceholder(html, "/public/pages/img/loading/scrollLoading_750.gif");
  html = Rewritten(Replace(html, "data-url=", "src=", Letters::kAnyCase), kQuoteRewrites);
  const Text firstQuotation =
      "<blockquote" + GetTextBetween(html, "<blockquote", "</blockquote>") + "</blockquote>";
  return Remove(html, firstQuotation, Letters::kAnyCase);
}

}  // namespace

void ScrapeBao66Item(ItemDownload& item) {
  const Text id = FirstNotEmpty({GetTextBetween(item.link(), ".cn/p/", "."),
                                 GetTextBetween(item.link(), ".cn/product/", ".")});
  const Text page =
      id.empty() ? item.UsePage({}) : item.ReadPage("包牛牛", {.via = Via::kWebRequest});
  item.Name(NamedByTitle(FirstNotEmpty(
      {GetTextBetween(page, "<div class=\"huohao\">", "</"), UpTo(TitleOf(page), "-包牛牛")})));
  if (item.Begin(Kind::kMain)) {
    if (WantsVideos()) item.SaveVideo(VideoAddress(item, page, id), id + ".mp4");
    const Text strip = GetTextBetween(page, "\"thumblist\">", "</ul>");
    item.SaveMain(WholeAddresses(Addresses(strip, "big=\"")));
  }
  if (item.Begin(Kind::kDetail)) {
    item.SaveDescription(Description(page), {.rewrites = kSchemeRewrites.last(1),
                                             .address = WithHttp,
                                             .isPicture = HasPictureEnding,
                                             .everyImg = true});
  }
}

}  // namespace vantorel

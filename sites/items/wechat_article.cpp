// 微信公众号文章
#include "item/item_download.h"
#include "item/page_parts.h"
#include "toolkit/escapes.h"

namespace vantorel {
namespace {

// The text that a script gives a variable, in either kind of quotes: var name = 'A\x26amp;B';
Text Variable(TextView page, TextView name) {
  for (const Text& line : Pieces(page, "var " + Text(name) + " = ", "\n")) {
    const Text quote = line.substr(0, 1);
    const Text value = quote == "\"" || quote == "'" ? Trim(Piece(line, quote)) : Text();
    if (!value.empty()) return Contains(value, "\\") ? UnescapeViaScript(value) : value;
  }
  return {};
}

Text ArticleTitle(TextView page) {
  return FirstNotEmpty({Variable(page, "msg_title"), RemoveLineBreaks(TitleOf(page)),
                        TextOfElementWith(page, "activity-name")});
}

// In a page that a browser has shown, a picture has a second, smaller copy in "src".
Text WithLazyPicturesShown(TextView html) {
  Text shown = UpTo(html, "<img");
  for (const Text& piece : Pieces(html, "<img")) {
    const Text tag = UpTo(piece, ">");
    const bool isLazy = Contains(tag, "data-src=", Letters::kAnyCase);
    shown +=
        "<img" + (isLazy ? RemoveElements(tag, " src=\"", "\"") : tag) + piece.substr(tag.size());
  }
  return Replace(shown, "data-src=", "src=", Letters::kAnyCase);
}

Text CoverAndBody(TextView page) {
  const Text cover = FirstNotEmpty({Variable(page, "cover"), Variable(page, "msg_cdn_url")});
  Text body = InsideDiv(page, "id=\"js_content\"");
  if (body.empty()) body = Piece(page, "js_content\">", "</div>");
  // The notice of a deleted article has pictures too, but neither title nor cover.
  if (body.empty() && (!cover.empty() || Contains(page, "var msg_title"))) body = page;
  return (cover.empty() ? cover : PictureTag(cover)) + WithLazyPicturesShown(body);
}

// Their addresses have no ending: "…/mmbiz_png/abc/640?wx_fmt=png".
std::vector<Text> Pictures(const DescriptionPage& page) {
  std::vector<Text> pictures;
  for (const Text& address : Addresses(page.html(), " src=\"http://")) {
    const bool isPicture =
        IsPictureAddress(address) ||
        (ContainsAny(address, {"wx_fmt=", "/0?", "mmbiz_", "qpic."}) && !Contains(address, ".htm"));
    if (isPicture) pictures.push_back(address);
  }
  return pictures;
}

}  // namespace

void DownloadWechatArticleImages(ItemDownload& item) {
  const Text page = item.ReadPage("weixin");
  item.Name({.title = ArticleTitle(page),
             .id = Piece(item.link(), "mid=", "&"),
             .layout = Layout::kOneFolder,
             .slash = "-"});
  item.progress().Status("正在下载公众号文章图片中，请稍等……");
  const DescriptionPage remote(Rewritten(Replace(CoverAndBody(page), "'", "\""), kSchemeRewrites));
  item.SaveArticle(remote, Pictures(remote));
}

}  // namespace vantorel

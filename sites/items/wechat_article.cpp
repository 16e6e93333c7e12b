// 微信公众号文章: articles, and picture posts, which have a list of pictures in place of a body.
#include "item/item_download.h"
#include "item/page_parts.h"
#include "toolkit/escapes.h"
#include "toolkit/script_objects.h"

namespace vantorel {
namespace {

constexpr TextView kPictureList = "picture_page_info_list";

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
  const Text forSharing = AttributeOf(ElementWith(page, "og:title"), "content");
  return FirstNotEmpty({Variable(page, "msg_title"), OnOneLine(DecodeEntities(forSharing)),
                        RemoveLineBreaks(TitleOf(page)), TextOfElementWith(page, "activity-name")});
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

DescriptionPage RemotePage(TextView html) {
  return DescriptionPage(
      Rewritten(Replace(WithLazyPicturesShown(html), "'", "\""), kSchemeRewrites));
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

// The "watermark_info" and "share_cover" of an entry have a "cdn_url" too, of a copy.
Text ListedPictures(TextView page) {
  for (const Text& script : Pieces(page, "window." + Text(kPictureList), "</script>")) {
    std::vector<Text> addresses;
    const Text list = After(script, "=");
    for (TextView entry : EntriesOf(list)) {
      addresses.push_back(Replace(StringOf(entry, "cdn_url"), "&amp;", "&"));
    }
    const Text tags = Join(Each(Distinct(std::move(addresses)), PictureTag), "");
    if (!tags.empty()) return tags;
  }
  return {};
}

bool IsPicturePost(TextView page) {
  return Variable(page, "msg_title").empty() &&
         ContainsAny(RemoveBlanks(page), {"item_show_type='8'", "item_show_type=\"8\""});
}

Text BodyOf(TextView page) {
  const Text body = InsideOf(page, "id=\"js_content\"").value_or("");
  return body.empty() ? Piece(page, "js_content\">", "</div>") : body;
}

}  // namespace

void DownloadWechatArticleImages(ItemDownload& item) {
  const Text page =
      item.UsePage(ReadUntilAny({"weixin", kPictureList}, [&] { return ReadOnce(item.link()); }));
  item.Name({.title = ArticleTitle(page),
             .id = Piece(item.link(), "mid=", "&"),
             .layout = Layout::kOneFolder,
             .slash = "-"});
  item.progress().Status("正在下载公众号文章图片中，请稍等……");
  const Text cover = FirstNotEmpty({Variable(page, "cover"), Variable(page, "msg_cdn_url")});
  Text body = item.Completed(BodyOf(page)), listed = ListedPictures(page);
  if (!listed.empty() && IsPicturePost(page)) body.clear();
  // An article has the list too, with the pictures of its body under other addresses.
  if (!Pictures(RemotePage(body)).empty()) listed.clear();
  // The notice of a deleted article has pictures too, but neither title nor cover.
  const bool isArticle = !cover.empty() || Contains(page, "var msg_title");
  if (body.empty() && listed.empty() && isArticle) body = page;

  const Text article = (cover.empty() ? cover : PictureTag(cover)) + item.Completed(body);
  std::vector<Text> pictures = Pictures(RemotePage(article));
  for (const Text& address : SourcesIn(RemotePage(listed).html())) pictures.push_back(address);
  item.SaveArticle(RemotePage(article + listed), std::move(pictures));
}

}  // namespace vantorel

// 微信公众号文章: articles, and picture posts, which have a list of pictures in place of a body.
#include <algorithm>

#include "item/item_download.h"
#include "item/page_parts.h"
#include "toolkit/json.h"
#include "toolkit/regex.h"
#include "toolkit/script_objects.h"
#include "toolkit/web_text.h"

namespace vantorel {
namespace {

constexpr TextView kPictureList = "picture_page_info_list";

// The text that a script gives a variable: var name = 'A\x26amp;B';
Text Variable(TextView page, TextView name) { return Trim(TextBehind(page, "var " + Text(name))); }

Text ArticleTitle(TextView page) {
  const Text forSharing = AttributeOf(ElementWith(page, "og:title"), "content");
  return FirstNotEmpty({Variable(page, "msg_title"), OnOneLine(forSharing),
                        RemoveLineBreaks(TitleOf(page)), TextOfElementWith(page, "activity-name")});
}

// In a page that a browser has shown, a picture has a second, smaller copy in "src".
Text WithLazyPicturesShown(TextView html) {
  Text shown = UpTo(html, "<img");
  for (const Text& piece : Pieces(html, "<img")) {
    const Text img = "<img" + piece, tag(StartTagOf(img));
    const bool isLazy = Contains(tag, "data-src=", Letters::kAnyCase);
    shown += (isLazy ? RemoveElements(tag, " src=\"", "\"") : tag) + img.substr(tag.size());
  }
  return Replace(shown, "data-src=", "src=", Letters::kAnyCase);
}

DescriptionPage RemotePage(TextView html) {
  return DescriptionPage(Rewritten(WithLazyPicturesShown(WithDoubleQuotes(html)), kSchemeRewrites));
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

// What the page is, where it is no article: "8" for pictures alone, "10" for words alone.
bool IsPost(TextView page, TextView type) {
  return std::ranges::any_of(Json::AllBehind(page, "item_show_type"),
                             [&](const Json& value) { return value.text() == type; });
}

std::optional<Text> BodyOf(TextView page) {
  for (TextView mark : {"id=\"js_content\"", "js_content\""}) {
    if (std::optional<Text> body = InsideOf(page, mark)) return body;
  }
  return std::nullopt;
}

// What its address holds.
Text PortraitOn(TextView page) {
  const Text address = After(UpToQuery(Variable(page, "round_head_img")), "//");
  return address.empty() ? "mmhead" : address;
}

Text PageWithoutPortrait(const Text& page) {
  const Text portrait = PortraitOn(page);
  Text rest = page;
  for (const Text& img : ElementsWith(page, "<img")) {
    if (ContainsAny(img, {portrait, "avatar"})) rest = Remove(rest, img);
  }
  return rest;
}

// "该内容已被发布者删除", "此内容因违规无法查看": what a notice says in place of an article.
Text WhyThereIsNone(TextView page) {
  constexpr TextView kReason =
      R"((?:\A|>)\s*([^<>]*(?:删除|违规|违反|涉嫌|无法查看|不可查看|屏蔽|迁移|过期|注销|冻结|封禁|停用)[^<>]*?)\s*(?:<|\z))";
  return OnOneLine(FirstMatch(MarkupOf(page), kReason));
}

}  // namespace

void DownloadWechatArticleImages(ItemDownload& item) {
  const Text page =
      item.UsePage(ReadUntilAny({"weixin", kPictureList}, [&] { return ReadOnce(item.link()); }));
  item.Name({.title = ArticleTitle(page),
             .id = item.Field("mid"),
             .layout = Layout::kOneFolder,
             .slash = "-"});
  item.progress().Status("正在下载公众号文章图片中，请稍等……");
  Text cover = FirstNotEmpty({Variable(page, "cover"), Variable(page, "msg_cdn_url")});
  const std::optional<Text> written = BodyOf(page);
  Text body = item.Completed(written.value_or("")), listed = ListedPictures(page);
  // A post of words alone has the account's portrait as its cover.
  const bool isWords = Trim(RemoveLineBreaks(body)).empty() && IsPost(page, "10");
  if (isWords || Contains(cover, PortraitOn(page))) cover.clear();
  const bool isPicturePost = Variable(page, "msg_title").empty() && IsPost(page, "8");
  if (!listed.empty() && isPicturePost) body.clear();
  // An article has the list too, with the pictures of its body under other addresses.
  if (!Pictures(RemotePage(body)).empty()) listed.clear();
  // The notice of a deleted article has pictures too, but neither title nor cover.
  const bool isArticle = isWords || !cover.empty() || Contains(page, "var msg_title");
  if (isArticle) {  // it may be all words
    item.verdict().Recognise();
    item.verdict().FindPlace(Kind::kDetail);
  }
  if (!written && listed.empty() && isArticle && !isWords) body = PageWithoutPortrait(page);

  const Text article = (cover.empty() ? cover : PictureTag(cover)) + item.Completed(body);
  std::vector<Text> pictures = Pictures(RemotePage(article));
  for (const Text& address : SourcesIn(RemotePage(listed).html())) pictures.push_back(address);
  const bool isNotice = !isArticle && pictures.empty();
  item.SaveArticle(RemotePage(article + listed), std::move(pictures));
  const Text why = isNotice ? WhyThereIsNone(page) : Text();
  if (why.empty() || IsLoginOrCheck(item.verdict().page())) return;
  item.UsePage({page});
  item.verdict().Explain(Trouble::kGone, why);
}

}  // namespace vantorel

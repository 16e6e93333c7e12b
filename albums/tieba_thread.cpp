#include "albums/tieba_thread.h"

#include <algorithm>

#include "albums/album_pages.h"
#include "item/addresses.h"
#include "item/img_source.h"
#include "item/page_parts.h"
#include "toolkit/html.h"
#include "toolkit/json.h"
#include "toolkit/web_text.h"

namespace vantorel {
namespace {

const Text kSite = "https://" + kTiebaHost;
constexpr TextView kPicture = "BDE_Image";  // writers' portraits and smileys have other classes
constexpr TextView kPageCount = "共<span class=\"red\">";
constexpr TextView kPass = "tbpicau=";  // opens that one size of the picture only

Text FullSize(const Text& address) {
  const Text signature = "sign=" + GetTextBetween(address, "sign=", "/") + "/";
  return Replace(Remove(address, signature), "w%3D580", "pic/item");
}

TiebaPage ReadDrawnPage(const Text& address) {
  const Text headers =
      Join({"Connection: Keep-Alive", "Accept: */*", "Accept-Language: zh-cn",
            "Referer: " + address, "User-Agent: okhttp/3.7.0.6", "Host: " + kTiebaHost},
           "\r\n");
  TiebaPage drawn{.page = Known(ReadOnce(address, {.headers = headers}), {kPicture, kPageCount})};
  const Text& page = drawn.page.text;
  drawn.title = TitleOf(page);
  // Parts of a page may stand in comments, from which its scripts take them. A post repeats its
  // text in an attribute.
  for (const ListedTag& tag : TagsWith(Remove(page, "<!--"), kPicture)) {
    const Text shown = AttributeOf(tag.tag, "src");
    const bool isReal = !shown.empty() && !IsPlaceholderIn(tag.tag, shown);
    const Text source = isReal ? shown : WrittenSourceOf(tag.tag);
    const bool isPicture = StartsWith(tag.tag, "<img", Letters::kAnyCase);
    if (isPicture && !source.empty()) drawn.pictures.push_back(source);
  }
  drawn.videos = Addresses(page, "data-video=\"");
  std::erase(drawn.videos, Text());
  drawn.pages = IntegerOf(GetTextBetween(page, kPageCount, "</"));
  drawn.hasPosts = drawn.pages > 0 || !drawn.pictures.empty();
  return drawn;
}

Page ReadList(TextView list, const Text& address, const Text& referer) {
  const Text headers = kScriptRequestHeaders + Text("\r\nReferer: ") + referer;
  const Sign sign = HasListAt(list);
  const auto read = [&] { return ReadOnce(address, {.headers = headers}); };
  return Known(ReadUntilKnown(sign, read, 2), sign);
}

Text FirstOf(const Json& entry, std::initializer_list<TextView> keys) {
  for (const TextView key : keys) {
    if (const Text text = entry[key].text(); !text.empty()) return text;
  }
  return {};
}

TiebaPage ReadPosts(const Text& thread, const Text& number, const Text& referer) {
  TiebaPage posts{.page = ReadList("data.post_list",
                                   kSite + "/mg/p/getPbData?kz=" + thread + "&pn=" + number +
                                       "&rn=30&format=json&obj_param2=chrome",
                                   referer)};
  const Json data = Json::OfReply(posts.page.text)["data"];
  posts.title = data.At("thread.title").text();
  posts.pages = IntegerOf(data.At("page.total_page").text());
  const std::vector<Json> entries = data["post_list"].items();
  posts.hasPosts = !entries.empty();
  for (const Json& post : entries) {
    for (const Json& part : post["content"].items()) {
      const Text type = part["type"].text();
      if (type == "3") {
        posts.pictures.push_back(FirstOf(part, {"origin_src", "big_cdn_src", "cdn_src"}));
      } else if (type == "5") {
        posts.videos.push_back(part["link"].text());
      }
    }
  }
  return posts;
}

// All pictures of a thread, whichever page they are on.
TiebaPage ReadPictureList(const Text& thread, bool onlyAuthor, const Text& referer) {
  TiebaPage list{.page = ReadList("data.pic_list",
                                  kSite + "/photo/bw/picture/guide?tid=" + thread +
                                      "&see_lz=" + NumberText(int(onlyAuthor)) +
                                      "&from_page=0&alt=jview&next=1000&prev=1000",
                                  referer),
                 .title = thread};
  const Json data = Json::OfReply(list.page.text)["data"];
  std::vector<Json> pictures = data["pic_list"].items();
  std::ranges::stable_sort(pictures, {},
                           [](const Json& picture) { return IntegerOf(picture["index"].text()); });
  for (const Json& picture : pictures) {
    const Text source = FirstOf(picture.At("img.original"), {"waterurl", "url"});
    const Text host = GetUrlHost(source);
    const bool isOldHost = host.ends_with(".hiphotos.baidu.com");
    list.pictures.push_back(isOldHost ? Replace(source, host, "imgsrc.baidu.com") : source);
  }
  list.pictureCount = IntegerOf(data["pic_amount"].text());
  return list;
}

TiebaPage ReadByInterfaces(const Text& address) {
  const Text thread = NumberText(IntegerOf(After(address, "/p/")));
  const int64_t number = std::max<int64_t>(IntegerOf(After(address, "pn=")), 1);
  const bool onlyAuthor = Contains(address, "see_lz=1");
  TiebaPage posts = ReadPosts(thread, NumberText(number), address);
  if (posts.pages > 1 && !onlyAuthor) return posts;
  // Some threads don't show their posts, and then the list may be a page's or the thread's.
  TiebaPage list = ReadPictureList(thread, onlyAuthor, address);
  if (list.page.failed()) return posts;
  if (posts.page.failed()) return list;
  if (onlyAuthor || list.pictures.size() >= posts.pictures.size()) {
    posts.pictures = list.pictures;
    posts.hasPosts |= !list.pictures.empty();
    posts.pictureCount = list.pictureCount;
  }
  return posts;
}

}  // namespace

TiebaPage TiebaThread::Read(const Text& address) {
  Trouble why = Trouble::kNone;
  if (!isDrawnByScript_) {
    TiebaPage drawn = ReadDrawnPage(address);
    why = drawn.page.trouble;
    const bool hasPasses = std::ranges::any_of(
        drawn.pictures, [](const Text& picture) { return Contains(picture, kPass); });
    isDrawnByScript_ =
        Contains(address, "/p/") && (why == Trouble::kNotRecognised ||
                                     why == Trouble::kLoginNeeded || (fullSize_ && hasPasses));
    if (!isDrawnByScript_) {
      if (fullSize_) std::ranges::transform(drawn.pictures, drawn.pictures.begin(), FullSize);
      return drawn;
    }
  }
  TiebaPage page = ReadByInterfaces(address);
  // A check is the better reason: the user can pass it.
  if (page.page.failed() && why == Trouble::kLoginNeeded) page.page.trouble = why;
  return page;
}

}  // namespace vantorel

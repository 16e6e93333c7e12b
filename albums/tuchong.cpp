// 图虫: the posts and albums of a photographer, or the posts with a tag.
#include "albums/paged_album_window.h"
#include "item/addresses.h"
#include "platform/dialogs.h"
#include "toolkit/elements.h"
#include "toolkit/html.h"
#include "toolkit/json.h"
#include "toolkit/names.h"
#include "toolkit/search.h"
#include "toolkit/web_text.h"

namespace vantorel {
namespace {

const Text kDomain = "tuchong.com";
const Text kPhotoHost = "photo." + kDomain, kReferer = "https://" + kDomain + "/";
constexpr TextView kSiteId = "site_id\"";
constexpr TextView kAlbumEntry = "albums-wrap col-item";
constexpr int kPicturesPerPage = 20;

Text OwnerName(const Text& page) {
  constexpr Rewrite kSections[] = {{"图博 - "}, {"分享 - "},   {"相册 - "},
                                   {"的资料"},  {"收藏夹 - "}, {"活动 - "}};
  constexpr Rewrite kSiteNames[] = {{"最好的摄影师都在这"}, {"图虫网"}, {"-", "_"}};
  const Text title = Rewritten(Piece(page, "<title>", "</title>"), kSections);
  return Rewritten(RemoveBlanks(UpTo(title, " - ")), kSiteNames);
}

Text WithoutLastSlash(const Text& address) {
  return address.ends_with('/') ? Text(address.substr(0, address.size() - 1)) : address;
}

Text PostsOfSite(const Text& site, const Text& id, int page) {
  return site + "/rest/2/sites/" + id + "/posts?count=40&page=" + NumberText(page) +
         "&before_timestamp=0";
}

Text PostsWithTag(const Text& address, int page) {
  return Replace(WithoutLastSlash(UpTo(address, "?")), "com/tags/", "com/rest/tags/") +
         "/posts?page=" + NumberText(page) +
         "&count=40&order=" + (Contains(address, "?type=new") ? "new" : "weekly") +
         "&before_timestamp=";
}

// Their list goes by several names, and a post may have other pictures beside it.
std::vector<Json> ImagesIn(const Json& data) {
  for (const TextView list : {"image_list", "images"}) {
    if (const auto images = data.Find(list).items(); !images.empty()) return images;
  }
  const std::vector<Json> numbered = data.ObjectsWith("img_id");
  return numbered.empty() ? data.ObjectsWith("g") : numbered;
}

// Some replies name the pictures, others only their numbers. `user` is whose they are where the
// picture itself doesn't say.
std::vector<Text> AddressesOf(const std::vector<Json>& images, const Text& user) {
  constexpr Rewrite kFullSize[] = {{".webp", ".jpg", Letters::kAnyCase},
                                   {"/g/", "/f/", Letters::kAnyCase}};
  std::vector<Text> addresses;
  for (const Json& image : images) {
    const Text large = image.Find("g").text(), owner = image["user_id"].text();
    addresses.push_back(large.empty()
                            ? "http://" + kPhotoHost + "/" + (IntegerOf(owner) > 0 ? owner : user) +
                                  "/f/" + image["img_id"].text() + ".jpg"
                            : Rewritten(large, kFullSize));
  }
  return addresses;
}

Text OwnerOfPost(const Json& post) {
  for (const TextView key : {"site_id", "author_id"}) {
    if (const Text id = post.Find(key).text(); IntegerOf(id) > 0) return id;
  }
  return IdAtEndOf(post["url"].text());
}

// Those with pictures; the others have only words.
void AddPosts(std::vector<Json>& posts, const Json& part) {
  if (part["type"].text() == "multi-photo") return posts.push_back(part);
  for (const Json& inner : part.items()) AddPosts(posts, inner);
}

// The list of posts is the only place that names their pictures, so each row keeps its own.
std::vector<Album> PostsOn(const Text& reply, TextView coverKey, const Text& owner) {
  std::vector<Json> posts;
  AddPosts(posts, Json::OfReply(reply));
  std::vector<Album> albums;
  for (const Json& post : posts) {
    albums.push_back(
        {.title = CleanTitleForFileName(post["title"].text()),
         .count = post["image_count"].text(),
         .key = post["url"].text(),
         .owner = owner,
         .more = Join(AddressesOf(ImagesIn(post), OwnerOfPost(post)), "\n"),
         .cover = Replace(post.Find(coverKey).text(), ".webp", ".jpg", Letters::kAnyCase)});
  }
  return albums;
}

std::vector<Album> AlbumsOn(const Text& page, const Text& site, const Text& owner) {
  std::vector<Album> albums;
  for (const Text& entry : ElementsWith(page, kAlbumEntry)) {
    const std::vector<Text> links = ElementsWith(entry, "href="),
                            covers = ElementsWith(entry, "data-lazy-url=");
    albums.push_back(
        {.title = CleanTitleForFileName(WordsIn(entry, "title\"")),
         .count = Remove(WordsIn(entry, "count\""), "张"),
         .key = links.empty() ? Text() : WholeAddress(AttributeOf(links[0], "href"), site),
         .owner = owner,
         .cover = covers.empty() ? Text() : AttributeOf(covers.back(), "data-lazy-url")});
  }
  return albums;
}

std::vector<PictureToSave> WithOwnNames(const std::vector<Text>& addresses) {
  std::vector<PictureToSave> pictures;
  for (const Text& address : addresses) pictures.push_back({address, FileNameFromUrl(address)});
  return pictures;
}

AlbumPages PagesOf(const Album& album) {
  const Text images = Replace(WithoutLastSlash(album.key), "albums/", "rest/2/albums/") +
                      "/images?count=" + NumberText(kPicturesPerPage) + "&page=";
  return {.title = album.title,
          .count = IntegerOf(album.count),
          .perPage = kPicturesPerPage,
          .read = [images](int page) { return ReadOnce(images + NumberText(page)); },
          .sign = IsOrderlyJson,
          .cut =
              [](const Text& reply) {
                const Json json = Json::OfReply(reply);
                return WithOwnNames(AddressesOf(ImagesIn(json), json.Find("user_id").text()));
              }};
}

struct TuchongAlbumWindow final : PagedAlbumWindow {
  TuchongAlbumWindow()
      : PagedAlbumWindow({.caption = "图虫相册下图",
                          .prompt = "图虫摄影师/标签网址：",
                          .promptWidth = 142,
                          .covers = {60, 40}},
                         "10") {
    编辑框1.onDoubleClick = [this] { 编辑框1.Empty(); };
  }

  std::optional<Text> AcceptAddress() override {
    const Text address = TidyAddress("http://");
    if (!Contains(address, kDomain)) {
      ShowMessage("请输入正确的图虫摄影师网址！\r\n\r\n如：https://xxxx." + kDomain +
                      "/ 或 https://" + kDomain + "/xxxxxx/",
                  {}, this);
      return std::nullopt;
    }
    BeginList();
    return address;
  }

  Page ListAlbums(const Text& address) override {
    const Page page = ReadOnce(address);
    const Text site = "http://" + GetUrlHost(address),
               siteId = Json::Behind(page.text, kSiteId).text();
    const Text owner = OwnerName(page.text);
    const auto listPosts = [&](const std::function<Text(int)>& addressOf, TextView coverKey) {
      List({.read = [&](int number) { return ReadOnce(addressOf(number)); },
            .sign = IsOrderlyJson,
            .cut = [&](const Text& reply) { return PostsOn(reply, coverKey, owner); },
            .entryWord = "author_id"});
    };
    if (!siteId.empty()) {
      listPosts([&](int n) { return PostsOfSite(site, siteId, n); }, "s");
    } else if (Contains(address, "/tags/")) {
      listPosts([&](int n) { return PostsWithTag(address, n); }, "cover_image_src");
    } else {
      // Only this page leads to a photographer's posts.
      ListingFailed(Known(page, kAlbumEntry).trouble);
    }
    if (!WindingDown()) ListAlbumPage(site, owner);
    return page;
  }

  void ListAlbumPage(const Text& site, const Text& owner) {
    const Page page = ReadOnce(site + "/albums/");
    AddNewAlbums(AlbumsOn(page.text, site, owner));
    const Trouble why = Known(page, {"albums-wrap", kSiteId, "相册 - "}).trouble;
    // Only a photographer with a host of his own is known to have that page.
    const bool hasOwnHost = !ContainsAny(site, {"//" + kDomain, "//www."});
    if (hasOwnHost ? why != Trouble::kGone : why == Trouble::kNoConnection) ListingFailed(why);
  }

  void DownloadAlbum(DownloadRun& run, const Album& album, int) override {
    const bool isPost = !Contains(album.key, "albums/");
    const Text id = IdAtEndOf(album.key);
    DownloadFolder folder = run.AlbumFolder(
        {JoinNames({"图虫", album.owner}), isPost ? "图博" : "相册", JoinNames({id, album.title})},
        id);
    if (!isPost) {
      return SavePicturesOf(album, PicturesOfAlbum(PagesOf(album), folder), folder, kReferer);
    }
    const std::vector<Text> addresses = Split(album.more, "\n");
    if (addresses.empty()) return folder.Fail(album.title, Trouble::kNotRecognised);
    folder.CompareCount(album.title, int64_t(addresses.size()), IntegerOf(album.count));
    SavePicturesOf(album, WithOwnNames(addresses), folder, kReferer);
  }
};

}  // namespace

void OpenTuchongAlbums() { TheWindow<TuchongAlbumWindow>().Open(); }

}  // namespace vantorel

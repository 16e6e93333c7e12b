// 衣联网. Its blocks have no known markers, so pictures are told by their addresses: those that
// the page shows as thumbnails are the main pictures, the others its description.
#include <algorithm>
#include <set>

#include "browser/item_reader.h"
#include "fetch/second_try.h"
#include "item/item_download.h"
#include "platform/web_requests.h"
#include "toolkit/regex.h"

namespace vantorel {
namespace {

// Not the logos and buttons of the site, which lie elsewhere on these hosts.
std::vector<Text> GoodsPictures(TextView page) {
  std::vector<Text> goods;
  for (const PictureToSave& picture : PicturesOnPage(page)) {
    const Text place = FirstMatch(picture.address, R"(//img\d*\.eelly\.com/+(G\d+|data/files)/)");
    if (!place.empty()) goods.push_back(picture.address);
  }
  return goods;
}

Text FullSize(const Text& address) {
  return ReplacePattern(address, R"(/small_(?:\d+_)?([^/]+)$)", "/$1");
}

// Picture servers answer 404 or 403 for what they don't have. A lost connection or a server that
// is busy proves nothing.
bool IsRefused(const Text& address) {
  constexpr int kTooManyRequests = 429;
  const HttpReply reply = FetchTwice(PlainReadRequest(address));
  return !reply.ok() && !IsLostByTheLine(reply) && reply.status != kTooManyRequests;
}

// "{title}_{kind}批发_衣联网"
Text Title(TextView page) { return ReplacePattern(Trim(TitleOf(page)), "(_[^_]*)?_衣联网$", ""); }

bool HasLoginForm(TextView page) { return Contains(page, "account_login"); }

}  // namespace

void ScrapeEellyItem(ItemDownload& item) {
  const auto holdsItem = [](const Text& page) {
    return !GoodsPictures(page).empty() &&
           (!HasLoginForm(page) || Contains(TitleOf(page), "批发_"));
  };
  const auto barrier = [](const Page& page) {
    return HasLoginForm(page.text) ? Trouble::kLoginNeeded : Trouble::kNone;
  };
  const Text page = item.UsePage(ReadOrAskUser(item.link(), {holdsItem, barrier}));
  item.Name(NamedByTitle(Title(page)));

  std::vector<Text> thumbnails, others;
  std::set<Text> mainNames;  // what the sizes of each thumbnail have in common
  const auto isMain = [&](const Text& address) {
    return mainNames.contains(StemOfAddress(FullSize(address)));
  };
  for (const Text& address : GoodsPictures(page)) {
    if (FullSize(address) == address) {
      others.push_back(address);
    } else if (mainNames.insert(StemOfAddress(FullSize(address))).second) {
      thumbnails.push_back(address);
    }
  }
  std::erase_if(others, isMain);

  if (item.Begin(Kind::kMain)) {
    std::vector<Text> pictures;
    for (const Text& thumbnail : thumbnails) {
      const Text large = FullSize(thumbnail);
      pictures.push_back(IsRefused(large) ? thumbnail : large);
    }
    item.SaveMain(pictures);
  }
  if (item.Begin(Kind::kDetail)) item.SavePicturePages(others);
}

}  // namespace vantorel

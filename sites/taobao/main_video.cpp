#include "sites/taobao/main_video.h"

#include "browser/ask_browser.h"
#include "browser/browser_rules.h"
#include "platform/disk.h"
#include "platform/worker.h"
#include "shell/wishes.h"
#include "sites/taobao/hosts.h"
#include "sites/taobao/item_intake.h"
#include "sites/taobao/item_page.h"
#include "sites/taobao/item_state.h"
#include "toolkit/search.h"

namespace vantorel {
namespace {

constexpr TextView kQuotedId = "videoId\":\"", kBareId = "videoId\":";
constexpr TextView kAddress = "imgVedioUrl\":\"";  // as the sites spell it

struct Video {
  Text id, address;
};

// The first marker on the page decides.
Video VideoOn(TextView written) {
  const Text page = WithoutBlanksAtColons(written);
  Video video;
  if (Contains(page, kQuotedId)) {
    video.id = Piece(page, kQuotedId, "\"");
  } else if (Contains(page, kAddress)) {
    video.address = Piece(page, kAddress, "\"");
    if (Contains(video.address, "/") && Contains(video.address, ".")) {
      video.id = UpTo(Split(video.address, "/").back(), ".");
    }
  } else {
    video.id = Trim(Remove(UpTo(Piece(page, kBareId, ","), "}"), "\""));
  }
  if (!IsVideoId(video.id)) video.id = GetTextBetween(page, "data-vid=\"", "\"");
  return video;
}

// 1688 tells some videos to members only.
Text VideoPage(const ItemDownloadState& state) {
  const Sign sign = SignOfSecondLook(state);
  Page page = SecondLook(state);
  const bool told = ContainsAny(WithoutBlanksAtColons(page.text), {kQuotedId, kAddress});
  if (!told && Contains(page.text, kTaobaoLoginHost)) {
    const Text shown =
        AskBrowser(WantedPage::kVideoPage, {.url = state.item.link()}).value_or(Text());
    if (sign.IsOn(shown)) return shown;
    if (WindingDown()) page = {.trouble = Trouble::kLoginNeeded};  // he hasn't been asked
  }
  return state.item.Need(std::move(page), sign, "视频");
}

}  // namespace

bool IsVideoId(TextView text) {
  constexpr size_t kShortest = 4;
  return text.size() >= kShortest && text.find_first_of("0123456789") != TextView::npos;
}

Text PlayAddress(TextView video) {
  if (video.empty()) return {};
  return "http://" + Text(kTaobaoVideoHost) + "/play/u/1/p/1/e/6/t/1/" + video + ".mp4";
}

Page SecondLook(const ItemDownloadState& state) {
  return ReadAlibabaPage(state.item, WantedPage::kVideoPage);
}

Sign SignOfSecondLook(const ItemDownloadState& state) {
  return [title = TitleOf(state.page)](const Text& page) {
    return (!title.empty() && TitleOf(page) == title) || HoldsAlibabaItem(page) ||
           ContainsAny(page, {kBareId, kAddress, "data-vid=\""});
  };
}

Text MainVideoAddress(TextView page) {
  const Video video = VideoOn(page);
  return IsVideoId(video.id) ? PlayAddress(video.id) : video.address;
}

void SaveMainVideo(ItemDownloadState& state) {
  if (!WantsVideos()) return;
  const Text& link = state.item.link();
  Text address = state.facts.mainVideo;
  if (!state.facts.isFromData && !Contains(address, kTaobaoVideoHost) && Contains(link, "1688.")) {
    const Text found = MainVideoAddress(VideoPage(state));
    if (!found.empty()) address = found;
  }
  state.item.SaveVideo(address, SafeName(state.itemId) + "_A.mp4", "正在下载主图视频中……");
}

}  // namespace vantorel

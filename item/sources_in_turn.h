// Several documents that may each hold the same thing, such as three interfaces that tell the
// address of one video. A refusal is kept back, because a later source may still give the thing:
//
//   SourcesInTurn sources(item);
//   for (const Text& url : urls) {
//     const Text video = VideoIn(sources.TakeIfAny(ReadOnce(url), "\"playUrl\""));
//     if (!video.empty()) return video;
//   }
//   sources.TellRefusal();
//
// For the item's worker.
#pragma once

#include <optional>

#include "item/item_download.h"

namespace vantorel {

class SourcesInTurn {
 public:
  explicit SourcesInTurn(ItemDownload& item) : item_(item) {}

  // As ItemDownload::Need and NeedIfAny, but nothing is told yet.
  Text Take(Page document, const Sign& sign);
  Text TakeIfAny(Page document, const Sign& sign);
  // The first refusal, if there was one, becomes the item's trouble. `what` is as for
  // ItemDownload::Need.
  void TellRefusal(TextView what = {});
  bool haveAnswered() const { return haveAnswered_; }  // one of them at least
  bool haveRefused() const { return refusal_.has_value(); }

 private:
  struct Refusal {
    Page document;
    Sign sign;
  };
  ItemDownload& item_;
  std::optional<Refusal> refusal_;
  bool haveAnswered_ = false;
};

// The sign of a whole page that may have nothing to list: it holds one of the words or shows
// nothing at all, as one that scripts fill does, and it is no notice, login or check.
Sign PageWithAnyOf(const Sign& words);

}  // namespace vantorel

// The pages of a Tieba thread: as the site draws them for some visitors, else from the interfaces
// that its script asks. For workers.
#pragma once

#include <vector>

#include "fetch/replies.h"

namespace vantorel {

inline const Text kTiebaHost = "tieba.baidu.com";

struct TiebaPage {
  Page page;  // has a trouble when it is none of a thread
  Text title;
  std::vector<Text> pictures, videos;
  bool hasPosts = true;      // else the site has lost the page, as each page of a thread has some
  int64_t pages = 0;         // that the thread has, where it is told
  int64_t pictureCount = 0;  // that `pictures` should have, where it is told
};

class TiebaThread {
 public:
  // With `fullSize` the pictures are those that were posted, else as the page shows them.
  explicit TiebaThread(bool fullSize) : fullSize_(fullSize) {}

  TiebaPage Read(const Text& address);

 private:
  const bool fullSize_;
  bool isDrawnByScript_ = false;
};

}  // namespace vantorel

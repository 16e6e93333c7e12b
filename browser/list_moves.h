// Scrolls a drawn list, look by look, so that its page loads the rest of it. One for a whole visit,
// beside the watch that judges it.
#pragma once

#include "browser/list_watch.h"

namespace vantorel {

class ListMoves {
 public:
  explicit ListMoves(const ListWatch& watch) : watch_(watch) {}

  // As the watch is: something else is wanted, and each look, which is told of before the watch is.
  void Ask(ListWatch::Wish wish);
  void See(ListOnPage& page, ListMove moved);

  ListMove NextInPage();  // of a list whose pages are turned
  ListMove NextInGrowing();
  ListMove ToMore();  // the first one behind what has been taken

  // The page has only the cards near its window. Such a list is gone through from the top, by less
  // than the window's height: whoever jumps to its end never sees those between.
  bool keepsFew = false;
  // Some cards are grey: it stays at each place of the page until those there are drawn.
  bool lingers = false;

 private:
  bool IsDrawn() const;  // what is at the place to which it has scrolled

  const ListWatch& watch_;
  ListMove moved_ = ListMove::kNone;  // the last one,
  std::vector<Text> left_;            // the entries that stood there before it,
  int looks_ = 0;                     // and those since then
  size_t around_ = 0;
  bool isAtBottom_ = false;  // has been there, with the same last entry
  Text sought_;              // the last entry of a page to which it has gone back
};

}  // namespace vantorel

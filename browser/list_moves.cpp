#include "browser/list_moves.h"

#include "browser/looks.h"

namespace vantorel {

void ListMoves::Ask(ListWatch::Wish wish) {
  isAtBottom_ = false;
  if (wish != ListWatch::kPage) sought_.clear();
}

void ListMoves::See(ListOnPage& page, ListMove moved) {
  const std::vector<Text>&now = page.entries, &before = watch_.page().entries;
  // Whoever has been at the bottom gets no further by going back and on, until more comes.
  isAtBottom_ &= !now.empty() && !before.empty() && now.back() == before.back();
  page.goesOn &= !isAtBottom_;
  if (moved == ListMove::kOn) isAtBottom_ = !page.goesOn;
  if (now.empty() || moved == ListMove::kToTop) sought_.clear();
  ++looks_;
  if (moved == ListMove::kNone) return;
  moved_ = moved;
  left_ = now;
  looks_ = 0;
}

bool ListMoves::IsDrawn() const {
  constexpr int kDrawn = 5;
  return looks_ >= kDrawn || watch_.page().entries != left_;
}

ListMove ListMoves::NextInPage() {
  if (lingers && (watch_.quietLooks() == 0 || !IsDrawn())) return ListMove::kNone;
  const std::vector<Text>& shown = watch_.page().entries;
  const bool isFull = watch_.layout.usual > 0 && std::ssize(shown) >= watch_.layout.usual;
  if (shown.empty() || isFull) return ListMove::kOn;
  // The rest of a page may come when the end of its list is in view, which a tall foot hides.
  if (shown.back() == sought_)
    return watch_.quietLooks() == kQuiet / 2 ? ListMove::kToBottom : ListMove::kNone;
  if (!isAtBottom_) return ListMove::kOn;
  sought_ = shown.back();
  return ListMove::kToList;
}

ListMove ListMoves::NextInGrowing() {
  constexpr int kMoves = 3;
  const int quiet = watch_.quietLooks();
  if (watch_.hasCome() || quiet == 0) return ListMove::kNone;
  if (keepsFew) return IsDrawn() ? ToMore() : ListMove::kNone;
  const int round = quiet % kQuiet;
  if (round < kMoves) return ToMore();
  // Some pages look for more only once the scrolling has ended: at the list's end, or at theirs.
  return round == kMoves       ? ListMove::kToList
         : round == 3 * kMoves ? ListMove::kToBottom
                               : ListMove::kNone;
}

// What loads more may listen for the moment at which the list's end comes into view, or that of
// the page. Some listen for a while only after they have been left.
ListMove ListMoves::ToMore() {
  if (keepsFew) return isAtBottom_ && moved_ == ListMove::kOn ? ListMove::kBack : ListMove::kOn;
  constexpr ListMove kAround[] = {ListMove::kToList, ListMove::kToBottom, ListMove::kBack};
  return kAround[around_++ % std::size(kAround)];
}

}  // namespace vantorel

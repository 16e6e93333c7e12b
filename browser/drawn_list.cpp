#include "browser/drawn_list.h"

#include <algorithm>

#include "browser/unseen_visit.h"
#include "toolkit/search.h"

namespace vantorel {
namespace {

constexpr int kTurnBound = 100;  // looks until a page that doesn't change is lost
constexpr int kRestBound = 150;  // looks at one that never rests
constexpr int kTwinsEvery = 25;  // looks at a row that seems to be the one before

}  // namespace

class DrawnList::Visit : UnseenVisit {
 public:
  Visit(const ListRequest& request, const Patience& patience, int first)
      : UnseenVisit(TheWindow<ListPageBrowserWindow>(), request.address(first), patience),
        request_(request) {}

  DrawnPage Read(int number) {
    bool isThere = GoTo(number);
    if (!isThere && isLost_) isThere = GoTo(number);
    KeepLogins();
    DrawnPage result{.hasOrder = hasOrder_,
                     .page = {browser_.PageSource(), trouble_, browser_.url()},
                     .words = browser_.VisibleWords()};
    result.hasNext = layout_ && TurnsByAddress();  // also behind a page that was lost
    if (!isThere) return result;
    result.links = links_;
    result.hasNext = hasNext_;
    result.promisesNext = row_.next == ListOnPage::kOn;
    return result;
  }

 private:
  bool GoTo(int number) {
    trouble_ = Trouble::kNone;
    isLost_ = false;
    if ((at_ == 0 || TurnsByAddress()) && !Open(number)) return false;
    while (at_ < number) {
      if (!hasNext_) return Fails(Trouble::kGone);
      if (!Turn()) return false;
    }
    return true;
  }

  bool TurnsByAddress() const {
    return layout_->hasAddresses || (layout_->next.empty() && !layout_->scrolls);
  }
  bool Fails(Trouble why) {
    trouble_ = why;
    return false;
  }
  bool IsLost() {
    at_ = 0;
    isLost_ = true;
    return Fails(Trouble::kNoConnection);
  }

  bool Open(int number) {
    if (std::exchange(isOpen_, true)) browser_.Navigate(request_.address(number));
    at_ = 0;
    coming_ = 1;
    links_.clear();
    row_ = {};
    if (!WaitForCards()) return false;
    if (!layout_->link) return Fails(Trouble::kNotRecognised);
    at_ = TurnsByAddress() ? number : 1;
    return PutInOrder();
  }

  bool WaitForCards() {
    if (!WaitForPage()) return Fails(Trouble::kNoConnection);
    const int most = static_cast<int>(request_.drawnWithin / kLook);
    std::optional<Trouble> verdict;
    Text withoutLinks;  // the last row that had none: more may come, as behind "recently viewed"
    for (int look = 0, dead = 0; look < most; ++look) {
      Pause(kLook);
      if (FindLayout() && Look(ListMove::kNone).row != withoutLinks && Rest()) {
        if (!layout_->link || TakeLinks()) return true;
        withoutLinks = found_.row;
      }
      if (const Trouble own = OwnNotice(browser_.url()); own != Trouble::kNone) return Fails(own);
      if (look % kLoginEvery != 0) continue;
      const std::vector<Text> cards = Cards();
      if (StaysAtLogin(browser_.LookAt(cards, Scroll::kNone))) {
        if (!LetUserPass(cards)) return Fails(Trouble::kLoginNeeded);
        look = 0;
      }
      const Text words = browser_.VisibleWords();
      if (const Trouble own = OwnNotice(words); own != Trouble::kNone) return Fails(own);
      // Only one that stays: a page may say so until its list comes.
      const auto before = std::exchange(
          verdict, request_.verdict ? request_.verdict({.text = words, .url = browser_.url()})
                                    : std::nullopt);
      if (verdict && verdict == before && look > kLongQuiet) return Fails(*verdict);
      const bool isDead = browser_.loaded() && words.empty() && browser_.PageSource().empty();
      dead = isDead ? dead + kLoginEvery : 0;
      if (dead > kLongQuiet) return Fails(Trouble::kNoConnection);
    }
    return withoutLinks.empty() ? false : Fails(Trouble::kNotRecognised);
  }

  bool FindLayout() {
    const auto stands = [&](const ListLayout& layout) {
      return browser_.LookAtList({layout.card}, ListMove::kNone).cards > 0;
    };
    const auto found = std::ranges::find_if(request_.layouts, stands);
    if (found != request_.layouts.end()) layout_ = &*found;
    return found != request_.layouts.end();
  }

  std::vector<Text> Cards() const {
    std::vector<Text> cards;
    for (const ListLayout& layout : request_.layouts) cards.push_back(layout.card);
    return cards;
  }

  Trouble OwnNotice(const Text& words) const {
    const auto said = std::ranges::find_if(
        request_.notices, [&](const auto& notice) { return Contains(words, notice.first); });
    return said == request_.notices.end() ? Trouble::kNone : said->second;
  }

  bool PutInOrder() {
    const auto& [chosen, name] = layout_->chosen;
    if (!chosen.empty() && !ClickFirst(chosen, name)) return Fails(Trouble::kNotRecognised);
    hasOrder_ = std::ranges::all_of(layout_->order,
                                    [&](const Text& word) { return ClickFirst("*", word); });
    return at_ > 0 || IsLost();
  }

  // False where there is nothing to click.
  bool ClickFirst(const Text& selector, const Text& word) {
    const ListMarks marks{layout_->card, selector, {word}};
    if (browser_.LookAtList(marks, ListMove::kTurn).next == ListOnPage::kNone) return false;
    // The list may be the same as before.
    for (int look = 0; look < kTurnBound; ++look) {
      Pause(kLook);
      const ListOnPage now = Look(ListMove::kNone);
      if (now.cards > 0 && now.row != row_.row) break;
    }
    if (!Rest()) at_ = 0;
    TakeLinks();
    return true;
  }

  ListOnPage Look(ListMove move) {
    ++looks_;
    ListMarks marks{layout_->card, layout_->next, layout_->nextSays};
    std::ranges::replace(marks.words, Text("#"), NumberText(coming_ + 1));
    return browser_.LookAtList(marks, move, row_.cards);
  }

  // Waits until no more entries come, which some pages add only as one scrolls through them.
  bool Rest() {
    found_ = {};
    for (int look = 0, quiet = 0; look < kRestBound; ++look) {
      const ListOnPage now = Look(layout_->scrolls ? ListMove::kNone : ListMove::kOn);
      const bool isSame = now.cards > 0 && now.row == found_.row && now.next == found_.next;
      quiet = isSame && (layout_->scrolls || !now.goesOn) ? quiet + 1 : 0;
      found_ = now;
      // What leads on may come after the entries.
      const bool isOn = now.next == ListOnPage::kOn;
      const bool lacksSome = isOn && now.cards < layout_->usual;
      if (quiet >= (lacksSome ? kLongQuiet : isOn || layout_->next.empty() ? kQuiet : 2 * kQuiet)) {
        break;
      }
      if (now.cards == 0 && look > kQuiet) break;
      Pause(kLook);
    }
    return found_.cards > 0;
  }

  // False when they are still those of the page before.
  bool TakeLinks() {
    const bool hasGrown = row_.cards > 0 && found_.cards > row_.cards && found_.start == row_.row;
    const int first = hasGrown ? row_.cards : 0;
    std::vector<Text> links;
    for (const Text& cut : layout_->isClicked ? browser_.LinksBehindCards(layout_->card, first)
                                              : browser_.CardsOfList(layout_->card, first)) {
      const Text link = cut.empty() ? Text() : layout_->link(cut);
      if (!link.empty()) links.push_back(link);
    }
    if (links.empty() || links == links_) return false;
    links_ = std::move(links);
    row_ = found_;
    // A list that scrolls may go on without saying so.
    hasNext_ = row_.next == ListOnPage::kOn || layout_->next.empty() ||
               (layout_->scrolls && row_.next == ListOnPage::kNone);
    return true;
  }

  // Waits until other entries stand there; the old ones stay for a while.
  bool Turn() {
    if (!layout_->scrolls) Look(ListMove::kTurn);
    coming_ = at_ + 1;
    const auto turned = [&] { return Rest() && TakeLinks(); };
    ListOnPage now;
    for (int look = 1, end = looks_ + kTurnBound; looks_ < end; ++look) {
      Pause(kLook);
      now = Look(layout_->scrolls ? ListMove::kToEnd : ListMove::kNone);
      // Other entries may have the same titles and pictures.
      const bool mayDiffer = now.row != row_.row || (!layout_->scrolls && look % kTwinsEvery == 0);
      if (now.cards > 0 && mayDiffer && turned()) return ++at_;
      if (layout_->scrolls && now.next == ListOnPage::kOff) return Ends();
    }
    // Without a line below the list nothing has promised more.
    return layout_->scrolls && now.next == ListOnPage::kNone ? Ends() : IsLost();
  }
  bool Ends() {
    hasNext_ = false;
    return Fails(Trouble::kGone);
  }

  const ListRequest request_;
  const ListLayout* layout_ = nullptr;
  bool isOpen_ = false;
  int at_ = 0;      // the page that is shown; 0: none
  int coming_ = 1;  // the one that is shown or waited for
  int looks_ = 0;
  ListOnPage found_, row_;  // as it rests, and as it was when its links were taken
  std::vector<Text> links_;
  bool hasNext_ = false, hasOrder_ = true;
  Trouble trouble_ = Trouble::kNone;
  bool isLost_ = false;
};

struct DrawnList::Shared {
  std::optional<Visit> visit;
};

DrawnList::DrawnList(ListRequest request)
    : request_(std::move(request)), shared_(std::make_shared<Shared>()) {}

std::optional<DrawnPage> DrawnList::Read(int number) {
  const Patience patience(Patience::kLogin, request_.address(number));
  return UntilStopped<DrawnPage>([=, request = request_, shared = shared_] {
    if (!shared->visit) shared->visit.emplace(request, patience, number);
    return std::optional(shared->visit->Read(number));
  });
}

}  // namespace vantorel

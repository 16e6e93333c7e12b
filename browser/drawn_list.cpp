#include "browser/drawn_list.h"

#include <algorithm>

#include "browser/unseen_visit.h"
#include "toolkit/search.h"

namespace vantorel {
namespace {

using namespace std::chrono_literals;
using Clock = std::chrono::steady_clock;

constexpr int kTurnBound = 100;  // looks at a page with nothing under way until it doesn't change
constexpr int kTwinsEvery = 25;  // looks at a row that seems to be the one before
// For a page that goes on loading, since its last new entry.
constexpr Clock::duration kBusyLimit = 30s, kBusyInVain = 5s;
constexpr auto kBeforeSecondTry = 1s;

}  // namespace

class DrawnList::Visit : UnseenVisit {
 public:
  Visit(const ListRequest& request, const Patience& patience, int first)
      : UnseenVisit(TheWindow<ListPageBrowserWindow>(), request.address(first), patience),
        request_(request) {
    if (request_.layouts.size() == 1) layout_ = &request_.layouts[0];
  }

  DrawnPage Read(int number) {
    taken_.clear();
    bool isThere = GoTo(number);
    if (isLost_) {
      Pause(kBeforeSecondTry);
      isThere = GoTo(number);
    }
    KeepLogins();
    DrawnPage result{
        .hasOrder = hasOrder_,
        .cut = isThere ? trouble_ : Trouble::kNone,
        .cards = row_.cards,
        .page = {browser_.PageSource(), isThere ? Trouble::kNone : trouble_, browser_.url()}};
    const bool isPaged = layout_ && TurnsByAddress();
    result.hasNext = isPaged;  // also behind a page that was lost
    if (isThere) {
      result.links = taken_.empty() ? links_ : taken_;
      result.hasNext = hasNext_;
      result.promisesNext = row_.next == ListOnPage::kOn;
    }
    result.isEnd = layout_ && layout_->scrolls && !hasNext_;
    result.due = isPaged ? layout_->usual : result.isEnd ? row_.count : 0;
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
  bool Scrolls() const {
    return layout_ ? layout_->scrolls : std::ranges::any_of(request_.layouts, &ListLayout::scrolls);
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
    hasNext_ = false;
    if (!WaitForPage()) return IsLost();
    if (!WaitForLinks()) return false;
    if (!layout_->link) return Fails(Trouble::kNotRecognised);
    at_ = TurnsByAddress() ? number : 1;
    return PutInOrder();
  }

  bool WaitForLinks() {
    const auto end = Clock::now() + request_.drawnWithin;
    do {
      const bool isSwept = !Scrolls();
      if (!Rest()) return false;
      if (!layout_) FindLayout();
      if (!layout_->link) return true;
      if (!isSwept && !Scrolls() && !Rest()) return false;
      if (TakeLinks()) return true;
      // More may come, as behind "recently viewed".
      if (request_.layouts.size() > 1) layout_ = nullptr;
    } while (Clock::now() < end);
    return Fails(Trouble::kNotRecognised);
  }

  void FindLayout() {
    const auto stands = [&](const ListLayout& layout) {
      return browser_.LookAtList({layout.card}, ListMove::kNone).cards > 0;
    };
    const auto found = std::ranges::find_if(request_.layouts, stands);
    layout_ = found == request_.layouts.end() ? &request_.layouts[0] : &*found;
    found_ = Look(ListMove::kNone);
  }

  std::vector<Text> Cards() const {
    std::vector<Text> cards;
    for (const ListLayout& layout : request_.layouts) cards.push_back(layout.card);
    return cards;
  }

  bool PutInOrder() {
    if (trouble_ != Trouble::kNone) return true;  // a login that lies over the list
    const auto& [chosen, name] = layout_->chosen;
    if (!chosen.empty() && !Press(chosen, name)) return Fails(Trouble::kNotRecognised);
    const auto press = [&](const Text& word) { return at_ > 0 && Press({}, word); };
    hasOrder_ = TurnsByAddress() || std::ranges::all_of(request_.order, press) || at_ == 0;
    return at_ > 0;
  }

  // False where there is nothing to click.
  bool Press(const Text& selector, const Text& word) {
    // The first one is the only word that no other menu or button of a shop has.
    static const std::vector<Text> kSortBar = {"价格", "综合", "销量", "人气",
                                               "新品", "收藏", "时间"};
    if (!browser_.PressInList(layout_->card, selector, word, kSortBar)) return false;
    taken_.clear();
    row_.cards = 0;  // none of them is known
    if (OthersCome(ListMove::kNone, kLongQuiet)) return true;
    // The list may be empty by now, or begin as before.
    if (isLost_ || trouble_ != Trouble::kNone || found_.cards == 0) at_ = 0;
    StandsAsFound();
    return true;
  }

  ListOnPage Look(ListMove move) {
    ListMarks marks =
        layout_ ? ListMarks{layout_->card, layout_->next, layout_->nextSays, layout_->count}
                : ListMarks{.card = Join(Cards(), ", ")};
    std::ranges::replace(marks.words, Text("#"), NumberText(coming_ + 1));
    return browser_.LookAtList(marks, move, row_.cards);
  }

  // Nothing when the page is lost, or the user has refused a login that lies over it or has come in
  // its place.
  std::optional<ListOnPage> NextLook(ListMove move) {
    Pause(kLook);
    const ListOnPage now = Look(move);
    if (!now.row.empty()) answered_ = Clock::now();
    if (browser_.isLost() || Clock::now() - answered_ > kBusyLimit) {
      IsLost();
      return std::nullopt;
    }
    if (++looks_ % kLoginEvery != 0) return now;
    if (!StaysAtLogin(now, now.cards > 0)) return now;
    const bool isPassed = LetUserPass(Cards());
    answered_ = news_ = Clock::now();
    if (isPassed) return now;
    hasNext_ = false;
    Fails(Trouble::kLoginNeeded);
    return std::nullopt;
  }

  // Waits until the page rests: what it has asked for is there, and then nothing changes for a
  // moment. False when no entries stand there then.
  bool Rest() {
    found_ = {};
    verdict_.reset();
    answered_ = news_ = Clock::now();
    for (int quiet = 0, most = -1;;) {
      const bool waitsInVain =
          found_.cards > 0 && found_.isBusy && Clock::now() - news_ > busyLimit_;
      if (waitsInVain) busyLimit_ = kBusyInVain;
      const auto now = NextLook(waitsInVain ? ListMove::kGiveUp
                                : Scrolls() ? ListMove::kNone
                                            : ListMove::kOn);
      if (!now) return !isLost_ && found_.cards > 0;
      if (now->cards > most) news_ = Clock::now();
      most = std::max(most, now->cards);
      const int usual = layout_ ? layout_->usual : 0;
      const bool isFull = usual > 0 && now->cards >= usual &&
                          (layout_->next.empty() || now->next != ListOnPage::kNone);
      const bool isSame = now->row == found_.row && now->next == found_.next &&
                          (Scrolls() || isFull || !now->goesOn) && !mayBeAtLogin();
      quiet = isSame && (isFull || !now->isBusy) ? quiet + 1 : 0;
      found_ = *now;
      if (found_.cards == 0) {
        if (NoneCome(quiet)) return false;
        continue;
      }
      const bool lacksSome = usual > 0 && !isFull && now->next != ListOnPage::kOff;
      const int enough = lacksSome && keepsPromises_ ? kLongQuiet : kQuiet;
      if (quiet < enough && Clock::now() - news_ < 2 * kBusyLimit) continue;
      keepsPromises_ &= !lacksSome;
      return true;
    }
  }

  // Of a page without entries: whether it says why, or has had its time.
  bool NoneCome(int quiet) {
    if (const Trouble own = OwnNotice(browser_.url()); own != Trouble::kNone) return !Fails(own);
    if (looks_ % kLoginEvery != 0) return false;
    const Text words = browser_.VisibleWords();
    if (const Trouble own = OwnNotice(words); own != Trouble::kNone) return !Fails(own);
    // Only one that stays: a page may say so until its list comes.
    const auto before = std::exchange(
        verdict_,
        request_.verdict ? request_.verdict({.text = words, .url = browser_.url()}) : std::nullopt);
    if (verdict_ && verdict_ == before && quiet > kLongQuiet) return !Fails(*verdict_);
    if (Clock::now() - news_ > request_.drawnWithin + kBusyLimit) {
      return !Fails(Trouble::kNoConnection);
    }
    return quiet * kLook > request_.drawnWithin;
  }

  Trouble OwnNotice(const Text& words) const {
    const auto said = std::ranges::find_if(
        request_.notices, [&](const auto& notice) { return Contains(words, notice.first); });
    return said == request_.notices.end() ? Trouble::kNone : said->second;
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
    taken_.insert(taken_.end(), links.begin(), links.end());
    links_ = std::move(links);
    StandsAsFound();
    return true;
  }

  void StandsAsFound() {
    row_ = found_;
    // A list that scrolls may go on without saying so.
    hasNext_ = row_.next == ListOnPage::kOn || layout_->next.empty() ||
               (layout_->scrolls && row_.next == ListOnPage::kNone);
    hasNext_ &= trouble_ != Trouble::kLoginNeeded;
  }

  bool Turn() {
    if (!layout_->scrolls) Look(ListMove::kTurn);
    coming_ = at_ + 1;
    if (OthersCome(layout_->scrolls ? ListMove::kToEnd : ListMove::kNone, kTurnBound)) return ++at_;
    if (isLost_ || trouble_ != Trouble::kNone) return false;
    // Without a line below the list nothing has promised more.
    if (!layout_->scrolls || found_.next == ListOnPage::kOn) return IsLost();
    hasNext_ = false;
    const bool isCut = found_.isBusy || found_.isBroken;
    return Fails(isCut ? Trouble::kNoConnection : Trouble::kGone);
  }

  // Waits until other entries stand there; the old ones stay for a while.
  bool OthersCome(ListMove move, int bound) {
    const bool scrolls = move == ListMove::kToEnd;
    found_ = {};
    answered_ = news_ = Clock::now();
    const auto since = news_;
    for (int idle = 0; Clock::now() - std::max(since, news_) < kBusyLimit;) {
      // To the end, up and down again; then some pages want a moment of rest.
      const auto now = NextLook(found_.isBusy || idle % kQuiet > 2 ? ListMove::kNone : move);
      if (!now) return false;
      found_ = *now;
      idle += !now->isBusy;
      // Other entries may have the same titles and pictures.
      const bool mayDiffer = now->row != row_.row || (!scrolls && idle % kTwinsEvery == 1);
      if (mayDiffer && Rest() && TakeLinks()) return true;
      if (found_.cards == 0 || isLost_) return false;
      if (scrolls && now->next == ListOnPage::kOff && !now->isBusy) return false;
      const bool isAll = now->count > 0 && now->cards >= now->count;
      if (idle > (isAll ? kQuiet : bound) && (isAll || now->count == 0)) return false;
    }
    return false;
  }

  const ListRequest request_;
  const ListLayout* layout_ = nullptr;  // nothing until it is known
  bool isOpen_ = false;
  int at_ = 0;      // the page that is shown; 0: none
  int coming_ = 1;  // the one that is shown or waited for
  int looks_ = 0;
  Clock::time_point answered_, news_;  // its last reply, and its last new entry
  Clock::duration busyLimit_ = kBusyLimit;
  bool keepsPromises_ = true;
  std::optional<Trouble> verdict_;
  ListOnPage found_, row_;  // as it rests, and as it was when its links were taken
  std::vector<Text> links_, taken_;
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

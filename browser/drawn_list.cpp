#include "browser/drawn_list.h"

#include <algorithm>
#include <ranges>
#include <unordered_set>

#include "browser/list_moves.h"
#include "browser/unseen_visit.h"
#include "fetch/second_try.h"
#include "toolkit/links.h"
#include "toolkit/search.h"

namespace vantorel {

using Clock = std::chrono::steady_clock;

class DrawnList::Visit : UnseenVisit {
 public:
  Visit(const ListRequest& request, const Patience& patience, int first)
      : UnseenVisit(TheWindow<ListPageBrowserWindow>(), request.address(first), patience),
        request_(request) {
    if (request_.layouts.size() == 1) Choose(&request_.layouts[0]);
    watch_.layout.drawnWithin = static_cast<int>(request_.drawnWithin / kLook);
  }

  DrawnPage Read(int number) {
    bool isThere = GoTo(number);
    if (isLost_ || SaysNothing()) {
      Pause(kBeforeSecondTry);
      isThere = GoTo(number);
    }
    KeepLogins();
    const ListOnPage& shown = watch_.page();
    DrawnPage result{
        .hasOrder = hasOrder_,
        .cut = isThere ? trouble_ : Trouble::kNone,
        .cards =
            static_cast<int>(std::max(shown.entries.size(), moves_.keepsFew ? given_.size() : 0)),
        .page = {browser_.PageSource(), isThere ? Trouble::kNone : trouble_, browser_.url()}};
    const bool isPaged = layout_ && TurnsByAddress();
    result.hasNext = isPaged;  // also behind a page that was lost
    if (isThere) {
      result.links = links_;
      result.hasNext = hasNext_;
      result.promisesNext = shown.next == ListOnPage::kOn;
    }
    result.isEnd = layout_ && layout_->scrolls && !hasNext_;
    result.due = isPaged ? layout_->usual : result.isEnd ? shown.count : 0;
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
    taken_.clear();
    hasNext_ = false;
    if (!WaitForLinks()) return false;
    if (!layout_->link) return Fails(Trouble::kNotRecognised);
    // A list that grows goes on behind the entries that it had before it was lost.
    const bool goesOn = layout_->scrolls && !given_.empty();
    at_ = TurnsByAddress() ? number : goesOn ? number - 1 : 1;
    if (!PutInOrder()) return false;
    std::vector<Text> links = CutAllLinks();
    if (isLost_) return false;
    Take(std::move(links));
    return true;
  }

  bool WaitForLinks() {
    const int end = looks_ + watch_.layout.drawnWithin;
    do {
      const bool isSwept = layout_;
      if (!Rests()) return false;
      if (!layout_) FindLayout();
      if (!layout_->link) return true;
      if (!isSwept && !Scrolls() && !Rests()) return false;
      if (!CutLinks().empty()) return true;
      // More may come, as behind "recently viewed".
      if (request_.layouts.size() > 1) Choose(nullptr);
    } while (looks_ < end);
    return Fails(Trouble::kNotRecognised);
  }

  bool Rests() { return Wait(ListWatch::kPage) == ListWatch::kStands; }

  void Choose(const ListLayout* layout) {
    layout_ = layout;
    watch_.layout.usual = layout ? layout->usual : 0;
    watch_.layout.hasBar = layout && !layout->next.empty();
  }

  void FindLayout() {
    const auto stands = [&](const ListLayout& layout) {
      return !browser_.LookAtList({layout.card}, ListMove::kNone).entries.empty();
    };
    const auto found = std::ranges::find_if(request_.layouts, stands);
    Choose(found == request_.layouts.end() ? &request_.layouts[0] : &*found);
    Look(ListMove::kNone);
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
    Look(ListMove::kNone);
    if (!browser_.PressInList(layout_->card, selector, word, kSortBar)) return false;
    // The list may have been in that order already, or be empty by now.
    if (Wait(ListWatch::kOrder) == ListWatch::kNone) at_ = 0;
    return true;
  }

  ListWatch::Verdict Look(ListMove move) {
    ListMarks marks =
        layout_ ? ListMarks{layout_->card, layout_->next, layout_->nextSays, layout_->count}
                : ListMarks{.card = Join(Cards(), ", ")};
    std::ranges::replace(marks.words, Text("#"), NumberText(coming_ + 1));
    const int known = layout_ && layout_->scrolls ? static_cast<int>(taken_.size()) : -1;
    ListOnPage page = browser_.LookAtList(marks, move, known);
    moves_.See(page, move);
    return watch_.See(page, Clock::now());
  }

  ListMove MoveFor(ListWatch::Wish wish) {
    if (wish == ListWatch::kMore) return moves_.NextInGrowing();
    // Only a layout knows where the list ends, and a feed begins that goes on for ever.
    const bool mayFeed = !layout_ && !watch_.page().entries.empty();
    return Scrolls() || mayFeed ? ListMove::kNone : moves_.NextInPage();
  }

  // All waits are this one. It ends early where the user refuses a login that lies over the page or
  // has come in its place.
  ListWatch::Verdict Wait(ListWatch::Wish wish) {
    verdict_.reset();
    moves_.Ask(wish);
    for (watch_.Ask(wish, Clock::now());;) {
      Pause(kLook);
      const ListWatch::Verdict verdict = browser_.isLost() ? ListWatch::kLost : Look(MoveFor(wish));
      const bool isThere = !watch_.page().entries.empty();
      // Without entries there may still be some, where what should have brought them was lost.
      const bool lacksAll = verdict == ListWatch::kNone && watch_.isCut();
      if (verdict == ListWatch::kLost || lacksAll) return IsLost(), ListWatch::kLost;
      if (++looks_ % kLoginEvery == 0 && StaysAtLogin(watch_.page(), isThere)) {
        if (!LetUserPass(Cards())) {
          Fails(Trouble::kLoginNeeded);
          return isThere ? ListWatch::kStands : ListWatch::kNone;
        }
        // The login may have led back to the list's beginning.
        if (wish != ListWatch::kPage) return IsLost(), ListWatch::kLost;
        watch_.Ask(wish, Clock::now());
      }
      if (!isThere && SaysWhy()) return ListWatch::kNone;
      if (verdict != ListWatch::kGoesOn && !mayBeAtLogin()) return verdict;
    }
  }

  // Of a page without entries.
  bool SaysWhy() {
    if (const Trouble own = OwnNotice(browser_.url()); own != Trouble::kNone) return !Fails(own);
    if (looks_ % kLoginEvery != 0) return false;
    const Text words = browser_.VisibleWords();
    if (const Trouble own = OwnNotice(words); own != Trouble::kNone) return !Fails(own);
    // Only one that stays: a page may say so until its list comes.
    const auto before = std::exchange(
        verdict_,
        request_.verdict ? request_.verdict({.text = words, .url = browser_.url()}) : std::nullopt);
    return verdict_ && verdict_ == before && watch_.quietLooks() > kLongQuiet && !Fails(*verdict_);
  }

  // Neither entries have come nor words in their place: the site may have refused its data with a
  // status of success.
  bool SaysNothing() const {
    return at_ == 0 && trouble_ == Trouble::kNone && given_.empty() && request_.verdict &&
           !verdict_;
  }

  Trouble OwnNotice(const Text& words) const {
    const auto said = std::ranges::find_if(
        request_.notices, [&](const auto& notice) { return Contains(words, notice.first); });
    return said == request_.notices.end() ? Trouble::kNone : said->second;
  }

  // The first card may also have got another name, as its item stands further down once more.
  bool HasLostCards() const {
    const std::vector<Text>& now = watch_.page().entries;
    if (taken_.empty() || std::ranges::count(now, taken_.front()) > 0) return false;
    size_t inPlace = 0;
    for (size_t at = 0; at < std::min(now.size(), taken_.size()); ++at)
      inPlace += now[at] == taken_[at];
    return 2 * inPlace < taken_.size();
  }

  // Of the entries that stand there, but for those to which others were only added.
  std::vector<Text> CutLinks() {
    const ListOnPage& shown = watch_.page();
    const bool hasGrown =
        taken_.size() < shown.entries.size() &&
        std::ranges::equal(taken_, shown.entries | std::views::take(taken_.size()));
    const int end = shown.first + static_cast<int>(shown.entries.size());
    const int first = shown.first + (hasGrown ? static_cast<int>(taken_.size()) : 0);
    std::vector<Text> links;
    lacking_ = 0;
    for (const Text& cut : layout_->isClicked ? browser_.LinksBehindCards(layout_->card, first, end)
                                              : browser_.CardsOfList(layout_->card, first, end)) {
      const Text link(FirstLineOf(cut.empty() ? Text() : layout_->link(cut)));
      lacking_ += link.empty();
      if (!link.empty()) links.push_back(link);
    }
    return links;
  }

  // Also those of grey cards, which stand for entries that are to come.
  std::vector<Text> CutAllLinks() {
    std::vector<Text> links = CutLinks();
    // In other lists a card without a link is an advert.
    if (!layout_->scrolls && !layout_->isClicked && layout_->usual == 0) return links;
    const int usual = std::exchange(watch_.layout.usual, 0);  // grey ones make no full page
    if (lacking_ > adverts_ && (layout_->scrolls || watch_.awaitsData()) && Rests())
      links = CutLinks();
    // Some are filled only once they have been in view for a moment. As many as stay grey then are
    // adverts, also on the next pages.
    if (lacking_ > adverts_ && !layout_->scrolls && !isLost_ && LookAtAllCards()) {
      links = CutLinks();
      adverts_ = lacking_;
    }
    watch_.layout.usual = usual;
    return links;
  }

  bool LookAtAllCards() {
    moves_.lingers = true;
    Look(ListMove::kToTop);
    const bool rests = Rests();
    moves_.lingers = false;
    return rests;
  }

  void Take(std::vector<Text> links) {
    const ListOnPage& shown = watch_.page();
    links_ = std::move(links);
    taken_ = shown.entries;
    given_.insert(links_.begin(), links_.end());
    // A list that scrolls may go on without saying so, and beyond its own count, but not for ever.
    constexpr int kFarBeyond = 2;
    hasNext_ = shown.next == ListOnPage::kOn || layout_->next.empty() ||
               (layout_->scrolls && shown.next == ListOnPage::kNone);
    hasNext_ |= moves_.keepsFew;  // what says that there are no more may have been jumped to
    hasNext_ &= shown.count == 0 || std::ssize(taken_) <= kFarBeyond * shown.count;
    hasNext_ &= trouble_ != Trouble::kLoginNeeded;
  }

  bool Turn() {
    const bool grows = layout_->scrolls;
    const ListWatch::Wish wish = grows ? ListWatch::kMore : ListWatch::kNextPage;
    constexpr int kMostLooks = 1200;
    moves_.Ask(wish);
    Look(grows ? moves_.ToMore() : ListMove::kTurn);
    coming_ = at_ + 1;
    for (const int end = looks_ + kMostLooks; looks_ < end;) {
      const ListWatch::Verdict verdict = Wait(wish);
      if (trouble_ != Trouble::kNone) return false;
      if (verdict == ListWatch::kNone) return IsLost();
      if (grows && !moves_.keepsFew && HasLostCards()) {
        moves_.keepsFew = true;
        Look(ListMove::kToTop);
        if (!Rests()) return false;
        continue;
      }
      // Links decide: other entries may have the same titles, and the same may look like others.
      std::vector<Text> links = verdict == ListWatch::kStands ? CutAllLinks() : CutLinks();
      if (isLost_) return false;
      if (grows) std::erase_if(links, [&](const Text& link) { return given_.contains(link); });
      // Where a click only adds entries and none came, all of them are cut again.
      if (!links.empty() && std::ranges::search(links, links_).empty()) {
        Take(std::move(links));
        return ++at_;
      }
      if (verdict != ListWatch::kStands) break;
    }
    // Without a line below the list that says so nothing has promised more.
    if (!grows || watch_.page().next == ListOnPage::kOn || watch_.isCut()) return IsLost();
    hasNext_ = false;
    return Fails(Trouble::kGone);
  }

  const ListRequest request_;
  const ListLayout* layout_ = nullptr;  // nothing until it is known
  ListWatch watch_;
  ListMoves moves_{watch_};
  bool isOpen_ = false;
  int at_ = 0;      // the page that is shown; 0: none
  int coming_ = 1;  // the one that is shown or waited for
  int looks_ = 0;
  std::optional<Trouble> verdict_;
  std::vector<Text> links_;         // of the page
  std::vector<Text> taken_;         // the entries from which they were cut
  std::unordered_set<Text> given_;  // links of all pages so far
  int lacking_ = 0;                 // entries that had none when they were last cut,
  int adverts_ = 0;                 // and that never got one on a page before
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

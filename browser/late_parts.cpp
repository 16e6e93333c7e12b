#include "browser/late_parts.h"

#include <algorithm>

#include "browser/second_opening.h"
#include "browser/unseen_visit.h"
#include "item/part_content.h"
#include "toolkit/search.h"

namespace vantorel {
namespace {

using namespace std::chrono_literals;
using Clock = std::chrono::steady_clock;

constexpr int kBound = 200;        // looks without anything new: the part doesn't come
constexpr int kWhileBusy = 3;      // times as many while the page is still loading
constexpr auto kPartLimit = 2min;  // for a part that never stops growing

// One part, from look to look: where to scroll next, and whether it stands.
class PartWatch {
 public:
  // False while there is nothing but a frame or a spinner.
  bool hasCome() const { return hasCome_; }
  int quietLooks() const { return quiet_; }
  Scroll nextScroll() const { return scroll_; }

  // True when the part stands.
  bool Stands(const PartOfPage& part) {
    PartContent now = ContentOfPart(part.html);
    if (IsUnnamedSpinner(now, part)) now.pictures.clear();
    // Beside pictures the words don't count: a countdown would never let them rest.
    const Text content = !now.pictures.empty() ? Join(now.pictures, " ")
                         : now.hasFrame        ? now.words + "<>"
                                               : now.words;
    const bool isNew = !std::exchange(hasCome_, !content.empty());
    quiet_ = std::exchange(content_, content) == content ? quiet_ + 1 : 0;
    if (!hasCome_ || isNew) {
      scroll_ = hasCome_ ? Scroll::kToPart : ScrollForEmptyPart();
      return false;
    }

    // Some pages load a picture only once it has stayed in view for a moment.
    const bool waitsHere = ContentOfPart(part.inView).more != PartContent::kNoSign;
    const bool goesOn = part.goesOn && (!waitsHere || quiet_ >= kQuiet);
    scroll_ = goesOn ? Scroll::kOnInPart : Scroll::kNone;
    if (goesOn) quiet_ = 0;
    if (part.goesOn || now.more == PartContent::kIsComing) return false;
    // The page may add the next picture only when the last one has arrived.
    const bool isSure = !now.pictures.empty() && now.more == PartContent::kNoSign &&
                        !part.picturesLoading && !part.mayDraw;
    return quiet_ >= (isSure ? kQuiet : kLongQuiet);
  }

 private:
  static bool IsUnnamedSpinner(const PartContent& content, const PartOfPage& part) {
    constexpr int kWidestSpinner = 200;
    return content.pictures.size() == 1 && ContainsAny(content.pictures[0], {".gif", ".svg"}) &&
           part.widestPicture <= kWidestSpinner;
  }

  // Goes to the part and rests there, then through the whole page, and again: what makes the page
  // fetch the part may lie elsewhere, and its script may begin to listen late.
  Scroll ScrollForEmptyPart() const {
    constexpr int kRound = 50;
    const int step = quiet_ % kRound;
    return step == 1 ? Scroll::kToPart : step < kQuiet ? Scroll::kNone : Scroll::kOnInPage;
  }

  Text content_;
  bool hasCome_ = false;
  int quiet_ = 0;  // looks since the content changed or more of it was scrolled into view
  Scroll scroll_ = Scroll::kToPart;
};

class PartsVisit : UnseenVisit {
 public:
  PartsVisit(const Text& url, const Patience& login, const Patience& second)
      : UnseenVisit(TheWindow<ItemPageBrowserWindow>(), url, login), second_(browser_, second) {}

  LateParts Run(const std::vector<LatePart>& parts) {
    LateParts result;
    for (const LatePart& part : parts) {
      result.html.push_back(atLogin_ ? std::nullopt : WaitFor(part, result.html.empty()));
    }
    result.page = browser_.PageSource();
    result.loginNeeded = atLogin_;
    result.inVain = inVain_;
    KeepLogins();
    return result;
  }

 private:
  std::optional<Text> WaitFor(const LatePart& wanted, bool isNewPage) {
    if (isNewPage && !WaitForPage()) return std::nullopt;
    PartWatch watch;
    bool isBusy = false;
    int looksWithout = 0;  // while the rest of the page is drawn
    auto end = Clock::now() + kPartLimit;
    // For a further part the page has had its time already.
    const auto bound = [&] {
      return (isNewPage || watch.hasCome() ? kBound : kLongQuiet) * (isBusy ? kWhileBusy : 1);
    };
    for (int look = 0; watch.quietLooks() <= bound() && Clock::now() < end; ++look) {
      Pause(kLook);
      const PartOfPage part = browser_.LookAt(wanted.selectors, watch.nextScroll());
      isBusy = part.isBusy;
      if (second_.Begins(part)) {
        oneStood_ = false;
        return WaitFor(wanted, true);
      }
      if (watch.Stands(part)) {
        oneStood_ = true;
        return part.html;
      }
      if (part.html.empty() && IsDrawnWithout(wanted)) {
        const int enough = (oneStood_ ? kQuiet : kLongQuiet) + (part.mayDraw ? kLongQuiet : 0);
        if (++looksWithout >= enough) return Text();
      }
      if (!watch.hasCome() && look % kLoginEvery == 0 && StaysAtLogin(part, !part.html.empty())) {
        if (!LetUserPass(wanted.selectors)) return std::nullopt;
        watch = {};
        end = Clock::now() + kPartLimit;
      }
    }
    inVain_ |= !watch.hasCome();
    return std::nullopt;
  }

  bool IsDrawnWithout(const LatePart& wanted) {
    return !wanted.drawnWith.empty() &&
           (oneStood_ || !browser_.LookAt({wanted.drawnWith}, Scroll::kNone).html.empty());
  }

  SecondOpening second_;
  bool oneStood_ = false;  // of the parts before
  bool inVain_ = false;
};

}  // namespace

std::optional<LateParts> AskBrowserForParts(const Text& url, const std::vector<LatePart>& parts) {
  const Patience login(Patience::kLogin, url), second(Patience::kSecondOpening, url);
  return UntilStopped<LateParts>([=] { return PartsVisit(url, login, second).Run(parts); });
}

LateParts WaitForLateParts(ItemDownload& item, const Text& url,
                           const std::vector<LatePart>& parts) {
  const auto tell = [&](const LatePart& part, Trouble trouble, const Text& why) {
    item.progress().CountMissing(trouble);
    item.verdict().Explain(trouble, part.name + why);
  };
  const LateParts none{.html = std::vector<std::optional<Text>>(parts.size())};
  const Patience patience(Patience::kLateParts, url);
  if (patience.IsUsedUp()) {
    tell(parts.front(), Trouble::kTimeOver, "未读取（前面的宝贝没有等到，不再等待）");
    return none;
  }
  item.progress().Status("正在等待网页加载" + parts.front().name + "……");
  const std::optional<LateParts> late = AskBrowserForParts(url, parts);
  if (!late) {
    tell(parts.front(), Trouble::kTimeOver, "未读取（已停止）");
    return none;
  }
  patience.Waited(!late->inVain);
  const auto missing = std::find(late->html.begin(), late->html.end(), std::nullopt);
  if (missing != late->html.end()) {
    const LatePart& part = parts[missing - late->html.begin()];
    late->loginNeeded ? tell(part, Trouble::kLoginNeeded, "需要登录或验证")
                      : tell(part, Trouble::kTimeOver, "没有加载出来（等待超时）");
  }
  return *late;
}

}  // namespace vantorel

#include "collectors/link_run.h"

#include <algorithm>

#include "fetch/second_try.h"
#include "platform/server_patience.h"
#include "platform/worker.h"
#include "toolkit/html.h"
#include "toolkit/links.h"
#include "toolkit/search.h"

namespace vantorel {
namespace {

constexpr int kBarAtStart = 5, kBarAtFirstPage = 10, kBarFull = 100;
constexpr int kMostBarrenPages = 3;  // in a row

// Taobao and Tmall show one item under several hosts.
Text ItemKey(TextView link) {
  const Text id = After(link, "/item.htm?id=");
  return id.empty() ? LinkKey(link) : id;
}

// The link box also takes paths of files and folders. A site must not be able to put one there.
std::optional<Text> WebAddress(TextView written) {
  const Text cut = Replace(written, "&amp;", "&");  // most are taken out of markup
  const Text link = StartsWith(cut, "//") ? "http:" + Trim(cut) : Trim(cut);
  const bool isWeb = StartsWith(link, "http://", Letters::kAnyCase) ||
                     StartsWith(link, "https://", Letters::kAnyCase);
  const bool isOneLine = FirstLineOf(link).size() == link.size();
  if (!isWeb || !isOneLine || ContainsAny(link, {"<", ">"}, Letters::kExact)) return std::nullopt;
  return link;
}

Links WebAddresses(const Links& cuts) {
  Links links;
  for (const Text& cut : cuts) {
    if (const std::optional<Text> link = WebAddress(cut)) links.push_back(*link);
  }
  return links;
}

Text AndOthers(size_t count) { return count > 1 ? "等 " + NumberText(count) + " 处" : Text(); }

bool ShutsOut(Trouble trouble) {
  return trouble == Trouble::kLoginNeeded || trouble == Trouble::kTimeOver;
}

}  // namespace

LinkRun::LinkRun(const LinkUnits& units, LinkWish wish) : units_(units), wish_(std::move(wish)) {
  for (const Text& line : Split(units_.box.text(), "\r\n")) {
    if (IsMarkerLine(line)) {
      marker_ = Piece(line, kMarkerStart, kMarkerEnd);
    } else if (!line.empty()) {
      inBox_ += known_.insert(ItemKey(line)).second;
    }
  }
  units_.status.SetText("正在初始化中…请稍等！");
  if (units_.pageLine) units_.pageLine->SetText({});
  units_.bar.SetPosition(kBarAtStart);
  units_.bar.SetVisible(true);
}

Text LinkRun::Sort(const SortCodes& codes) const {
  return codes[wish_.sort > 0 && wish_.sort < std::ssize(codes) ? wish_.sort : 0];
}

// One list on its way from page to page.
class LinkRun::ListWalk {
 public:
  ListWalk(LinkRun& run, const Listing& listing) : run_(run), listing_(listing) {
    // Some sites name the total on another page; then it is known even if the first page fails.
    const int namedBefore = listing.total ? listing.total({}) : 0;
    if (namedBefore > 1) total_ = namedBefore;
  }

  void Go() {
    const int missesBefore = run_.misses_;
    for (int number = first_, barren = 0; number <= last_ && barren < kMostBarrenPages; ++number) {
      Found found = Look(Read(number));
      if (found.why == Trouble::kNone) LearnTotal(found.page);
      if (total_ > 0) last_ = wanted_ > 0 ? std::min(wanted_, total_) : total_;
      if (number > last_) return run_.Miss(Trouble::kGone, "没有这一页！", number);
      run_.ShowPage(number, first_, last_, total_ > 0 || wanted_ > 0);

      bool isNew = run_.Take(listing_, found.links, walked_);
      if (!isNew && IsPromised(number) && MayComeYet(found)) {
        Pause(kBeforeSecondTry);
        found = Look(ReadAnew(number));
        isNew = run_.Take(listing_, found.links, walked_);
      }
      if (isNew) {
        HasNewLinks(number, found);
        barren = 0;
      } else if (EndsAt(number, found)) {
        break;
      } else {
        ++barren;
      }
    }
    TellShortfall(run_.misses_ > missesBefore);
  }

 private:
  struct Found {
    Page page;
    Links links;
    Trouble why = Trouble::kNone;  // there are none
  };

  Page Read(int number) const {
    const Pace& pause = listing_.pause ? listing_.pause : run_.wish_.pause;
    if (number > first_ && pause) Pause(pause());
    return number == first_ && listing_.first ? *listing_.first : ReadAnew(number);
  }

  Page ReadAnew(int number) const {
    Page page = listing_.read(number);
    ThrowIfStopped();
    return page;
  }

  Found Look(Page page) const {
    Found found{.links = page.failed() ? Links() : WebAddresses(listing_.links(page.text))};
    if (found.links.empty()) found.why = WhyNoLinksOn(page);
    found.page = std::move(page);
    return found;
  }

  Trouble WhyNoLinksOn(const Page& page) const {
    const Trouble why = WhyNoEntriesOn(page, listing_.sign, title_);
    if (!listing_.mayBeClosed || !walked_.empty()) return why;
    // With a status of 404 the interface is gone, and not a shop or category.
    return page.trouble == Trouble::kGone ? Trouble::kNotOffered : OrNotOffered(why);
  }

  void LearnTotal(const Page& page) {
    if (walked_.empty() && listing_.total) total_ = std::max(total_, listing_.total(page.text));
  }

  int PagesDue() const { return total_ - listing_.spare; }

  // A count, or the page before, says that this page has entries.
  bool IsPromised(int number) const {
    return total_ > 0 ? number <= PagesDue() && (number > first_ || PagesDue() > 1) : moreFollows_;
  }

  // The same question may bring the page a moment later.
  static bool MayComeYet(const Found& found) {
    return !WindingDown() && !found.page.failed() &&
           (found.why == Trouble::kNone || found.why == Trouble::kNotRecognised ||
            found.why == Trouble::kBusy);
  }

  void HasNewLinks(int number, const Found& found) {
    const Text& page = found.page.text;
    AnswersWithin::GiveBack();
    run_.listsInVain_ = 0;
    if (firstLinks_.empty()) firstLinks_ = found.links, title_ = TitleOf(page);
    moreFollows_ = total_ == 0 && listing_.more(page);
    if (SaysLoginShowsMore(page)) run_.Remark("登录后可获取更多。");
    for (const auto& [lost, why] : std::exchange(doubtful_, {})) Miss(lost, why);
    IsCutJson(page) ? Miss(number, Trouble::kNoConnection) : void(++good_);
  }

  // Judges a page without new links. True when no later one is to be read.
  bool EndsAt(int number, const Found& found) {
    const Trouble why = found.why;
    const bool isEmpty = found.links.empty();
    if (total_ > 0 && number > std::max(PagesDue(), first_))
      return true;  // nothing can be lost here
    if (isEmpty && why == Trouble::kNone && number == first_ && PagesDue() <= 1 &&
        listing_.items == 0) {
      run_.emptyLists_.push_back(run_.marker_);
      return true;
    }
    if (total_ == 0 && !std::exchange(moreFollows_, false)) {
      if (why == Trouble::kNone) {
        const bool isFirstAgain = found.links == firstLinks_ && number == first_ + 1;
        if (isFirstAgain && wanted_ > 0) run_.Remark("后面的页与第一页相同。");
        return true;
      }
      if (why == Trouble::kGone && !walked_.empty()) {
        doubtful_.emplace_back(number, why);
        return wanted_ == 0;  // the user has named no later page that could show more
      }
    }
    Miss(number, why == Trouble::kNone ? Trouble::kNotRecognised : why, found.page);
    if (why == Trouble::kNotOffered) return true;
    if (listing_.asksUser && ShutsOut(why)) return true;  // he would be asked again for every page
    // Nothing tells of a second page, or nobody is there to send it.
    return walked_.empty() && ((total_ == 0 && wanted_ == 0) || AnswersWithin::IsUsedUp());
  }

  void Miss(int number, Trouble why, const Page& page = {}) {
    run_.Miss(why, OrHostIsUnknown(page, listing_.failure),
              (number + listing_.readsPerPage - 1) / listing_.readsPerPage);
    if (!walked_.empty()) AnswersWithin::GiveBack();  // the site isn't dead when a page hangs
  }

  void TellShortfall(bool missedPages) {
    if (!missedPages) return run_.items_.Add(walked_.size(), listing_.items);
    const int due = std::min(last_, total_ - listing_.spare) - first_ + 1;
    if (due > 1) run_.pages_.Add(good_, due);
  }

  LinkRun& run_;
  const Listing& listing_;
  const int first_ = listing_.range ? listing_.range->first : run_.wish_.firstPage;
  const int wanted_ = listing_.range ? listing_.range->second : run_.wish_.lastPage;  // 0: all
  int last_ = wanted_ > 0 ? wanted_ : listing_.most;
  int total_ = 0, good_ = 0;
  // "New" is judged within the walk: a second try must get past the pages of the first.
  Keys walked_;
  Links firstLinks_;
  Text title_;
  bool moreFollows_ = false;  // so says the last page that came
  // A 404: the list's end, unless a later page has new entries.
  std::vector<std::pair<int, Trouble>> doubtful_;
};

void LinkRun::Walk(const Listing& listing) { ListWalk(*this, listing).Go(); }

// True when there is a link that this walk has not met yet.
bool LinkRun::Take(const Listing& listing, const Links& links, Keys& walked) {
  const size_t walkedBefore = walked.size();
  Text lines;
  const auto show = [&] {
    ThrowIfStopped();
    units_.box.Append(std::exchange(lines, {}));
    if (inBox_ > 0) units_.status.SetText(CountLine());
  };
  for (const Text& link : links) {
    const Text key = ItemKey(link);
    found_ = true;
    walked.insert(key);
    if (!known_.insert(key).second || (listing.keep && !listing.keep(link))) continue;
    lines += link + "\r\n";
    ++inBox_;
    ++added_;
    if (listing.keep) show();  // it may read a page for each link
  }
  show();
  return walked.size() > walkedBefore;
}

void LinkRun::Fail(Trouble trouble, TextView words) { Miss(trouble, words, 0); }

void LinkRun::Fail(const Page& page, TextView words) {
  Fail(WhyNoListOn(page), OrHostIsUnknown(page, words));
}

void LinkRun::Miss(Trouble trouble, TextView words, int page) {
  shutOut_ = shutOut_ || ShutsOut(trouble);
  if (misses_++ > 0) return;
  trouble_ = trouble;
  words_ = words;
  where_ = Trim(marker_ + (page > 0 ? " 第 " + NumberText(page) + " 页" : Text()));
}

void LinkRun::KeptUnchecked(const Page& page) {
  if (unchecked_++ == 0) whyUnchecked_ = WhyNothingOn(page);
}

void LinkRun::Shortfall::Add(size_t listGot, size_t listDue) {
  if (listGot >= listDue) return;
  got += listGot;
  due += listDue;
}

void LinkRun::Mark(TextView name) {
  constexpr int kDead = 3;  // after so many lists in a row it is the site that doesn't answer
  if (++listsInVain_ < kDead) AnswersWithin::GiveBack();
  if (std::exchange(marker_, name) == name) return;
  units_.box.Append(kMarkerStart + marker_ + kMarkerEnd + "\r\n");
  units_.bar.SetPosition(kBarAtStart);
}

void LinkRun::CountAnew(TextView front, TextView back) { ownCount_.emplace(front, back); }

void LinkRun::Note(TextView words) {
  noted_ = true;
  if (units_.pageLine) units_.pageLine->SetText(words);
}

void LinkRun::ShowPage(int number, int first, int last, bool lastIsKnown) {
  const double done = (number - first + 1.0) / (last - first + 1.0);
  units_.bar.SetPosition(kBarAtFirstPage + int((kBarFull - kBarAtFirstPage) * done));
  if (!units_.pageLine || noted_) return;
  units_.pageLine->SetText("第 " + NumberText(number) + " 页" +
                           (lastIsKnown ? " / 共 " + NumberText(last) + " 页" : Text()));
}

Text LinkRun::CountLine() const {
  if (ownCount_ && added_ > 0) return ownCount_->first + NumberText(added_) + ownCount_->second;
  return kCountFront + NumberText(inBox_) + kCountBack;
}

Text LinkRun::Shortfalls() const {
  Text words;
  if (misses_ > 0) {
    words = "未能取全" + (where_.empty() ? Text() : "：" + where_ + AndOthers(misses_)) + "（" +
            TroubleText(trouble_) + "）";
  }
  if (short_.due > 0) {
    words += (misses_ > 0 ? "应有 " : "未能取全：应有 ") + NumberText(short_.due) + " 个，只列出 " +
             NumberText(short_.got) + " 个。";
  }
  if (pages_.due > 0) {
    words += NumberText(pages_.due) + " 页中取到 " + NumberText(pages_.got) + " 页。";
  }
  // No failure: a site's count may include items that its list hides.
  if (items_.due > 0) {
    words += "网站标明 " + NumberText(items_.due) + " 个，列出 " + NumberText(items_.got) + " 个。";
  }
  if (unchecked_ > 0) {
    words += NumberText(unchecked_) + " 个未能查重（" + TroubleText(whyUnchecked_) + "）";
  }
  return words;
}

LinkOutcome LinkRun::Finish() {
  ThrowIfStopped();
  const bool any = found_ && inBox_ > 0;
  LinkOutcome outcome{.whole = any && misses_ == 0 && short_.due == 0};
  if (any) {
    const Text count = CountLine(), lacking = Shortfalls();
    const bool goesOn = !lacking.empty() || !remarks_.empty();
    outcome.words = count + (goesOn && !EndsWith(count, "！") ? "。" : "") + lacking;
  } else if (misses_ > 0 || emptyLists_.empty()) {
    outcome.words = ReasonToRetry(trouble_, words_);
  }
  if (!emptyLists_.empty()) {
    const Text& name = emptyLists_.front();
    outcome.words += "没有找到宝贝" +
                     (name.empty() ? Text() : "：" + name + AndOthers(emptyLists_.size())) + "。";
  }
  outcome.words += remarks_;
  units_.status.SetText(outcome.words);
  if (units_.pageLine && !noted_) units_.pageLine->SetText({});
  units_.bar.SetPosition(kBarFull);
  units_.bar.SetVisible(false);
  return outcome;
}

Text OrHostIsUnknown(const Page& page, TextView words) {
  const bool isUnknown = page.trouble == Trouble::kNoConnection && IsHostUnknown(page.url);
  return isUnknown ? "找不到该网站，它可能已经关闭。" : Text(words);
}

Text ReasonToRetry(Trouble trouble, TextView words) {
  const Text reason = TroubleText(trouble);
  // These two say already what helps, or that nothing does.
  if (trouble == Trouble::kLoginNeeded || trouble == Trouble::kNotOffered) return reason + "。";
  if (trouble == Trouble::kBusy && words.empty()) return reason + "，请稍后再试！";
  if (words.empty())
    return reason +
           (trouble == Trouble::kGone || trouble == Trouble::kNotOpen ? "。" : "，请重试！");
  return reason + "。" + words;
}

LinkOutcome GatherLinks(const LinkUnits& units, LinkWish wish,
                        const std::function<void(LinkRun&)>& gather) {
  LinkRun run(units, std::move(wish));
  const AnswersWithin patience(kForDeadSites);
  gather(run);
  return run.Finish();
}

}  // namespace vantorel

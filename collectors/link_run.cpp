#include "collectors/link_run.h"

#include <algorithm>

#include "platform/worker.h"
#include "toolkit/links.h"
#include "toolkit/search.h"

namespace vantorel {
namespace {

constexpr int kBarAtStart = 5, kBarAtFirstPage = 10, kBarFull = 100;

// Taobao and Tmall show one item under several hosts.
Text ItemKey(TextView link) {
  const Text id = After(link, "/item.htm?id=");
  return id.empty() ? LinkKey(link) : id;
}

// A line of the link box may also name a folder or a file, which no page must be able to do.
std::optional<Text> WebAddress(TextView cut) {
  const Text link = StartsWith(cut, "//") ? "http:" + Trim(cut) : Trim(cut);
  const bool isWeb = StartsWith(link, "http://", Letters::kAnyCase) ||
                     StartsWith(link, "https://", Letters::kAnyCase);
  if (!isWeb || ContainsAny(link, {"\r", "\n", "<", ">"}, Letters::kExact)) return std::nullopt;
  return link;
}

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

void LinkRun::Walk(const Listing& listing) {
  const auto [first, wanted] = listing.range.value_or(std::pair(wish_.firstPage, wish_.lastPage));
  const Pace& pause = listing.pause ? listing.pause : wish_.pause;
  int last = wanted > 0 ? wanted : listing.most;
  std::optional<int> total;
  // "New" is judged within the walk: a second try must get past the pages of the first.
  Keys walked;
  for (int number = first, barren = 0; number <= last && barren < listing.patience; ++number) {
    if (number > first && pause) Pause(pause());
    const Page page = number == first && listing.first ? *listing.first : listing.read(number);
    ThrowIfStopped();
    // Some sites know the total from another page; then a first page may fail like any other.
    if (!total && (!page.failed() || (listing.total && listing.total({}) > 1))) {
      total = listing.total ? std::max(listing.total(page.text), 0) : 0;
      if (*total > 0) last = wanted > 0 ? std::min(wanted, *total) : *total;
      if (number > last) return Miss(Trouble::kGone, "没有这一页！", number);
    }
    const bool counted = total.value_or(0) > 0;
    ShowPage(number, first, last, counted || wanted > 0);
    if (!page.failed() && Take(listing, page.text, walked)) {
      barren = 0;
      continue;
    }

    const Trouble why = WhyNothingOn(page);
    const bool mayBeTheEnd = !walked.empty() && (!counted || number > *total - listing.spare);
    if (mayBeTheEnd && (why == Trouble::kGone || why == Trouble::kNotRecognised)) return;
    Miss(why, listing.failure, number);
    // The user would be asked again for every page; and no list has a second page but no first.
    if (ShutsOut(why)) return;
    if (walked.empty() && !counted && wanted == 0) return;
    ++barren;
  }
}

// True when the page holds a link that this walk has not met yet.
bool LinkRun::Take(const Listing& listing, const Text& page, Keys& walked) {
  const size_t walkedBefore = walked.size();
  Text lines;
  const auto show = [&] {
    ThrowIfStopped();
    units_.box.Append(std::exchange(lines, {}));
    if (inBox_ > 0) units_.status.SetText(CountLine());
  };
  for (const Text& cut : listing.links(page)) {
    const std::optional<Text> link = WebAddress(cut);
    if (!link) continue;
    const Text key = ItemKey(*link);
    found_ = true;
    walked.insert(key);
    if (!known_.insert(key).second || (listing.keep && !listing.keep(*link))) continue;
    lines += *link + "\r\n";
    ++inBox_;
    ++added_;
    if (listing.keep) show();  // it may read a page for each link
  }
  show();
  return walked.size() > walkedBefore;
}

void LinkRun::Fail(Trouble trouble, TextView words) { Miss(trouble, words, 0); }

void LinkRun::Miss(Trouble trouble, TextView words, int page) {
  shutOut_ = shutOut_ || ShutsOut(trouble);
  if (misses_++ > 0) return;
  trouble_ = trouble;
  words_ = words;
  where_ = Trim(marker_ + (page > 0 ? " 第 " + NumberText(page) + " 页" : Text()));
}

void LinkRun::Mark(TextView name) {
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

LinkOutcome LinkRun::Finish() {
  ThrowIfStopped();
  const bool any = found_ && inBox_ > 0;
  const Text why = "（" + TroubleText(trouble_) + "）";
  LinkOutcome outcome{.whole = any && misses_ == 0, .words = any ? CountLine() : words_ + why};
  if (any && misses_ > 0) {
    const Text others = misses_ > 1 ? "等 " + NumberText(misses_) + " 处" : Text();
    outcome.words += "未能取全" + (where_.empty() ? Text() : "：" + where_ + others) + why;
  }
  units_.status.SetText(outcome.words);
  if (units_.pageLine && !noted_) units_.pageLine->SetText({});
  units_.bar.SetPosition(kBarFull);
  units_.bar.SetVisible(false);
  return outcome;
}

LinkOutcome GatherLinks(const LinkUnits& units, LinkWish wish,
                        const std::function<void(LinkRun&)>& gather) {
  LinkRun run(units, std::move(wish));
  gather(run);
  return run.Finish();
}

}  // namespace vantorel

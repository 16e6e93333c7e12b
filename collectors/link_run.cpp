#include "collectors/link_run.h"

#include <algorithm>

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
  if (!isWeb || ContainsAny(link, {"\r", "\n", "<", ">"}, Letters::kExact)) return std::nullopt;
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

void LinkRun::Walk(const Listing& listing) {
  const auto [first, wanted] = listing.range.value_or(std::pair(wish_.firstPage, wish_.lastPage));
  const Pace& pause = listing.pause ? listing.pause : wish_.pause;
  int last = wanted > 0 ? wanted : listing.most;
  // Some sites name the total on another page; then it is known even if the first page fails.
  const int namedBefore = listing.total ? listing.total({}) : 0;
  int total = namedBefore > 1 ? namedBefore : 0;
  // "New" is judged within the walk: a second try must get past the pages of the first.
  Keys walked;
  Links firstLinks;
  Text title;
  int good = 0;
  // A 404 or the first page again: the list's end, unless a later page has new entries.
  std::vector<std::pair<int, Trouble>> doubtful;
  const int missesBefore = misses_;
  const auto miss = [&](Trouble why, int number) {
    Miss(why, listing.failure, (number + listing.readsPerPage - 1) / listing.readsPerPage);
  };

  for (int number = first, barren = 0; number <= last && barren < kMostBarrenPages; ++number) {
    if (number > first && pause) Pause(pause());
    const Page page = number == first && listing.first ? *listing.first : listing.read(number);
    ThrowIfStopped();
    const Links links = page.failed() ? Links() : WebAddresses(listing.links(page.text));
    Trouble why = links.empty() ? WhyNoEntriesOn(page, listing.sign, title) : Trouble::kNone;
    if (listing.mayBeClosed && walked.empty()) why = OrNotOffered(why);
    if (why == Trouble::kNone && walked.empty() && listing.total) {
      total = std::max(total, listing.total(page.text));
    }
    if (total > 0) last = wanted > 0 ? std::min(wanted, total) : total;
    if (number > last) return Miss(Trouble::kGone, "没有这一页！", number);
    ShowPage(number, first, last, total > 0 || wanted > 0);

    if (Take(listing, links, walked)) {
      if (firstLinks.empty()) firstLinks = links, title = TitleOf(page.text);
      for (const auto& [lost, reason] : std::exchange(doubtful, {})) miss(reason, lost);
      IsCutJson(page.text) ? miss(Trouble::kNoConnection, number) : void(++good);
      barren = 0;
      continue;
    }

    ++barren;
    const int due = total - listing.spare;
    if (total > 0 && number > std::max(due, first)) break;  // nothing can be lost here
    const bool isEmpty = links.empty() && why == Trouble::kNone;
    if (isEmpty && number == first && due <= 1 && listing.items == 0) {
      return emptyLists_.push_back(marker_);
    }
    if (total == 0 && isEmpty) break;
    if (total == 0 && (!links.empty() || (why == Trouble::kGone && !walked.empty()))) {
      if (wanted == 0) break;  // the user has named no later page that could show more
      if (links.empty()) doubtful.emplace_back(number, why);
      if (links == firstLinks) doubtful.emplace_back(number, Trouble::kNotRecognised);
      continue;
    }
    miss(why == Trouble::kNone ? Trouble::kNotRecognised : why, number);
    if (why == Trouble::kNotOffered) break;
    if (listing.asksUser && ShutsOut(why)) break;  // he would be asked again for every page
    if (walked.empty() && total == 0 && wanted == 0) break;  // nothing tells of a second page
  }

  if (misses_ == missesBefore) return items_.Add(walked.size(), listing.items);
  const int pagesDue = std::min(last, total - listing.spare) - first + 1;
  if (pagesDue > 1) pages_.Add(good, pagesDue);
}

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
  LinkOutcome outcome{.whole = any && misses_ == 0};
  if (any) {
    outcome.words = CountLine() + Shortfalls();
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

Text ReasonToRetry(Trouble trouble, TextView words) {
  const Text reason = TroubleText(trouble);
  // These two say already what helps, or that nothing does.
  if (trouble == Trouble::kLoginNeeded || trouble == Trouble::kNotOffered) return reason + "。";
  if (words.empty()) return reason + (trouble == Trouble::kGone ? "。" : "，请重试！");
  return reason + "。" + words;
}

LinkOutcome GatherLinks(const LinkUnits& units, LinkWish wish,
                        const std::function<void(LinkRun&)>& gather) {
  LinkRun run(units, std::move(wish));
  gather(run);
  return run.Finish();
}

}  // namespace vantorel

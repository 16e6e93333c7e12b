// The trials of one fixture: see tests/support/batch/sweep.h.
#include <QTimer>
#include <atomic>
#include <set>

#include "browser/browser_rules.h"
#include "platform/disk.h"
#include "tests/support/batch/fixture.h"
#include "tests/support/batch/sweep.h"
#include "tests/support/seen_window.h"
#include "toolkit/links.h"
#include "toolkit/search.h"

namespace vantorel {
namespace {

using namespace std::chrono_literals;

// Empty when the variable isn't set; a std::string can't be made from null.
std::string Order(const char* name) {
  const char* const value = getenv(name);
  return value ? value : "";
}

bool IsComplaint(const Text& line) {
  // Goes through the values by number, so it relies on kNotOffered being the last Trouble that
  // counts as a complaint.
  for (int i = int(Trouble::kNone) + 1; i <= int(Trouble::kNotOffered); ++i) {
    if (Contains(line, TroubleText(Trouble(i)))) return true;
  }
  return ContainsAny(line, {"未能", "失败", "没有获取到", "未登录", "未取全", "请重试", "只找到"});
}

class Trial : public FixtureTest {
 public:
  explicit Trial(const Text& order) : order_(order) {
    const Text document = UpTo(order, " "), refusal = After(order, " ");
    // Document and refusal are copied into the function, as the constructor has long returned when
    // replies arrive. An order that doesn't begin with a page's number lets all replies through
    // and only lists what was read.
    web.SpoilWith([=, this](size_t page, const Text& url, HttpReply reply) {
      if (!SourceOf(reply.body).empty()) return reply;
      const std::lock_guard lock(mutex_);
      // A page that is fetched again is listed once.
      if (read_.insert(page).second) report_ += "read " + NumberText(page) + " " + url + "\n";
      if (NumberText(page) != document) return reply;
      refusedLinks_.insert(LinkInHand());
      refused_ = true;
      return Refusals().at(IntegerOf(refusal)).reply;
    });
    nobodyLogsIn_.callOnTimeout([this] { CloseBrowsers(); });
    nobodyLogsIn_.start(100ms);
  }
  // The function uses members of this trial, so it is taken away before they are gone.
  ~Trial() override { web.SpoilWith({}); }

  // False when the fixture's steps could not be done.
  bool Play() {
    std::vector<FixtureSection> sections =
        LoadFixture(Order(kTrialFolder), Order(kTrialFixture), web);
    if (order_ == kPicturesOnly) TurnOffTables(sections);
    const bool played = Rehearse(sections, [this](size_t place) {
      Report(place);
      return !refused_;  // later runs would build on this one
    });
    // A rehearsal that ended early because of the refusal has done its work too.
    return played || refused_;
  }
  Text report() {
    const std::lock_guard lock(mutex_);
    return "trial " + order_ + "\n" + report_;
  }

 private:
  void TestBody() override {}

  // Strikes the switches out of every settings section and puts one section in front that sets
  // them to 否 (no), so no later section turns them on again.
  static void TurnOffTables(std::vector<FixtureSection>& sections) {
    constexpr TextView kSwitches[] = {"下载手机详情", "导出CSV数据包", "xx14"};
    Text off;
    for (TextView key : kSwitches) off += Text(key) + "=否\n";
    for (FixtureSection& section : sections) {
      if (section.head != "settings") continue;
      std::vector<Text> lines = Split(section.body, "\n");
      std::erase_if(lines, [&](const Text& line) {
        return std::ranges::any_of(kSwitches, [&](TextView key) { return UpTo(line, "=") == key; });
      });
      section.body = Join(lines, "\n");
    }
    sections.insert(sections.begin(), {"settings", off});
  }

  // By the "（3/120）" of the status line. Finished links leave the box, so it is counted from the
  // end.
  Text LinkInHand() const {
    const Text progress = Piece(window.标签1.text(), "（", "）");
    // At "（3/120）" 117 links come behind the one in hand. With 118 unfinished ones in the box it
    // is at 118 - 1 - 117 = 0, the first. When the box holds too few for that, the answer is
    // "(none)".
    const int64_t behind = IntegerOf(After(progress, "/")) - IntegerOf(progress);
    std::vector<Text> links = Split(window.编辑框4.text(), "\r\n");
    std::erase_if(links, [](const Text& line) { return Contains(line, kMarkerEnd); });
    const bool isKnown = Contains(progress, "/") && behind < std::ssize(links);
    return isKnown ? links[links.size() - 1 - behind] : "(none)";
  }

  // A browser that the refusal has brought up gets a moment, in which its page may still come.
  void CloseBrowsers() {
    constexpr int kLooks = 5;
    std::set<BrowserWindow*> open = {&TheWindow<ListPageBrowserWindow>()};
    for (int i = 0; i <= int(WantedPage::kQqSpace); ++i)
      open.insert(&RuleFor(WantedPage(i)).window());
    std::erase_if(open, [&](BrowserWindow* browser) {
      return !refused_ || !browser->isOpen() || !browser->service;
    });
    // Counts looks in a row with a browser open. At one look every 100 ms the fifth closes it,
    // after about half a second; a look that finds none starts the count anew.
    looks_ = open.empty() ? 0 : looks_ + 1;
    if (looks_ < kLooks) return;
    for (BrowserWindow* const browser : open) {
      browser->SetVisible(false);
      browser->service->closed.Give(true);
    }
  }

  // Writes down what was saved, said and shown at this rest, in the words that ReportsIn of the
  // sweep understands.
  void Report(size_t place) {
    Text lines = "rest " + NumberText(place) + "\n";
    for (const Text& line : Split(Saved(), "\n")) {
      if (line.starts_with(' ') || Contains(line, ".url = ")) continue;
      if (Contains(line, " = ")) lines += "got " + AfterLast(line, " = ") + "\n";
      if (Fits(line, "*.* *x*") && !Contains(line, " = ")) lines += "got a changed picture\n";
    }
    Text shown = Join(said, "\n") + "\n";
    const std::vector<SeenWindow> windows = SeenWindow::All();
    for (const SeenWindow& seen : windows) {
      if (seen.caption() == window.caption()) continue;
      shown += Remove(seen.AllTexts(), "\r");
      // Rows are told by number, not by content: three rows give 3, 2 and 1, and when one is lost
      // the 3 is missing.
      for (size_t row = Split(seen.Rows(), "\n").size(); row > 0; --row) {
        lines += "got row " + NumberText(row) + "\n";
      }
    }
    for (const Text& line : Split(shown, "\n")) {
      if (line.starts_with("http")) lines += "got " + line + "\n";
      if (IsComplaint(line)) lines += "complaint " + line + "\n";
    }

    const std::vector<Text> left = Split(window.编辑框4.text(), "\r\n");
    for (const Text& link : left) lines += "left " + link + "\n";
    for (const Text& told : Split(window.标签1.tip(), "\r\n")) {
      // Only the words before the colon, so that a remark stays the same whatever details follow
      // it.
      const Text words = UpTo(told, "：");
      if (Contains(words, "缺少") && words != told) lines += "remark " + words + "\n";
    }
    const std::lock_guard lock(mutex_);
    // Emptied by the exchange, so each refused link is looked for at one rest only.
    for (const Text& link : std::exchange(refusedLinks_, {})) {
      if (std::ranges::count(left, link)) lines += "kept\n";
    }
    report_ += lines;
  }

  const Text order_;
  QTimer nobodyLogsIn_;
  int looks_ = 0;
  // Atomic, because it is read without the mutex.
  std::atomic<bool> refused_ = false;

  std::mutex mutex_;
  Text report_;
  std::set<size_t> read_;
  std::set<Text> refusedLinks_;
};

TEST(Trials, Play) {
  Text reports;
  for (const Text& order : Split(TextOfBytes(ReadFile(PathText(Order(kTrialOrders)))), "\n")) {
    Trial trial(order);
    const bool played = trial.Play();
    // "end" is what tells the sweep that this trial didn't break down.
    reports += trial.report() + (played ? "end\n" : "");
    // At once, since a later one may break down.
    ASSERT_TRUE(WriteFile(PathText(Order(kTrialReport)), reports));
    // Stops here after a fatal failure; the sweep then tries the orders that are missing one by
    // one.
    ASSERT_FALSE(HasFatalFailure());
  }
}

}  // namespace
}  // namespace vantorel

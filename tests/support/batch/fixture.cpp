/*
 * Plays the sections of a fixture against the running program, either as a test that checks what
 * comes of it or as a rehearsal that just acts. Player sorts the sections into a queue of turns
 * and opens the program with the settings; PlayWhile then takes turns from the front and hands
 * them to Play or Rehearse. Both do the clicks through Act, which may call PlayWhile again from
 * inside a click that a modal window holds up, so the queue and the list of windows are shared
 * between nested calls. Steps go to the last window of that list.
 */
#include "tests/support/batch/fixture.h"

#include <gmock/gmock.h>

#include <QThread>
#include <QTimer>
#include <algorithm>
#include <deque>

#include "shell/link_box.h"
#include "tests/support/seen_window.h"
#include "tests/support/ui.h"
#include "toolkit/links.h"
#include "toolkit/search.h"

namespace vantorel {
namespace {

using namespace std::chrono_literals;

constexpr auto kShownWithin = 3s;  // what a job has set reaches the screen a moment later

}  // namespace

// Does what the sections of a fixture say, until one of them can't be done.
class FixtureTest::Player {
 public:
  Player(FixtureTest& test, const std::vector<FixtureSection>& sections, AtRest atRest = {})
      : test_(test), atRest_(std::move(atRest)) {
    Text settings;
    for (const FixtureSection& section : sections) {
      if (section.head == "settings") {
        settings += section.body + "\n";
      } else if (section.head == "steps") {
        // Each line becomes a turn of its own, so that a modal window can take over between two
        // steps of one section.
        for (const Text& line : Split(section.body, "\n")) {
          if (!line.empty()) turns_.push_back({"step", line});
        }
      } else {
        turns_.push_back(section);
      }
    }
    // Without a "saved" section an empty one is added, so that a file nobody mentioned counts as a
    // difference. The "said" at the end does the same for message boxes.
    if (!std::ranges::count(turns_, "saved", &FixtureSection::head)) turns_.push_back({"saved"});
    turns_.push_back({"said"});
    test_.Open(Replace(settings, "\n", "\r\n"));
  }

  void PlayWhile(const std::function<bool()>& goesOn) {
    // When goesOn ends a nested call, the turns that are left stay in the queue for the outer
    // call.
    while (!turns_.empty() && !HasFatalFailure() && !stuck && goesOn()) {
      // A copy, taken off before it is played, because playing may erase other turns or come back
      // to this loop.
      const FixtureSection turn = turns_.front();
      turns_.pop_front();
      SCOPED_TRACE(turn.head == "step" ? turn.body : "=== " + turn.head);
      atRest_ ? Rehearse(turn.head, turn.body) : Play(turn.head, turn.body);
    }
  }

  bool stuck = false;  // a step of a rehearsal could not be done

 private:
  void Rehearse(const Text& head, const Text& body) {
    const Text verb = head == "step" ? UpTo(body, " ") : head, what = After(body, " ");
    // The turn at hand is off the queue already, so 1 is added: of five turns the first has place
    // 5 and the last has 1. Place 0 is left for the end of the rehearsal.
    const size_t place = turns_.size() + 1;
    if (verb == "links") {
      test_.window.选择框10.SetChecked(true);
      test_.Download(Replace(body, "\n", "\r\n"));
      // An empty queue also ends the outer calls of PlayWhile, not just this one.
      if (!atRest_(place)) turns_.clear();
    } else if (verb == "wait") {
      test_.WaitUntilIdle();
      if (!atRest_(place)) turns_.clear();
    } else if (verb == "shows") {
      test_.WaitUntilIdleOr([&] { return Shows(what); });
      // The text may show up while a job still runs. When the workers stop within this short time,
      // it counts as a place at rest, with the same number.
      if (WaitUntil([] { return !AnyWorkerRuns(); }, 200ms)) Rehearse("step", "wait");
    } else if (verb == "window") {
      test_.WaitUntilIdleOr([&] { return TurnTo(what); });
      // Asked again, because the wait also ends when the program is idle and the window has not
      // come.
      stuck = !TurnTo(what);
    } else if (verb == "close" && Front().caption() == test_.window.caption()) {
      stuck = true;  // the window that was meant is gone, and the main one would ask a question
    } else if (verb == "close" || verb == "answer") {
      Step(verb, what);
    } else if (head == "step" && verb != "lacks") {
      stuck = !Done(verb, what);
    }
  }

  bool Shows(const Text& what) { return Fits(Front().AllTexts(), "*" + what + "*"); }

  void Play(const Text& head, const Text& body) {
    if (head == "step") return Step(UpTo(body, " "), After(body, " "));
    if (head == "links") return Download(body);
    if (head == "saved") return ExpectNone(DifferenceOfTrees(test_.Saved(), body));
    if (head == "rows") return ExpectLines(body, [&] { return Front().Rows(); });
    if (head == "link box") return ExpectLines(body, [&] { return test_.window.编辑框4.text(); });
    if (head.starts_with("box ")) {
      return ExpectLines(
          body, [&] { return Front().Content(After(head, " ")).value_or("(no such box)"); });
    }
    ASSERT_EQ(head, "said") << "No such section here.";
    ExpectLines(body, [&] { return Join(test_.said, "\n"); });
    test_.said.clear();
  }

  void Download(const Text& links) {
    // A "failed" section belongs to the "links" before it. With links, saved, links, failed, the
    // search of the first run stops at the second "links", so that run must leave no link behind.
    const auto next = std::ranges::find_if(
        turns_, [](const auto& turn) { return turn.head == "failed" || turn.head == "links"; });
    std::vector<Text> failed;
    if (next != turns_.end() && next->head == "failed") {
      failed = Split(next->body, "\n");
      turns_.erase(next);
    }
    MainWindow& main = test_.window;
    main.选择框10.SetChecked(true);  // whole links leave the box
    test_.Download(Replace(links, "\n", "\r\n"));

    const Text closing = main.标签1.text() + "\n" + main.标签1.tip();
    SCOPED_TRACE("failed links; the closing line and its tip are: " + closing);
    std::vector<Text> left = Split(main.编辑框4.text(), "\r\n");
    std::erase_if(left, [](const Text& line) { return Contains(line, kMarkerEnd); });
    // The part behind the space must be in the closing line or its tip; the address in front of it
    // stays in the list, to be compared with what the link box holds.
    for (Text& line : failed) {
      EXPECT_TRUE(Contains(closing, After(line, " "))) << line;
      line = UpTo(line, " ");
    }
    ExpectNone(DifferenceOfLines(Join(left, "\n"), Join(failed, "\n")));
  }

  void Step(const Text& verb, const Text& what) {
    if (verb == "wait" && what.empty()) return test_.WaitUntilIdle();
    if (verb == "close") return Front().AskToClose();
    if (verb == "answer") {
      const bool isButton = what == "是" || what == "否" || what == "确定";
      // Must be set before the step that raises the question. Anything but the three buttons is
      // taken as a path: "a.csv" becomes a.csv in the save folder.
      test_.nextAnswer = {isButton ? what : test_.saveFolder + "\\" + what};
      return;
    }
    ASSERT_TRUE(Done(verb, what)) << "The window shows:\n" << Front().AllTexts();
  }

  bool Done(const Text& verb, const Text& what) {
    const auto shown = [&] { return Shows(what); };
    if (verb == "shows") return WaitUntil(shown, 20s);
    // Holds as soon as the text is gone; it does not watch whether the text comes back.
    if (verb == "lacks") return WaitUntil(std::not_fn(shown), kShownWithin);
    if (verb == "window") return WaitUntil([&] { return TurnTo(what); }, 20s);
    if (verb == "type") {
      const Text text = Replace(After(what, " "), "\\n", "\r\n");
      return Act([&](SeenWindow window) { return window.TypeAnew(UpTo(what, " "), text); });
    }
    if (verb == "choose") return Act([&](SeenWindow window) { return window.ChooseItem(what); });
    if (verb == "tick") return Act([&](SeenWindow window) { return window.TickRow(what); });
    if (verb == "press") return Act([&](SeenWindow window) { return window.Press(what); });
    if (verb == "menu") {
      return Act([&](SeenWindow) {
        // Looks from the front window back to the oldest, so a menu of the main window can be
        // reached from a tool. It goes through a copy, because steps played inside the click may
        // change windows_.
        return std::ranges::any_of(std::vector(windows_.rbegin(), windows_.rend()),
                                   [&](SeenWindow window) { return window.ChooseEntry(what); });
      });
    }
    ADD_FAILURE() << "No such step.";
    return false;
  }

  // A click that opens a modal window returns only when that is closed, so the steps behind it
  // are played from inside.
  bool Act(const std::function<bool(SeenWindow)>& action) {
    // A control may not be there yet, so the action is tried up to 60 times, 50 ms apart.
    for (auto waited = 0ms; waited < kShownWithin; waited += 50ms) {
      const SeenWindow before = Front();
      const int level = QThread::currentThread()->loopLevel();
      QTimer inside;
      inside.callOnTimeout([&] {
        SeenWindow modal = Front();
        // A modal window runs an event loop of its own. Another front window together with a
        // deeper loop therefore means that the action is being held up.
        if (modal == before || QThread::currentThread()->loopLevel() == level) return;
        // Stopped first, or the timer would fire again while the steps below wait.
        inside.stop();
        PlayWhile([&] { return modal.isOpen(); });
        // The turns may run out with the window still open, and the action can't return before it
        // closes.
        modal.AskToClose();
      });
      inside.start(50ms);
      if (action(before)) return true;
      inside.stop();
      WaitUntil([] { return false; }, 50ms);
    }
    return false;
  }

  SeenWindow Front() {
    // New windows go to the end and so come to the front. Closed ones are dropped from the end,
    // but the first stays, so that back() has something to return.
    for (const SeenWindow& window : SeenWindow::All()) {
      if (!std::ranges::count(windows_, window)) windows_.push_back(window);
    }
    while (windows_.size() > 1 && !windows_.back().isOpen()) windows_.pop_back();
    return windows_.back();
  }

  bool TurnTo(TextView caption) {
    Front();
    const auto found = std::ranges::find_if(windows_, [&](const SeenWindow& window) {
      return window.isOpen() && Contains(window.caption(), caption);
    });
    if (found == windows_.end()) return false;
    // Brings the window to the end and keeps the order of the others: A B C becomes B C A when A
    // is meant.
    std::rotate(found, found + 1, windows_.end());
    return true;
  }

  static void ExpectNone(const Text& difference) {
    if (!difference.empty()) ADD_FAILURE() << "- expected, + found:\n" << difference;
  }
  static void ExpectLines(const Text& expected, const std::function<Text()>& found) {
    WaitUntil([&] { return DifferenceOfLines(found(), expected).empty(); }, kShownWithin);
    ExpectNone(DifferenceOfLines(found(), expected));
  }

  FixtureTest& test_;
  const AtRest atRest_;  // only in a rehearsal
  std::deque<FixtureSection> turns_;
  std::vector<SeenWindow> windows_;  // the one in use is the last
};

FixtureTest::FixtureTest() { ShortenPauses(100); }

FixtureTest::~FixtureTest() { ShortenPauses(1); }

void FixtureTest::Run(const std::filesystem::path& folder) {
  Player(*this, LoadFixture(folder, GetParam(), web)).PlayWhile([] { return true; });
  for (const Text& request : web.unknown()) {
    ADD_FAILURE() << "The fixture has no page for " << request;
  }
}

bool FixtureTest::Rehearse(const std::vector<FixtureSection>& sections, const AtRest& atRest) {
  bool goesOn = true;
  // Keeps the latest answer, so that the call for place 0 is left out once atRest has ended the
  // rehearsal.
  Player player(*this, sections, [&](size_t place) { return goesOn = atRest(place); });
  player.PlayWhile([] { return true; });
  WaitUntilIdle();
  if (goesOn) atRest(0);
  return !player.stuck;
}

}  // namespace vantorel

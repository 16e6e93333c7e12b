// See tests/support/batch/sweep.h.
#include "tests/support/batch/sweep.h"

#include <gtest/gtest.h>

#include <QProcess>
#include <algorithm>
#include <set>

#include "platform/disk.h"
#include "tests/support/batch/fixture_file.h"
#include "tests/support/test_folder.h"
#include "toolkit/search.h"

namespace vantorel {
namespace {

namespace fs = std::filesystem;

// Losses that the program can't know of. "*" stands for any text.
struct Exception {
  TextView fixture, document, refusal;
  const char* why;
};
// Without entries IsException is false for every pair, so each document is tried with each
// refusal.
const std::vector<Exception> kExceptions = {};

// What a trial showed at one moment of rest: what it got, the links still in the box, its remarks
// and complaints. `kept` means that a link whose document was refused is still in the box.
struct Rest {
  std::set<Text> got, left, remarks;
  std::multiset<Text> complaints;  // two losses may be told in the same words
  bool kept = false;
};
struct Report {
  // Set by the "end" line, which is written only after a trial has played through.
  bool hasEnded = false;
  std::map<Text, Text> documents;  // addresses by number
  std::vector<std::pair<Text, Rest>> rests;
};

struct Fixture {
  std::string folder, name;
  std::string fullName() const { return folder + "_" + name; }
  friend void PrintTo(const Fixture& fixture, std::ostream* out) { *out << fixture.fullName(); }
};

fs::path DataOf(const std::string& folder) { return fs::path(TESTS_FOLDER) / folder / "data"; }

std::vector<Fixture> AllFixtures() {
  std::vector<Fixture> all;
  for (const char* const folder : {"albums", "collectors", "sites"}) {
    for (const std::string& name : FixturesIn(DataOf(folder))) all.push_back({folder, name});
  }
  return all;
}

// The lines are read in order: "trial" picks the report that the following ones belong to, "rest"
// opens a new Rest, and "got", "left" and the like go into the latest one. After "read 3 ADDRESS"
// the report's documents hold ADDRESS under "3".
std::map<Text, Report> ReportsIn(const Text& lines) {
  std::map<Text, Report> reports;
  Report* report = nullptr;
  for (const Text& line : Split(lines, "\n")) {
    const Text word = UpTo(line, " "), rest = After(line, " ");
    if (word == "trial") report = &reports[rest];
    if (word == "end") report->hasEnded = true;
    if (word == "read") report->documents[UpTo(rest, " ")] = After(rest, " ");
    if (word == "rest") report->rests.push_back({rest, {}});
    if (report->rests.empty()) continue;
    Rest& found = report->rests.back().second;
    if (word == "got") found.got.insert(rest);
    if (word == "complaint") found.complaints.insert(rest);
    if (word == "left") found.left.insert(rest);
    if (word == "remark") found.remarks.insert(rest);
    if (word == "kept") found.kept = true;
  }
  return reports;
}

// All in one process. Those behind one that breaks down are missing.
std::map<Text, Report> Try(const Fixture& fixture, const std::vector<Text>& orders) {
  const TestFolder folder;
  WriteFile(folder.path("orders"), BytesOfText(Join(orders, "\n")));
  // The trial inherits the environment of this process, so all four must be set before it starts.
  setenv(kTrialFolder, DataOf(fixture.folder).c_str(), 1);
  setenv(kTrialFixture, fixture.name.c_str(), 1);
  setenv(kTrialOrders, (folder.native() / "orders").c_str(), 1);
  setenv(kTrialReport, (folder.native() / "report").c_str(), 1);
  // The link leads to the file of the running test; the trial's program is expected in the same
  // folder.
  const fs::path program = fs::read_symlink("/proc/self/exe").replace_filename("sweep_trial");
  QProcess trial;
  trial.setProcessChannelMode(QProcess::MergedChannels);
  trial.start(QString::fromStdString(program), QStringList());
  // Waits without a limit. How the process ended isn't asked: a trial that broke down shows by its
  // missing "end".
  trial.waitForFinished(-1);
  return ReportsIn(TextOfBytes(ReadFile(folder.path("report"))));
}

// Both sides must be sorted, as sets are. In a multiset the number counts: two equal complaints
// are not included in one.
bool Includes(const auto& all, const auto& some) { return std::ranges::includes(all, some); }

// A loss that the user isn't told of, or a whole item that is told as failed.
Text WrongVerdict(const Report& whole, const Report& spoilt, bool isForPictures) {
  if (!spoilt.hasEnded) return "The trial broke down.";
  // Rests are matched by their place. The first one with a loss decides; a place that the whole
  // run never reached has nothing to be compared with.
  for (const auto& [place, found] : spoilt.rests) {
    if (found.got.contains(Text(kNoticeLogo))) return "the notice's logo was saved";
    const auto same = std::ranges::find(whole.rests, place, &std::pair<Text, Rest>::first);
    if (same == whole.rests.end()) continue;
    const Rest& expected = same->second;
    // A document that was read for the tables alone must not leave a link behind that the whole
    // run finished.
    if (!isForPictures && !Includes(expected.left, found.left)) {
      return "told as failed, though no picture depends on it";
    }
    std::vector<Text> lost;
    // What only the spoilt run got is no loss: from {a, b} to {b, c} just "a" is lost.
    std::ranges::set_difference(expected.got, found.got, std::back_inserter(lost));
    if (lost.empty()) continue;
    // The loss counts as told when the link stayed in the box, or when there is a complaint or
    // remark that the whole run didn't have.
    const bool told = found.kept || !Includes(expected.complaints, found.complaints) ||
                      !Includes(expected.remarks, found.remarks);
    return told ? Text() : "lost without a word: " + Join(lost, ", ");
  }
  return {};
}

bool IsException(const Fixture& fixture, const Text& address, const Refusal& refusal) {
  return std::ranges::any_of(kExceptions, [&](const auto& exception) {
    return Fits(fixture.fullName(), exception.fixture) && Fits(address, exception.document) &&
           Fits(refusal.name, exception.refusal);
  });
}

class Sweep : public testing::TestWithParam<Fixture> {};

// A trial guesses when the program is at rest, and among thousands on a busy machine one may guess
// wrong. So what fails is tried once more, alone: a wrong verdict comes every time.
TEST_P(Sweep, FindsNoWrongVerdict) {
  std::map<Text, Report> first = Try(GetParam(), {kRefuseNothing, kPicturesOnly});
  for (const TextView order : {kRefuseNothing, kPicturesOnly}) {
    // The second may be missing only because the first broke down, so it gets a run of its own.
    if (!first[order].hasEnded) first[order] = Try(GetParam(), {order})[order];
    ASSERT_TRUE(first[order].hasEnded) << order;
  }
  const Report& whole = first[kRefuseNothing];
  ASSERT_FALSE(whole.documents.empty()) << "The fixture reads nothing, so it shows nothing.";

  const std::vector<Refusal> refusals = Refusals();
  std::vector<Text> orders;
  for (const auto& [document, address] : whole.documents) {
    // The order carries the place in Refusals(), by which the trial finds the same one: "3 1"
    // answers document 3 with the second refusal. Three documents and four refusals make twelve
    // orders.
    for (size_t i = 0; i < refusals.size(); ++i) {
      if (!IsException(GetParam(), address, refusals[i]))
        orders.push_back(document + " " + NumberText(i));
    }
  }
  std::map<Text, Report> reports = Try(GetParam(), orders);
  for (const Text& order : orders) {
    const Text document = UpTo(order, " ");
    const bool isForPictures = first[kPicturesOnly].documents.contains(document);
    // An order behind a trial that broke down has no report. The empty one made here counts as
    // broken down, so it is tried again alone.
    Text wrong = WrongVerdict(whole, reports[order], isForPictures);
    if (!wrong.empty()) {
      wrong = WrongVerdict(whole, Try(GetParam(), {order})[order], isForPictures);
    }
    if (wrong.empty()) continue;
    ADD_FAILURE() << whole.documents.at(document) << " answers with "
                  << refusals[IntegerOf(After(order, " "))].name << ": " << wrong;
  }
}

// The names become test names, so GoogleTest needs them unique and made of letters, digits and
// underscores.
INSTANTIATE_TEST_SUITE_P(All, Sweep, testing::ValuesIn(AllFixtures()),
                         [](const auto& info) { return info.param.fullName(); });

}  // namespace
}  // namespace vantorel

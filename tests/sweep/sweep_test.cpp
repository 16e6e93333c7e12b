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
const std::vector<Exception> kExceptions = {};

struct Rest {
  std::set<Text> got, complaints;
  bool kept = false;
};
struct Report {
  Text breakdown;                  // what the trial printed, if it did not come to its end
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

Report ReportIn(const Text& lines) {
  Report report;
  for (const Text& line : Split(lines, "\n")) {
    const Text word = UpTo(line, " "), rest = After(line, " ");
    if (word == "read") report.documents[UpTo(rest, " ")] = After(rest, " ");
    if (word == "rest") report.rests.push_back({rest, {}});
    if (word == "got") report.rests.back().second.got.insert(rest);
    if (word == "complaint") report.rests.back().second.complaints.insert(rest);
    if (word == "kept") report.rests.back().second.kept = true;
  }
  return report;
}

Report Try(const Fixture& fixture, const Text& document = {}, size_t refusal = 0) {
  const TestFolder folder;
  setenv(kTrialFolder, DataOf(fixture.folder).c_str(), 1);
  setenv(kTrialFixture, fixture.name.c_str(), 1);
  setenv(kTrialDocument, document.c_str(), 1);
  setenv(kTrialRefusal, std::to_string(refusal).c_str(), 1);
  setenv(kTrialReport, (folder.native() / "report").c_str(), 1);
  const fs::path program = fs::read_symlink("/proc/self/exe").replace_filename("sweep_trial");
  QProcess trial;
  trial.setProcessChannelMode(QProcess::MergedChannels);
  trial.start(QString::fromStdString(program), QStringList());
  const bool passed = trial.waitForFinished(-1) && trial.exitStatus() == QProcess::NormalExit &&
                      trial.exitCode() == 0;
  if (!passed) return {.breakdown = "The trial broke down: " + trial.readAll().toStdString()};
  return ReportIn(TextOfBytes(ReadFile(folder.path("report"))));
}

Text UntoldLoss(const Report& whole, const Report& spoilt) {
  if (!spoilt.breakdown.empty()) return spoilt.breakdown;
  for (const auto& [place, found] : spoilt.rests) {
    if (found.got.contains(Text(kNoticeLogo))) return "the notice's logo was saved";
    const auto same = std::ranges::find(whole.rests, place, &std::pair<Text, Rest>::first);
    if (same == whole.rests.end()) continue;
    const Rest& expected = same->second;
    std::vector<Text> lost;
    std::ranges::set_difference(expected.got, found.got, std::back_inserter(lost));
    if (lost.empty()) continue;
    const bool told = found.kept || !std::ranges::includes(expected.complaints, found.complaints);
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

TEST_P(Sweep, FindsNoLossToldAsSuccess) {
  // A trial guesses when the program is at rest, and among thousands on a busy machine one may
  // guess wrong. So what fails is tried once more: a loss that the program doesn't tell comes every
  // time.
  Report whole = Try(GetParam());
  if (!whole.breakdown.empty()) whole = Try(GetParam());
  ASSERT_EQ(whole.breakdown, "");
  const std::vector<Refusal> refusals = Refusals();
  for (const auto& [document, address] : whole.documents) {
    for (size_t i = 0; i < refusals.size(); ++i) {
      if (IsException(GetParam(), address, refusals[i])) continue;
      SCOPED_TRACE(address + " answers with " + refusals[i].name);
      Text loss = UntoldLoss(whole, Try(GetParam(), document, i));
      if (!loss.empty()) loss = UntoldLoss(whole, Try(GetParam(), document, i));
      if (!loss.empty()) ADD_FAILURE() << loss;
    }
  }
}

INSTANTIATE_TEST_SUITE_P(All, Sweep, testing::ValuesIn(AllFixtures()),
                         [](const auto& info) { return info.param.fullName(); });

}  // namespace
}  // namespace vantorel

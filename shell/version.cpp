#include "shell/version.h"

#include "platform/disk.h"
#include "platform/http.h"
#include "platform/system.h"
#include "shell/maker.h"
#include "shell/program_state.h"
#include "toolkit/search.h"

namespace vantorel {
namespace {

std::vector<int64_t> Numbers(TextView version) {
  std::vector<int64_t> numbers;
  for (const Text& part : Split(version, ".")) numbers.push_back(IntegerOf(part));
  return numbers;
}

Text WithFraction(Text number) {
  if (!Contains(number, ".")) number += ".0";
  return number;
}

}  // namespace

Text AskForNewestVersion() {
  if (g_maker.updateSite.empty()) return {};
  const HttpReply reply = Fetch({.url = g_maker.updateSite + "/version.txt"});
  if (!reply.ok()) return {};
  const std::vector<Text> numbers = Split(Trim(UpTo(TextOfBytes(reply.body), "\n")), " ");
  if (numbers.size() != 2 || NumberOf(numbers[0]) <= 0) return {};
  return WithFraction(numbers[0]) + "." + WithFraction(Remove(numbers[1], "\r"));
}

bool IsNewer(TextView version) { return Numbers(version) > Numbers(kProgramVersion); }

Text HandOverFile() { return ProgramFolder() + "\\pl_wr.dat"; }

void RemoveReplacedProgram() {
  const Text replaced = Trim(TextOfBytes(ReadFile(HandOverFile())));
  if (replaced.empty()) return;
  // Nothing but a former version of this program, whatever the file says.
  const std::filesystem::path path = NativePath(replaced);
  if (path.parent_path() == NativePath(ProgramFolder()) && replaced != ProgramFile() &&
      StartsWith(PathText(path.filename()), "Vantorel")) {
    RemoveFile(replaced);
    if (FileExists(replaced)) return;
  }
  RemoveFile(HandOverFile());
}

}  // namespace vantorel

#include "fetch/file_claims.h"

#include "platform/disk.h"
#include "toolkit/search.h"

namespace vantorel {
namespace {

// The n-th name for a path: "_2" stands in front of a file's extension or a folder's "\".
Text NumberedPath(TextView path, int n) {
  if (n == 1) return Text(path);
  const size_t folder = FindLast(path, "\\", path.size() - 1);
  const size_t dot = FindLast(path, ".");
  const size_t at = path.ends_with('\\')                                        ? path.size() - 1
                    : dot != kNotFound && (folder == kNotFound || dot > folder) ? dot
                                                                                : path.size();
  return Text(path.substr(0, at)) + "_" + NumberText(n) + Text(path.substr(at));
}

}  // namespace

Text FileClaims::Claim(TextView path, TextView owner,
                       const std::function<bool(const Text&)>& fits) {
  return owners_.Change([&](std::map<Text, Text>& owners) {
    for (int n = 1;; ++n) {
      Text candidate = NumberedPath(path, n);
      if (fits && !fits(candidate)) continue;
      const auto [entry, isNew] = owners.try_emplace(LowerCase(candidate), Text(owner));
      if (isNew || entry->second == owner) return candidate;
    }
  });
}

StoredFile FileClaims::Store(TextView path, TextView owner, const Bytes& content,
                             EarlierFiles earlier) {
  const bool keepsOthers = earlier == EarlierFiles::kOthers;
  const Text file = Claim(path, owner, [&](const Text& candidate) {
    return !keepsOthers || !FileExists(candidate) || ReadFile(candidate) == content;
  });
  if (keepsOthers && FileExists(file)) return {file, false};
  CreateFolder(file.substr(0, FindLast(file, "\\")));
  return {WriteFile(file, content) ? file : Text(), true};
}

void FileClaims::Release(TextView path) {
  owners_.Change([&](std::map<Text, Text>& owners) { owners.erase(LowerCase(path)); });
}

void FileClaims::Clear() { owners_ = std::map<Text, Text>(); }

}  // namespace vantorel

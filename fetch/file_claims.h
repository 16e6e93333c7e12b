// Who writes which file or folder, so that nothing that a run saves is overwritten by another
// picture, item or album of the same run. A batch has its claims and each tool its own. Any thread.
#pragma once

#include <functional>
#include <map>

#include "platform/shared.h"

namespace vantorel {

// Whose the files are that an earlier run has left under the wanted names.
enum class EarlierFiles {
  kOthers,  // they stay; what differs from them takes the next free name
  kOwn,     // of this very item: not fetched again, and replaced by what is saved anew
};

struct StoredFile {
  Text path;           // empty: it could not be written
  bool isNew = false;  // false: the same bytes were there already
};

class FileClaims {
 public:
  // The path, or the next free one ("_2"), for what `owner` (a link, an address) saves there.
  // The same owner gets the same path again. A folder's path ends in "\". Paths that `fits`
  // refuses are passed over.
  Text Claim(TextView path, TextView owner, const std::function<bool(const Text&)>& fits = {});
  // Claims a path and writes the file whole, with the folders above it.
  StoredFile Store(TextView path, TextView owner, const Bytes& content, EarlierFiles earlier);
  void Release(TextView path);
  void Clear();

 private:
  Shared<std::map<Text, Text>> owners_;  // by path in lower case: some systems ignore it
};

}  // namespace vantorel

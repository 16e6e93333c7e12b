// Who writes which file or folder, so that nothing that a batch saves is overwritten by another
// picture or item of the same batch, while what an earlier run left is used again. Any thread.
#pragma once

#include <map>

#include "platform/shared.h"

namespace vantorel {

class FileClaims {
 public:
  // The path, or the next free one ("_2"), for what `owner` (a link, an address) saves there.
  // The same owner gets the same path again. A folder's path ends in "\".
  Text Claim(TextView path, TextView owner);
  void Release(TextView path);
  void Clear();

 private:
  Shared<std::map<Text, Text>> owners_;  // by path in lower case: some systems ignore it
};

// The item folders of the running batch, and the files of items that have no folder of their own.
inline FileClaims g_batchFiles;

}  // namespace vantorel

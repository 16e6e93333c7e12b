// Who writes which file or folder, so that nothing that a run saves is overwritten by another
// picture, item or album of the same run. A batch has its claims and each tool its own. Any thread.
#pragma once

#include <functional>
#include <map>
#include <set>

#include "platform/disk.h"
#include "platform/shared.h"

namespace vantorel {

// Who owns the files that an earlier run has left under the wanted names.
enum class EarlierFiles {
  kOthers,  // they stay; what differs from them takes the next free name
  kOwn,     // of this very item: they are replaced
};

struct StoredFile {
  Text path;           // empty: it could not be written
  bool isNew = false;  // false: the same bytes were there already
};

// The n-th name for a path: "a.jpg", "a_2.jpg"; for a folder "a\", "a_2\".
Text NumberedPath(TextView path, int n);

class FileClaims {
 public:
  // The path, or the next free one ("_2"), for what `owner` (a link, an address) saves there.
  // The same owner gets the same path again. A folder's path ends in "\". Paths that `fits`
  // refuses are passed over. The first claim in a folder removes what a killed run left half
  // written there.
  Text Claim(TextView path, TextView owner, const std::function<bool(const Text&)>& fits = {});
  // What Claim would give, without claiming it.
  Text NameFor(TextView path, TextView owner);
  bool IsClaimed(TextView path);
  // Claims a path and writes the file whole, with the folders above it.
  StoredFile Store(TextView path, TextView owner, const Bytes& content, EarlierFiles earlier);
  // The same for a file that has been written into the path's folder and only lacks its name.
  StoredFile Store(TextView path, TextView owner, UnfinishedFile& content, EarlierFiles earlier);
  void Release(TextView path);
  void Clear();

 private:
  // Paths are keys in lower case: some systems ignore it. A name's number is 1 for the wanted
  // path itself and 2 for "_2".
  struct Holder {
    Text owner, wanted;
    int number = 0;
  };
  struct Names {  // for one wanted path, so that the thousandth costs no more than the first
    int firstFree = 1;
    std::map<Text, int> ofOwner;
  };
  struct Book {
    std::map<Text, Holder> holders;
    std::map<Text, Names> names;
    std::set<Text> tidiedFolders;
  };
  struct Taken {
    int number = 0;
    bool isNew = false;
  };
  Taken Take(TextView path, TextView owner, int after);
  StoredFile Place(TextView path, TextView owner, EarlierFiles earlier,
                   const std::function<bool(const Text&)>& isSame,
                   const std::function<bool(const Text&)>& write);

  Shared<Book> book_;
};

}  // namespace vantorel

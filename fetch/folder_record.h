// What the picture tools have put into one folder: which album has which subfolder, which address
// became which file. A name alone can't tell that: two albums are called "春装", and "001.jpg" is
// another picture once the owner has added one in front.
//
// The records lie in the program folder, so that the user's folders hold his downloads only. They
// hold digests of the keys, because an address may carry a login. For one thread at a time.
#pragma once

#include <unordered_map>

#include "toolkit/text.h"

namespace vantorel {

class FolderRecord {
 public:
  explicit FolderRecord(TextView folder);  // ends in a separator

  // What was noted for the key before this object was made, if it is still on disk; else empty.
  Text PathOf(TextView key) const;
  // `path` lies directly in the folder. It belongs to no other key from now on.
  void Note(TextView key, TextView path);

 private:
  Text folder_, file_;
  std::unordered_map<Text, Text> names_;  // by digest
};

}  // namespace vantorel

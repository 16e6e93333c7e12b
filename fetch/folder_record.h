// What the program has put into one folder: whose folder it is, which album has which subfolder,
// which address became which file. A name alone can't tell that: two items are called "春装", and
// "001.jpg" is another picture once the owner has added one in front.
//
// The records lie in the program folder, so that the user's folders hold his downloads only. They
// hold digests of the keys, because an address may carry a login. For one thread at a time.
// A batch whose folder is its own keeps them in memory, since no later one comes there.
#pragma once

#include <map>
#include <unordered_map>
#include <unordered_set>
#include <vector>

#include "platform/shared.h"
#include "toolkit/text.h"

namespace vantorel {

using RecordsInMemory = Shared<std::map<Text, Text>>;

struct NotedFile {
  Text path;
  Text look;  // LookOf its pictures (finishing.h)
};

// It answers by what was noted before the object was made. Paths lie in the folder or below it,
// and a path that is noted belongs to no other key from then on.
class FolderRecord {
 public:
  // `folder` ends in a separator. The record is a file where no memory is given.
  explicit FolderRecord(TextView folder, RecordsInMemory* memory = nullptr);

  // For albums, where nothing is ever replaced. Empty unless something of that name is on disk.
  // Of several with one key it is the one that looks so, or if need be the last one of another
  // look.
  Text PathOf(TextView key, TextView look = {}, bool orAnother = false) const;
  void Note(TextView key, TextView path, TextView look = {});

  // For items, whose "1.jpg" is replaced when the gallery changes: a file counts only while it
  // holds what it held when it was noted.
  std::vector<NotedFile> FilesOf(TextView key) const;
  void NoteFile(TextView key, TextView path, TextView look = {});
  // It is as it was noted, with that look.
  bool LooksSo(TextView path, TextView look) const;
  // Most of the noted files that are there hold something else: the user has given the folder's
  // name to another folder, or has made the pictures his own work.
  bool IsOutdated() const;

  // The item that the folder belongs to may be known by several keys.
  bool HasOwner() const { return !owners_.empty(); }
  bool BelongsTo(TextView key) const;
  void NoteOwner(TextView key);
  void Clear();

  // What is to be remembered of a key beside files: one line of text. The last one holds.
  Text WordsOn(TextView key) const;
  void NoteWords(TextView key, TextView words);

 private:
  struct File {
    Text name, fingerprint, look;
  };
  bool IsUnchanged(const File& file) const;
  void Append(TextView key, TextView rest);

  Text folder_, file_;
  RecordsInMemory* memory_;
  // By the digests of their keys.
  std::unordered_map<Text, std::vector<NotedFile>> albums_;
  std::unordered_map<Text, Text> words_;
  std::unordered_multimap<Text, File> files_;
  std::unordered_set<Text> owners_;
};

// A file of that name, or a folder that is not empty.
bool HoldsAnything(const Text& path);

}  // namespace vantorel

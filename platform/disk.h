// Files and folders. Paths are GBK texts whose parts are joined by "\" or "/"; both
// separate on every system. A "\" that is the second byte of a character does not.
// All routines may be called from any thread and report a failure by their result.
#pragma once

#include <cstdint>
#include <filesystem>
#include <functional>
#include <memory>
#include <vector>

#include "toolkit/text.h"

namespace vantorel {

// The path as the system takes it, and back ("/" between the parts stays as it is). Empty,
// so that nothing is found or made there, for what this system can't have: a drive letter
// where there are no drives, or the address of a share that isn't open.
std::filesystem::path NativePath(TextView path);
Text PathText(const std::filesystem::path& path);
// As this system writes it, for the user to read. "~" at its front is his home folder, here as
// in every path.
Text ShownPath(TextView path);
// An address under which a browser finds the file.
Text FileUrl(TextView path);

bool FileExists(TextView path);  // folders too
bool FolderExists(TextView path);
bool IsSymbolicLink(TextView path);
int64_t FileSize(TextView path);  // 0 for what is no file
// Creates the missing levels above it too. True when the folder is there afterwards.
bool CreateFolder(TextView path);

// Nothing when the file can't be read, is a device or a pipe, or has more than `most` bytes; an
// empty file is nothing as well.
Bytes ReadFile(TextView path, size_t most = SIZE_MAX);
// Written whole: beside the target, then renamed over it. On failure a file that was there
// stays as it was and nothing new is left.
bool WriteFile(TextView path, const Bytes& content);
bool WriteFile(TextView path, TextView text);  // GBK bytes; outlasts a power failure at once
// The same, readable and writable by the user only.
bool WritePrivateFile(TextView path, const Bytes& content);
// The same for a file that arrives in pieces: `fill` hands them over in any order and from any
// thread, and says whether the file is whole. It may leave by an exception.
using WritePiece = std::function<bool(int64_t at, std::string_view piece)>;
bool WriteFileInPieces(TextView path, const std::function<bool(const WritePiece&)>& fill);
// A file that this makes is readable and writable by the user only.
bool AppendToPrivateFile(TextView path, TextView text);

// A file that gets its name when it is whole, for who can tell the name only then. Without a name
// it goes with the object. Each object belongs to one thread.
class UnfinishedFile {
 public:
  explicit UnfinishedFile(TextView folder);  // where it can't be made, all writing fails
  ~UnfinishedFile();

  bool Append(std::string_view piece);
  int64_t size() const;
  std::string Read(int64_t at, size_t most);  // throws Stopped, since files of outsiders are large
  bool IsSameAs(TextView path);
  bool Name(TextView path);  // in that folder; replaces a file. Nothing can be done after it.

 private:
  struct State;
  std::unique_ptr<State> state_;
};
// What one program at a time holds: for as long as the object lives, or until that program has
// ended in whatever way. Where the disk knows no locks, everybody holds it.
class FileLock {
 public:
  enum Wait { kForTurn, kNever };
  // The file is made where it is missing, and stays. It holds nothing: what it guards lies in
  // others, which may be replaced.
  explicit FileLock(TextView path, Wait wait = kForTurn);
  ~FileLock();
  FileLock(const FileLock&) = delete;
  FileLock& operator=(const FileLock&) = delete;

  bool held() const { return held_; }

 private:
  int handle_ = -1;
  bool held_ = true;
};

// What a program that was killed left half written there. What is still being written, by this
// program or another, stays. It reads all names in the folder.
void RemoveUnfinishedFiles(TextView folder);

bool RemoveFile(TextView path);
// The folder and those in it, as far as there is no file below them.
void RemoveEmptyFolders(TextView folder);
bool CopyFileTo(TextView from, TextView to);

// Names (not paths) in the folder, sorted; subfolders only when asked for.
std::vector<Text> ListFiles(TextView folder);
std::vector<Text> ListFolders(TextView folder);

// 32 lower-case hexadecimal characters.
Text Md5Hex(const Bytes& bytes);

// One name for one part of a path, made of outside text: "*" becomes "X", and what else names can't
// hold, dots and blanks at the ends and device names ("CON", "nul.txt") go. What is longer than the
// system allows is cut in front of its ending. May be empty.
Text SafeName(TextView name);

}  // namespace vantorel

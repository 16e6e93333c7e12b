#include "fetch/folder_record.h"

#include "platform/disk.h"
#include "platform/system.h"
#include "toolkit/search.h"

namespace vantorel {
namespace {

Text RecordsFolder() { return ProgramFolder() + "\\AlbumRecords\\"; }
Text Digest(TextView key) { return Md5Hex(BytesOfText(key)); }

}  // namespace

// A line is a digest, a tab and a name. Of two lines with one name the later holds.
FolderRecord::FolderRecord(TextView folder)
    : folder_(folder), file_(RecordsFolder() + Digest(Replace(folder, "\\", "/")) + ".txt") {
  std::unordered_map<Text, Text> digests;
  for (const Text& line : Split(TextOfBytes(ReadFile(file_)), "\r\n")) {
    digests[After(line, "\t")] = UpTo(line, "\t");
  }
  for (const auto& [name, digest] : digests) {
    if (!name.empty() && FileExists(folder_ + name)) names_[digest] = name;
  }
}

Text FolderRecord::PathOf(TextView key) const {
  const auto found = names_.find(Digest(key));
  return found == names_.end() ? Text() : folder_ + found->second;
}

void FolderRecord::Note(TextView key, TextView path) {
  CreateFolder(RecordsFolder());
  AppendToPrivateFile(file_, Digest(key) + "\t" + path.substr(folder_.size()) + "\r\n");
}

}  // namespace vantorel

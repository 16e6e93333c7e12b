#include "fetch/folder_record.h"

#include <map>

#include "platform/disk.h"
#include "platform/system.h"
#include "toolkit/gzip.h"
#include "toolkit/search.h"

namespace vantorel {
namespace {

Text RecordsFolder() { return ProgramFolder() + "\\AlbumRecords\\"; }
Text Digest(TextView key) { return Md5Hex(BytesOfText(key)); }

// Size and digest. A video that is larger than any picture is not read: its size has to do.
Text Fingerprint(TextView path) {
  return NumberText(FileSize(path)) + " " + Md5Hex(ReadFile(path, kLargestBody));
}

}  // namespace

// A line is a key's digest, a name and a fingerprint, with tabs between them. An album's line has
// no fingerprint, an owner's line no name either, and words stand behind an empty name. Of two
// lines with one name the later holds.
FolderRecord::FolderRecord(TextView folder, RecordsInMemory* memory)
    : folder_(folder),
      file_(RecordsFolder() + Digest(Replace(folder, "\\", "/")) + ".txt"),
      memory_(memory) {
  const Text record = memory ? memory->Change([&](auto& records) { return records[file_]; })
                             : TextOfBytes(ReadFile(file_));
  std::map<Text, std::vector<Text>> lines;  // by name
  for (const Text& line : Split(record, "\r\n")) {
    const std::vector<Text> fields = Split(line, "\t");
    if (fields.size() == 1) owners_.insert(fields[0]);
    if (fields.size() > 2 && fields[1].empty()) {
      words_[fields[0]] = fields[2];
    } else if (fields.size() > 1) {
      lines[fields[1]] = fields;
    }
  }
  for (const auto& [name, fields] : lines) {
    if (fields.size() > 2) {
      files_.emplace(fields[0], File{name, fields[2]});
    } else if (FileExists(folder_ + name)) {
      names_[fields[0]] = name;
    }
  }
}

void FolderRecord::Append(TextView key, TextView rest) {
  const Text line = Digest(key) + "\t" + rest + "\r\n";
  if (memory_) return memory_->Change([&](auto& records) { records[file_] += line; });
  CreateFolder(RecordsFolder());
  AppendToPrivateFile(file_, line);
}

Text FolderRecord::PathOf(TextView key) const {
  const auto found = names_.find(Digest(key));
  return found == names_.end() ? Text() : folder_ + found->second;
}

void FolderRecord::Note(TextView key, TextView path) { Append(key, path.substr(folder_.size())); }

bool FolderRecord::IsUnchanged(const File& file) const {
  return Fingerprint(folder_ + file.name) == file.fingerprint;
}

std::vector<Text> FolderRecord::FilesOf(TextView key) const {
  std::vector<Text> paths;
  for (auto [entry, end] = files_.equal_range(Digest(key)); entry != end; ++entry) {
    if (IsUnchanged(entry->second)) paths.push_back(folder_ + entry->second.name);
  }
  return paths;
}

void FolderRecord::NoteFile(TextView key, TextView path) {
  Append(key, Text(path.substr(folder_.size())) + "\t" + Fingerprint(path));
}

bool FolderRecord::IsOutdated() const {
  int changed = 0, unchanged = 0;
  for (const auto& [key, file] : files_) {
    // An empty file is what a power failure leaves.
    if (FileSize(folder_ + file.name) > 0) ++(IsUnchanged(file) ? unchanged : changed);
  }
  return changed > unchanged;
}

bool FolderRecord::BelongsTo(TextView key) const { return owners_.contains(Digest(key)); }

void FolderRecord::NoteOwner(TextView key) {
  if (owners_.insert(Digest(key)).second) Append(key, {});
}

void FolderRecord::Clear() {
  memory_ ? memory_->Change([&](auto& records) { records.erase(file_); })
          : static_cast<void>(RemoveFile(file_));
  *this = FolderRecord(folder_, memory_);
}

Text FolderRecord::WordsOn(TextView key) const {
  const auto found = words_.find(Digest(key));
  return found == words_.end() ? Text() : found->second;
}

void FolderRecord::NoteWords(TextView key, TextView words) { Append(key, "\t" + Text(words)); }

bool HoldsAnything(const Text& path) {
  return FileExists(path) &&
         (!FolderExists(path) || !ListFiles(path).empty() || !ListFolders(path).empty());
}

}  // namespace vantorel

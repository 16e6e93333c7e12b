#include "fetch/folder_record.h"

#include <algorithm>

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

// A line is a key's digest, a name, a fingerprint and a look, with tabs between them. An album's
// line has no fingerprint, an owner's line no name either, and words stand behind an empty name. Of
// two lines with one name the later holds.
FolderRecord::FolderRecord(TextView folder, RecordsInMemory* memory)
    : folder_(folder),
      file_(RecordsFolder() + Digest(Replace(folder, "\\", "/")) + ".txt"),
      memory_(memory) {
  const Text record = memory ? memory->Change([&](auto& records) { return records[file_]; })
                             : TextOfBytes(ReadFile(file_));
  const std::vector<Text> lines = Split(record, "\r\n");
  std::unordered_set<Text> names;
  for (size_t i = lines.size(); i-- > 0;) {
    std::vector<Text> fields = Split(lines[i], "\t");
    if (fields.size() == 1) owners_.insert(fields[0]);
    if (fields.size() < 2) continue;
    fields.resize(4);
    const Text &key = fields[0], &name = fields[1], &fingerprint = fields[2], &look = fields[3];
    if (name.empty()) {
      words_.try_emplace(key, fingerprint);
    } else if (names.insert(name).second) {
      if (!fingerprint.empty()) {
        files_.emplace(key, File{name, fingerprint, look});
      } else if (FileExists(folder_ + name)) {
        albums_[key].push_back({folder_ + name, look});
      }
    }
  }
}

void FolderRecord::Append(TextView key, TextView rest) {
  const Text line = Digest(key) + "\t" + rest + "\r\n";
  if (memory_) return memory_->Change([&](auto& records) { records[file_] += line; });
  CreateFolder(RecordsFolder());
  AppendToPrivateFile(file_, line);
}

Text FolderRecord::PathOf(TextView key, TextView look, bool orAnother) const {
  const auto found = albums_.find(Digest(key));
  if (found == albums_.end()) return {};
  const std::vector<NotedFile>& albums = found->second;  // the last one first
  const auto alike = std::ranges::find(albums, Text(look), &NotedFile::look);
  if (alike != albums.end()) return alike->path;
  return orAnother ? albums.front().path : Text();
}

void FolderRecord::Note(TextView key, TextView path, TextView look) {
  Append(key, Join({path.substr(folder_.size()), Text(), look}, "\t"));
}

bool FolderRecord::IsUnchanged(const File& file) const {
  return Fingerprint(folder_ + file.name) == file.fingerprint;
}

std::vector<NotedFile> FolderRecord::FilesOf(TextView key) const {
  std::vector<NotedFile> files;
  for (auto [entry, end] = files_.equal_range(Digest(key)); entry != end; ++entry) {
    const File& file = entry->second;
    if (IsUnchanged(file)) files.push_back({folder_ + file.name, file.look});
  }
  return files;
}

void FolderRecord::NoteFile(TextView key, TextView path, TextView look) {
  Append(key, Join({path.substr(folder_.size()), Fingerprint(path), look}, "\t"));
}

bool FolderRecord::LooksSo(TextView path, TextView look) const {
  return std::ranges::any_of(files_, [&](const auto& entry) {
    const File& file = entry.second;
    return file.look == look && folder_ + file.name == path && IsUnchanged(file);
  });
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

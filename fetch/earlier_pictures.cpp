#include "fetch/earlier_pictures.h"

#include <algorithm>

#include "platform/disk.h"
#include "toolkit/search.h"

namespace vantorel {
namespace {

// One address may be a main picture and a description picture.
Text KeyOf(const Text& address, const SaveRules& rules) {
  return Join({address, rules.folder, rules.listName}, "\t");
}

}  // namespace

EarlierPictures::EarlierPictures(const std::vector<PictureToSave>& pictures, const SaveRules& rules)
    : rules_(rules), look_(LookOf(rules.finishing)), lacksOwnMark_(LacksOwnMark(rules.finishing)) {
  if (!rules.record) return;
  for (const PictureToSave& picture : pictures) {
    if (!pictures_.contains(picture.address)) Know(picture.address);
  }
}

void EarlierPictures::Know(const Text& address) {
  const std::vector<NotedFile> files = rules_.record->FilesOf(KeyOf(address, rules_));
  if (files.empty()) return;
  // While the user's mark is missing, a file that was made before is better than one made since.
  const auto best = std::ranges::find_if(
      files, [this](const NotedFile& file) { return (file.look == look_) != lacksOwnMark_; });
  Picture& picture = pictures_[address];
  picture.look = (best == files.end() ? files.begin() : best)->look;
  for (const auto& [path, look] : files) {
    const bool isAlike = look == picture.look;
    (isAlike ? picture.files : picture.others).push_back(path);
    if (isAlike) addresses_[path] = address;
  }
  picture.isCurrent = lacksOwnMark_ || picture.look == look_;
  picture.namedGif = EndsWith(picture.files.front(), ".gif");
}

const EarlierPictures::Picture& EarlierPictures::Known(const Text& address) const {
  static const Picture none;
  const auto known = pictures_.find(address);
  return known == pictures_.end() ? none : known->second;
}

bool EarlierPictures::IsAt(const Text& address, const Text& path) const {
  const auto found = addresses_.find(path);
  return found != addresses_.end() && found->second == address;
}

Bytes EarlierPictures::Content(const Text& address) const {
  const Picture& picture = Known(address);
  return picture.files.empty() ? picture.content : ReadFile(picture.files.front());
}

Text EarlierPictures::RepeatedBy(const Text& address) const {
  const bool isWanted = rules_.record && rules_.filtersRepeated;
  return isWanted ? rules_.record->WordsOn(KeyOf(address, rules_)) : Text();
}

EarlierFiles EarlierPictures::BeforeWriting(const Text& path) {
  if (const auto replaced = addresses_.extract(path)) {
    Picture& picture = pictures_.at(replaced.mapped());
    std::erase(picture.files, path);
    if (picture.files.empty()) picture.content = ReadFile(path);
    return EarlierFiles::kOwn;
  }
  // While the user's own mark is missing, a new picture replaces only what lacks that mark too.
  const bool mayGo = !lacksOwnMark_ || !rules_.record || rules_.record->LooksSo(path, look_);
  return mayGo ? EarlierFilesBy(rules_.record) : EarlierFiles::kOthers;
}

void EarlierPictures::AfterWriting(const Text& address, const Text& path, const Text& look) {
  if (rules_.record) NotePicture(address, path, rules_, look);
  const auto known = pictures_.find(address);
  if (known == pictures_.end()) return;
  Picture& picture = known->second;
  if (look != picture.look) {
    for (const Text& file : std::exchange(picture.files, {})) {
      addresses_.erase(file);
      picture.others.push_back(file);
    }
    picture.look = look;
  }
  picture.files.push_back(path);
  picture.content = {};
  picture.moved = true;
  addresses_[path] = address;
}

void EarlierPictures::NoteRepeat(const Text& address, const Text& digest) {
  if (const auto known = pictures_.find(address); known != pictures_.end()) {
    known->second.moved = true;
  }
  if (!rules_.record || RepeatedBy(address) == digest) return;
  rules_.record->NoteWords(KeyOf(address, rules_), digest);
}

void EarlierPictures::RemoveMoved(FileClaims& claims) const {
  const auto remove = [&](const std::vector<Text>& files) {
    for (const Text& file : files) {
      if (!claims.IsClaimed(file)) RemoveFile(file);
    }
  };
  for (const auto& [address, picture] : pictures_) {
    const bool stands = picture.moved || (picture.isCurrent && !picture.files.empty());
    if (picture.moved) remove(picture.files);
    if (stands) remove(picture.others);
  }
}

void NotePicture(const Text& address, const Text& path, const SaveRules& rules, const Text& look) {
  rules.record->NoteFile(KeyOf(address, rules), path, look);
}

}  // namespace vantorel

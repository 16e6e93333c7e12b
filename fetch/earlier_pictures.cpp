#include "fetch/earlier_pictures.h"

#include "platform/disk.h"
#include "toolkit/search.h"

namespace vantorel {
namespace {

// One address may be a main picture with a watermark and a description picture without one.
Text KeyOf(const Text& address, const SaveRules& rules, const Text& steps) {
  return Join({address, rules.folder, rules.listName, steps}, "\t");
}

}  // namespace

EarlierPictures::EarlierPictures(const std::vector<PictureToSave>& pictures, const SaveRules& rules)
    : rules_(rules), steps_(StepsOf(rules.finishing)) {
  if (!rules.record) return;
  for (const PictureToSave& picture : pictures) {
    if (Has(picture.address)) continue;
    const std::vector<Text> files = rules.record->FilesOf(KeyOf(picture.address, rules, steps_));
    if (files.empty()) continue;
    pictures_[picture.address] = {.files = files, .namedGif = EndsWith(files.front(), ".gif")};
    for (const Text& file : files) addresses_[file] = picture.address;
  }
}

bool EarlierPictures::IsAt(const Text& address, const Text& path) const {
  const auto found = addresses_.find(path);
  return found != addresses_.end() && found->second == address;
}

bool EarlierPictures::WasNamedGif(const Text& address) const {
  return pictures_.at(address).namedGif;
}

Bytes EarlierPictures::Content(const Text& address) const {
  const Picture& picture = pictures_.at(address);
  return picture.files.empty() ? picture.content : ReadFile(picture.files.front());
}

void EarlierPictures::BeforeWriting(const Text& path) {
  const auto replaced = addresses_.extract(path);
  if (!replaced) return;
  Picture& picture = pictures_.at(replaced.mapped());
  std::erase(picture.files, path);
  if (picture.files.empty()) picture.content = ReadFile(path);
}

void EarlierPictures::AfterWriting(const Text& address, const Text& path, const Text& steps) {
  if (rules_.record) NotePicture(address, path, rules_, steps);
  if (!Has(address)) return;
  Picture& picture = pictures_.at(address);
  picture.files.push_back(path);
  picture.content = {};
  picture.moved = true;
  addresses_[path] = address;
}

void EarlierPictures::RemoveMoved(FileClaims& claims) const {
  for (const auto& [address, picture] : pictures_) {
    if (!picture.moved) continue;
    for (const Text& file : picture.files) {
      if (!claims.IsClaimed(file)) RemoveFile(file);
    }
  }
}

void NotePicture(const Text& address, const Text& path, const SaveRules& rules, const Text& steps) {
  rules.record->NoteFile(KeyOf(address, rules, steps), path);
}

}  // namespace vantorel

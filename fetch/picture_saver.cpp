#include "fetch/picture_saver.h"

#include <map>
#include <optional>

#include "fetch/media.h"
#include "fetch/video_saver.h"
#include "platform/disk.h"
#include "platform/web_requests.h"
#include "platform/worker.h"
#include "toolkit/gzip.h"
#include "toolkit/search.h"

namespace vantorel {
namespace {

bool FiltersSmall(const SaveRules& rules) {
  return rules.smallest.width > 0 || rules.smallest.height > 0;
}

// An unknown size counts as large enough.
bool IsTooSmall(const Bytes& picture, const SaveRules& rules) {
  if (!FiltersSmall(rules)) return false;
  const PictureSize size = MeasurePicture(picture);
  return size.width > 0 &&
         (size.width < rules.smallest.width || size.height < rules.smallest.height);
}

int NextNumber(int number, const SaveRules& rules) { return static_cast<int>(number + rules.step); }

Text PathOf(const PictureToSave& picture, int number, const SaveRules& rules) {
  const Endings endings = rules.textsToo ? Endings::kTextsToo : Endings::kPicture;
  return rules.folder + MediaFileName(rules.fileName(picture, number), endings);
}

Text AsGif(TextView path) { return path.substr(0, FindLast(path, ".")) + Text(".gif"); }

// Where an earlier run has saved the picture that belongs there, or nothing.
Text FileOfEarlierRun(const Text& path, const SaveRules& rules) {
  if (FileSize(path) > 0) return path;
  const Text gif = rules.namesGifs ? AsGif(path) : Text();
  return !gif.empty() && FileSize(gif) > 0 ? gif : Text();
}

// Whether names tell whose the files of an earlier run are. A picture that a filter takes away
// gives its number to the next one; none did where the last picture has the last number.
bool NamesTell(const std::vector<PictureToSave>& pictures, const SaveRules& rules) {
  if (rules.earlierFiles != EarlierFiles::kOwn) return false;
  const bool givesNumbersBack =
      FiltersSmall(rules) || (rules.filtersRepeated && !rules.duplicateTakesNumber);
  if (!givesNumbersBack || pictures.empty()) return true;
  int last = rules.number;
  for (size_t i = 1; i < pictures.size(); ++i) last = NextNumber(last, rules);
  return !FileOfEarlierRun(PathOf(pictures.back(), last, rules), rules).empty();
}

HttpRequest RequestFor(const Text& address, const SaveRules& rules) {
  return rules.request ? rules.request(address) : PlainReadRequest(address);
}

struct Arrived {
  Bytes body;  // empty: it did not, and `cause` says why
  Trouble cause = Trouble::kNotRecognised;
};

// The next reads, running ahead of the saving. Pictures that seem to be on disk already are
// left out; should one be needed all the same, it is read when its turn comes.
class PicturesAhead {
 public:
  PicturesAhead(const std::vector<PictureToSave>& pictures, const SaveRules& rules)
      : pictures_(pictures),
        rules_(rules),
        namesTell_(NamesTell(pictures, rules)),
        ahead_(pictures.size()) {
    std::vector<HttpRequest> requests;
    int number = rules.number;
    for (size_t i = 0; i < pictures.size(); ++i) {
      const Text path = PathOf(pictures[i], number, rules);
      ahead_[i] = NamesAFile(pictures[i].address) && !IsVideoName(path) && FileThere(path).empty();
      if (ahead_[i]) requests.push_back(RequestFor(pictures[i].address, rules));
      number = NextNumber(number, rules);
    }
    reads_.emplace(std::move(requests), rules.onlyFirst ? 1 : rules.atOnce);
  }

  // Of an earlier run, or nothing when the picture is to be read.
  Text FileThere(const Text& path) const {
    return namesTell_ ? FileOfEarlierRun(path, rules_) : Text();
  }
  Arrived Read(size_t i) {
    if (!NamesAFile(pictures_[i].address)) return {};
    for (int tries = 1;; ++tries) {
      const bool isAhead = ahead_[i] && !std::exchange(taken_, true);
      HttpReply reply = isAhead ? reads_->Next() : Fetch(RequestFor(pictures_[i].address, rules_));
      if (reply.body.raw().starts_with("\x1F\x8B")) reply.body = GzipCodec::Decompress(reply.body);
      if (HasArrived(reply)) return {std::move(reply.body)};
      if (tries >= rules_.tries || !PauseUnlessWindingDown(kPauseBeforeNextTry)) {
        return reply.ok() ? Arrived() : Arrived{.cause = TroubleOf(reply)};
      }
    }
  }
  void Done(size_t i) {
    if (ahead_[i] && !taken_) reads_->Skip();
    taken_ = false;
  }

 private:
  bool HasArrived(const HttpReply& reply) const {
    if (!reply.ok()) return false;
    if (rules_.textsToo) return IsStyleOrScript(reply.body);
    return IsWholePicture(reply.body) &&
           !(rules_.mustDecode && Picture::Decode(reply.body).empty());
  }

  const std::vector<PictureToSave>& pictures_;
  const SaveRules& rules_;
  const bool namesTell_;
  std::vector<bool> ahead_;
  std::optional<ReadAhead> reads_;
  bool taken_ = false;
};

// The files of the pictures so far, by digest.
using Kept = std::map<Text, Text>;

SavedPicture Keep(const PictureToSave& picture, Arrived read, const SaveRules& rules,
                  FileClaims& claims, Kept& kept) {
  Bytes& body = read.body;
  if (body.empty()) return {.trouble = Trouble::kMissing, .cause = read.cause};
  if (rules.arrived) rules.arrived(picture, body);
  Text path = PathOf(picture, rules.number, rules);
  if (rules.namesGifs && body.raw().starts_with("GIF")) path = AsGif(path);
  const FinishedPicture finished = FinishPicture(std::move(body), rules.finishing, rules.number);

  const Text digest = rules.filtersRepeated ? Md5Hex(finished.bytes) : Text();
  if (const auto same = kept.find(digest); same != kept.end()) {
    return {.state = SavedPicture::kDuplicate, .path = same->second};
  }
  if (IsTooSmall(finished.bytes, rules)) return {.state = SavedPicture::kTooSmall};

  const StoredFile file = claims.Store(path, picture.address, finished.bytes, rules.earlierFiles);
  if (file.path.empty()) return {.trouble = Trouble::kCannotWrite};
  if (rules.filtersRepeated) kept.emplace(digest, file.path);
  return {.state = file.isNew ? SavedPicture::kSaved : SavedPicture::kAlreadyThere,
          .path = file.path,
          .trouble = finished.tooLarge ? Trouble::kTooLarge : Trouble::kNone};
}

// Lists of pictures and direct links may name videos, which don't go through memory.
SavedPicture KeepVideo(const PictureToSave& picture, const SaveRules& rules, FileClaims& claims) {
  return SaveVideo({picture.address, rules.folder, rules.fileName(picture, rules.number),
                    rules.earlierFiles, rules.request, rules.tries},
                   claims);
}

// "a.mp4?frame=1" may be a still picture of that video.
bool MayBeStill(const PictureToSave& picture, const SavedPicture& asVideo) {
  return asVideo.trouble == Trouble::kMissing && Contains(picture.address, "?") && !WindingDown();
}

}  // namespace

std::vector<SavedPicture> SavePictures(const std::vector<PictureToSave>& pictures, SaveRules& rules,
                                       FileClaims& claims) {
  std::vector<SavedPicture> all;
  Kept kept;
  PicturesAhead ahead(pictures, rules);
  for (size_t i = 0; i < pictures.size() && (!rules.goesOn || rules.goesOn()); ++i) {
    const PictureToSave& picture = pictures[i];
    const Text wanted = PathOf(picture, rules.number, rules);
    // Among the files of others only its bytes can tell which name a picture has.
    const bool isOwn = rules.earlierFiles == EarlierFiles::kOwn;
    const Text path = isOwn ? claims.Claim(wanted, picture.address) : Text();
    SavedPicture saved{.state = SavedPicture::kAlreadyThere, .path = ahead.FileThere(path)};
    // A GIF of that name may be another picture of this run.
    if (!saved.path.empty() && saved.path != path &&
        claims.Claim(saved.path, picture.address) != saved.path) {
      saved.path.clear();
    }
    if (saved.path.empty()) {
      const bool isVideo = IsVideoName(wanted);
      if (isVideo) saved = KeepVideo(picture, rules, claims);
      if (!isVideo || MayBeStill(picture, saved)) {
        saved = Keep(picture, ahead.Read(i), rules, claims, kept);
      }
    } else if (rules.filtersRepeated && !IsVideoName(wanted)) {
      kept.emplace(Md5Hex(ReadFile(saved.path)), saved.path);
    }
    // The name of a picture that stays away is kept for it.
    if (saved.state == SavedPicture::kMissing) claims.Claim(wanted, picture.address);
    ahead.Done(i);
    saved.address = picture.address;
    saved.position = static_cast<int>(i) + 1;

    const bool wasFiltered =
        saved.state == SavedPicture::kDuplicate || saved.state == SavedPicture::kTooSmall;
    if (wasFiltered && saved.path != path) claims.Release(path);
    if (!wasFiltered || rules.duplicateTakesNumber) rules.number = NextNumber(rules.number, rules);

    if (rules.saved) rules.saved(saved);
    all.push_back(std::move(saved));
    if (rules.onlyFirst && all.back().isThere()) break;
  }
  return all;
}

}  // namespace vantorel

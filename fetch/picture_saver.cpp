#include "fetch/picture_saver.h"

#include <map>
#include <optional>

#include "fetch/earlier_pictures.h"
#include "fetch/media.h"
#include "fetch/second_try.h"
#include "fetch/video_saver.h"
#include "platform/disk.h"
#include "platform/server_patience.h"
#include "platform/web_requests.h"
#include "platform/worker.h"
#include "toolkit/gzip.h"
#include "toolkit/search.h"

namespace vantorel {
namespace {

constexpr std::chrono::milliseconds kPauseBeforeNextTry{300};

// An unknown size counts as large enough.
bool IsTooSmall(const Bytes& picture, const SaveRules& rules) {
  if (rules.smallest.width <= 0 && rules.smallest.height <= 0) return false;
  const PictureSize size = MeasurePicture(picture);
  return size.width > 0 &&
         (size.width < rules.smallest.width || size.height < rules.smallest.height);
}

int NextNumber(int number, const SaveRules& rules) { return static_cast<int>(number + rules.step); }

Text PathOf(const PictureToSave& picture, int number, const SaveRules& rules) {
  const Endings endings = rules.textsToo ? Endings::kTextsToo : Endings::kPicture;
  return rules.folder + MediaFileName(rules.fileName(picture, number), endings);
}

Text WithEnding(TextView path, const Text& ending) {
  return path.substr(0, FindLast(path, ".")) + ending;
}

HttpRequest RequestFor(const Text& address, const SaveRules& rules) {
  return rules.request ? rules.request(address) : PlainReadRequest(address);
}

// A server that cuts a picture may still say that this was all of it.
HttpReply FetchPicture(const HttpRequest& request) {
  return FetchTwice(request, [](const HttpReply& reply) {
    return IsLostByTheLine(reply) ||
           (reply.ok() && (reply.body.empty() || IsCutPicture(reply.body)));
  });
}

struct Arrived {
  Bytes body;  // empty when the picture did not arrive; `cause` says why
  Trouble cause = Trouble::kNotRecognised;
};

// The next reads, running ahead of the saving. Pictures that are on disk already are left out;
// should one be needed all the same, it is read when its turn comes.
class PicturesAhead {
 public:
  PicturesAhead(const std::vector<PictureToSave>& pictures, const SaveRules& rules,
                const EarlierPictures& earlier)
      : pictures_(pictures), rules_(rules), ahead_(pictures.size()) {
    std::vector<HttpRequest> requests;
    int number = rules.number;
    for (size_t i = 0; i < pictures.size(); ++i) {
      const Text path = PathOf(pictures[i], number, rules);
      ahead_[i] = NamesAFile(pictures[i].address) && !IsVideoName(path) &&
                  !earlier.Has(pictures[i].address) &&
                  earlier.RepeatedBy(pictures[i].address).empty();
      if (ahead_[i]) requests.push_back(RequestFor(pictures[i].address, rules));
      number = NextNumber(number, rules);
    }
    reads_.emplace(std::move(requests), rules.onlyFirst ? 1 : rules.atOnce, FetchPicture);
  }

  Arrived Read(size_t i) {
    if (!NamesAFile(pictures_[i].address)) return {};
    for (int tries = 1;; ++tries) {
      const bool isAhead = ahead_[i] && !std::exchange(taken_, true);
      HttpReply reply =
          isAhead ? reads_->Next() : FetchPicture(RequestFor(pictures_[i].address, rules_));
      if (reply.body.raw().starts_with("\x1F\x8B")) reply.body = GzipCodec::Decompress(reply.body);
      if (HasArrived(pictures_[i], reply)) return {std::move(reply.body)};
      const bool isRefused = reply.status == 403 || reply.status == 404;
      if (isRefused || tries >= rules_.tries || !PauseUnlessWindingDown(kPauseBeforeNextTry)) {
        if (reply.ok()) return {};
        return {.cause = IsHostUnknown(pictures_[i].address) ? Trouble::kGone : TroubleOf(reply)};
      }
    }
  }
  void Done(size_t i) {
    if (ahead_[i] && !taken_) reads_->Skip();
    taken_ = false;
  }

 private:
  bool HasArrived(const PictureToSave& picture, const HttpReply& reply) const {
    if (!reply.ok()) return false;
    if (rules_.textsToo) return IsStyleOrScript(reply.body);
    return IsWholePicture(reply.body) &&
           !(rules_.isStandIn && rules_.isStandIn(picture, reply.body)) &&
           !(rules_.mustDecode && Picture::Decode(reply.body).empty());
  }

  const std::vector<PictureToSave>& pictures_;
  const SaveRules& rules_;
  std::vector<bool> ahead_;
  std::optional<ReadAhead> reads_;
  bool taken_ = false;
};

// Lists of pictures and direct links may name videos, which don't go through memory.
SavedPicture KeepVideo(const PictureToSave& picture, const SaveRules& rules, FileClaims& claims) {
  return SaveVideo({picture.address, rules.folder, rules.fileName(picture, rules.number),
                    rules.record, rules.request},
                   claims);
}

// "a.mp4?frame=1" may be a still picture of that video.
bool MayBeStill(const PictureToSave& picture, const SavedPicture& asVideo) {
  return asVideo.trouble == Trouble::kMissing && Contains(picture.address, "?") && !WindingDown();
}

// One call of SavePictures. `rules.number` is that of the picture whose turn it is.
class ListSaver {
 public:
  ListSaver(const std::vector<PictureToSave>& pictures, const SaveRules& rules, FileClaims& claims)
      : pictures_(pictures),
        rules_(rules),
        claims_(claims),
        earlier_(pictures, rules),
        ahead_(pictures, rules, earlier_) {}

  SavedPicture Save(size_t i) {
    const PictureToSave& picture = pictures_[i];
    const Text wanted = PathOf(picture, rules_.number, rules_);
    const bool isVideo = IsVideoName(wanted);
    const bool wasGif = rules_.namesGifs && earlier_.WasNamedGif(picture.address);
    const Text earlierName = wasGif ? WithEnding(wanted, ".gif") : wanted;
    SavedPicture saved = KeepKnown(picture.address, earlierName);
    if (saved.state == SavedPicture::kMissing) {
      if (isVideo) saved = KeepVideo(picture, rules_, claims_);
      if (!isVideo || MayBeStill(picture, saved)) saved = KeepNew(picture, wanted, ahead_.Read(i));
    }
    if (saved.state == SavedPicture::kMissing) {
      // No other picture gets the name of one that did not arrive. With the old watermark it is
      // better than not at all.
      claims_.Claim(wanted, picture.address);
      KeepEarlier(picture.address, earlierName);
    }
    ahead_.Done(i);
    saved.address = picture.address;
    saved.position = static_cast<int>(i) + 1;
    return saved;
  }
  void Finish() { earlier_.RemoveMoved(claims_); }

 private:
  // kMissing when the picture has to be fetched.
  SavedPicture KeepKnown(const Text& address, const Text& name) {
    if (!earlier_.Has(address)) {
      const auto same = kept_.find(earlier_.RepeatedBy(address));
      if (same == kept_.end()) return {};
      return {.state = SavedPicture::kDuplicate, .path = same->second};
    }
    // Whoever keeps the pictures as they arrive needs this one again for its new name.
    if (rules_.arrived && !earlier_.IsAt(address, claims_.NameFor(name, address))) return {};
    SavedPicture saved = KeepEarlier(address, name);
    if (saved.isNew()) saved.state = SavedPicture::kAlreadyThere;
    return saved;
  }

  SavedPicture KeepEarlier(const Text& address, const Text& name) {
    const Bytes content = earlier_.Content(address);
    if (content.empty()) return {};
    return Keep(address, name, content, earlier_.EarlierLook(address), true);
  }

  SavedPicture KeepNew(const PictureToSave& picture, Text wanted, Arrived read) {
    Bytes& body = read.body;
    if (body.empty()) return {.trouble = Trouble::kMissing, .cause = read.cause};
    if (rules_.arrived) rules_.arrived(picture, body);
    if (rules_.namesGifs && body.raw().starts_with("GIF")) wanted = WithEnding(wanted, ".gif");
    if (earlier_.Has(picture.address)) {  // it was only needed as it arrives
      const SavedPicture saved = KeepEarlier(picture.address, wanted);
      if (saved.isThere()) return saved;
    }
    const Finishing finishing = rules_.textsToo      ? Finishing()
                                : rules_.finishingOf ? rules_.finishingOf(picture)
                                                     : rules_.finishing;
    // Asked for first, because the user may change the marks at any moment.
    const Text look = LookOf(rules_.finishing);
    const FinishedPicture finished = FinishPicture(std::move(body), finishing, rules_.number);
    SavedPicture saved = Keep(picture.address, wanted, finished.bytes, look, false);
    const bool hasFile = saved.isThere() && saved.state != SavedPicture::kDuplicate;
    if (hasFile) saved.leftAlone = finished.leftAlone;
    return saved;
  }

  // Filters a finished picture and gives it its file.
  SavedPicture Keep(const Text& address, Text wanted, const Bytes& content, const Text& look,
                    bool isEarlier) {
    if (rules_.namesByBytes) wanted = WithEnding(wanted, EndingOfPicture(content));
    // No viewer opens an SVG under another ending. In a data pack every picture is a ".tbi".
    if (IsSvgPicture(content) && !wanted.ends_with(".tbi")) wanted = WithEnding(wanted, ".svg");
    const Text digest = rules_.filtersRepeated ? Md5Hex(content) : Text();
    if (const auto same = kept_.find(digest); same != kept_.end()) {
      earlier_.NoteRepeat(address, digest);
      return {.state = SavedPicture::kDuplicate, .path = same->second};
    }
    if (IsTooSmall(content, rules_)) return {.state = SavedPicture::kTooSmall};

    // Without a record only the bytes of the files tell which name the picture gets.
    StoredFile file{rules_.record ? claims_.Claim(wanted, address) : Text()};
    if (!isEarlier || !earlier_.IsAt(address, file.path)) {
      file = claims_.Store(wanted, address, content, earlier_.BeforeWriting(file.path));
      if (file.path.empty()) return {.trouble = Trouble::kCannotWrite};
      earlier_.AfterWriting(address, file.path, look);
    }
    if (rules_.filtersRepeated) kept_.emplace(digest, file.path);
    return {.state = file.isNew ? SavedPicture::kSaved : SavedPicture::kAlreadyThere,
            .path = file.path};
  }

  const std::vector<PictureToSave>& pictures_;
  const SaveRules& rules_;
  FileClaims& claims_;
  EarlierPictures earlier_;
  PicturesAhead ahead_;
  std::map<Text, Text> kept_;  // the files of the pictures so far, by digest
};

}  // namespace

std::vector<SavedPicture> SavePictures(const std::vector<PictureToSave>& pictures, SaveRules& rules,
                                       FileClaims& claims) {
  std::vector<SavedPicture> all;
  ListSaver saver(pictures, rules, claims);
  for (size_t i = 0; i < pictures.size() && (!rules.goesOn || rules.goesOn()); ++i) {
    const SavedPicture& saved = all.emplace_back(saver.Save(i));
    const bool wasFiltered =
        saved.state == SavedPicture::kDuplicate || saved.state == SavedPicture::kTooSmall;
    if (!wasFiltered || rules.duplicateTakesNumber) rules.number = NextNumber(rules.number, rules);
    if (rules.saved) rules.saved(saved);
    if (rules.onlyFirst && saved.isThere()) break;
  }
  saver.Finish();
  return all;
}

}  // namespace vantorel

#include "fetch/video_saver.h"

#include <algorithm>
#include <optional>

#include "fetch/media.h"
#include "platform/disk.h"
#include "platform/web_requests.h"
#include "platform/worker.h"

namespace vantorel {
namespace {

// One try. The folder and the file are made when the first bytes have shown a video.
class Arrival {
 public:
  explicit Arrival(const Text& folder) : folder_(folder) {}

  Trouble Read(HttpRequest request) {
    request.sink = [this](const HttpReply&, std::string_view piece) { return Take(piece); };
    const HttpReply reply = Fetch(request);
    const bool isNoVideo = !file_ && head_.size() >= kVideoHead;  // so we ended the read ourselves
    if (!reply.ok() && !isNoVideo) cause_ = TroubleOf(reply);
    const bool arrived = reply.ok() && (file_ || Begin());
    if (cannotWrite_) return Trouble::kCannotWrite;
    const auto read = [this](int64_t at, size_t size) { return file_->Read(at, size); };
    return arrived && IsWholeVideo(file_->size(), read) ? Trouble::kNone : Trouble::kMissing;
  }
  UnfinishedFile& file() { return *file_; }
  Trouble cause() const { return cause_; }

 private:
  bool Take(std::string_view piece) {
    if (file_) return file_->size() < kLargestDownload && Write(piece);
    head_ += piece;
    return head_.size() < kVideoHead || Begin();
  }
  bool Begin() {
    if (!BeginsAsVideo(head_)) return false;
    cannotWrite_ = !CreateFolder(folder_);
    if (cannotWrite_) return false;
    file_.emplace(folder_);
    return Write(head_);
  }
  bool Write(std::string_view piece) {
    cannotWrite_ = !file_->Append(piece);
    return !cannotWrite_;
  }

  const Text& folder_;
  std::string head_;
  std::optional<UnfinishedFile> file_;
  bool cannotWrite_ = false;
  Trouble cause_ = Trouble::kNotRecognised;
};

SavedPicture TryOnce(const VideoToSave& video, const Text& wanted, FileClaims& claims) {
  Arrival arrival(video.folder);
  const Trouble trouble =
      arrival.Read(video.request ? video.request(video.address) : PlainReadRequest(video.address));
  if (trouble != Trouble::kNone)
    return {.address = video.address, .trouble = trouble, .cause = arrival.cause()};
  const StoredFile file =
      claims.Store(wanted, video.address, arrival.file(), EarlierFilesBy(video.record));
  if (file.path.empty()) return {.address = video.address, .trouble = Trouble::kCannotWrite};
  if (video.record) video.record->NoteFile(video.address, file.path);
  return {file.isNew ? SavedPicture::kSaved : SavedPicture::kAlreadyThere, video.address,
          file.path};
}

}  // namespace

SavedPicture SaveVideo(const VideoToSave& video, FileClaims& claims) {
  if (!NamesAFile(video.address)) return {.address = video.address, .trouble = Trouble::kMissing};
  const Text wanted = video.folder + MediaFileName(video.fileName, Endings::kVideo);
  const Text path = claims.Claim(wanted, video.address);
  if (video.record && std::ranges::count(video.record->FilesOf(video.address), path) > 0) {
    return {SavedPicture::kAlreadyThere, video.address, path};
  }
  const bool hadFolder = FolderExists(video.folder);
  for (int tries = 1;; ++tries) {
    SavedPicture saved = TryOnce(video, wanted, claims);
    if (saved.isThere()) return saved;
    if (saved.trouble != Trouble::kMissing || tries >= video.tries ||
        !PauseUnlessWindingDown(kPauseBeforeNextTry)) {
      if (!hadFolder) RemoveEmptyFolders(video.folder);
      return saved;
    }
  }
}

}  // namespace vantorel

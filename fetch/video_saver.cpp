#include "fetch/video_saver.h"

#include <algorithm>
#include <optional>

#include "fetch/media.h"
#include "fetch/second_try.h"
#include "platform/disk.h"
#include "platform/web_requests.h"
#include "toolkit/search.h"

namespace vantorel {
namespace {

constexpr int kPart = 206, kNoSuchPart = 416;
constexpr size_t kWrittenAtOnce = 1 << 20;  // on a file server each write costs a round trip

// Tells one state of a file from another, byte for byte; nothing where the server can't.
Text VersionOf(const HttpReply& reply) {
  const Text tag = reply.Header("ETag");
  return tag.empty() || tag.starts_with("W/") ? reply.Header("Last-Modified") : tag;
}

// The folder and the file are made when the first bytes have shown a video.
class Arrival {
 public:
  explicit Arrival(const Text& folder) : folder_(folder) {}

  Trouble Read(HttpRequest request) {
    request.sink = [this](const HttpReply& reply, std::string_view piece) {
      endedByUs_ = !Take(reply, piece);
      return !endedByUs_;
    };
    HttpReply reply = FetchTwice(
        request, [this](const HttpReply& first) { return IsLost(first); },
        [this](HttpRequest& second) { AskForRest(second); });
    if (restAt_ > 0 && (isOtherPart_ || reply.status == kNoSuchPart)) {
      restAt_ = 0;
      isBegun_ = false;
      reply = Fetch(request);
      IsLost(reply);
    }
    const bool isNoVideo = !file_ && head_.size() >= kVideoHead;  // so we ended the read ourselves
    if (!reply.ok() && !isNoVideo) cause_ = TroubleOf(reply);
    if (cannotWrite_) return Trouble::kCannotWrite;
    return isWhole_ ? Trouble::kNone : Trouble::kMissing;
  }
  UnfinishedFile& file() { return *file_; }
  Trouble cause() const { return cause_; }

 private:
  bool IsLost(const HttpReply& reply) {
    if (!gathered_.empty()) WriteGathered();
    const auto read = [this](int64_t at, size_t size) { return file_->Read(at, size); };
    isWhole_ = reply.ok() && (file_ || Begin()) && IsWholeVideo(file_->size(), read);
    if (isWhole_ || endedByUs_ || cannotWrite_) return false;
    const bool isCut = reply.ok() && (file_ || head_.empty());
    return isCut || IsLostByTheLine(reply);
  }

  // The second try goes on where the first broke off, if the file can be known again.
  void AskForRest(HttpRequest& request) {
    isBegun_ = false;
    if (!file_ || VersionOf(first_).empty() || !first_.Header("Content-Encoding").empty()) return;
    restAt_ = file_->size();
    request.headers.push_back("Range: bytes=" + NumberText(restAt_) + "-");
    request.headers.push_back("If-Range: " + VersionOf(first_));
  }
  // Not every server heeds If-Range, and a part need not name its version.
  bool IsRest(const HttpReply& reply) const {
    const Text version = VersionOf(reply), size = first_.Header("Content-Length");
    const int64_t total = IntegerOf(After(reply.Header("Content-Range"), "/"));
    return (version.empty() || version == VersionOf(first_)) &&
           (size.empty() || IntegerOf(size) == total) && reply.IsPart(restAt_, total, total);
  }

  bool Take(const HttpReply& reply, std::string_view piece) {
    if (!std::exchange(isBegun_, true)) {
      isOtherPart_ = restAt_ > 0 && reply.status == kPart && !IsRest(reply);
      if (isOtherPart_) return false;
      if (restAt_ == 0 || reply.status != kPart) {
        first_ = reply;
        file_.reset();
        gathered_.clear();
        head_.clear();
      }
    }
    if (file_) {
      gathered_ += piece;
      return gathered_.size() < kWrittenAtOnce ||
             (file_->size() < kLargestDownload && WriteGathered());
    }
    head_ += piece;
    return head_.size() < kVideoHead || Begin();
  }
  bool Begin() {
    if (!BeginsAsVideo(head_)) return false;
    cannotWrite_ = !CreateFolder(folder_);
    if (cannotWrite_) return false;
    file_.emplace(folder_);
    gathered_ = head_;
    return WriteGathered();
  }
  bool WriteGathered() {
    cannotWrite_ = !file_->Append(std::exchange(gathered_, {}));
    return !cannotWrite_;
  }

  const Text& folder_;
  HttpReply first_;  // whose body the file holds, or its first part
  std::string head_;
  std::optional<UnfinishedFile> file_;
  std::string gathered_;  // what comes next in it
  int64_t restAt_ = 0;    // where the part begins that was asked for; 0: all of it was
  bool isBegun_ = false;  // something of the last reply's body has come
  bool isOtherPart_ = false, endedByUs_ = false, isWhole_ = false, cannotWrite_ = false;
  Trouble cause_ = Trouble::kNotRecognised;
};

SavedPicture Keep(const VideoToSave& video, const Text& wanted, FileClaims& claims) {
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
  if (video.record &&
      std::ranges::count(video.record->FilesOf(video.address), path, &NotedFile::path) > 0) {
    return {SavedPicture::kAlreadyThere, video.address, path};
  }
  const bool hadFolder = FolderExists(video.folder);
  const SavedPicture saved = Keep(video, wanted, claims);
  if (!saved.isThere() && !hadFolder) RemoveEmptyFolders(video.folder);
  return saved;
}

}  // namespace vantorel

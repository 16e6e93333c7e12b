/*
 * Downloads a file in ranges of 1 MB. A worker fetches the first part alone, since its headers
 * tell the total, then has ReadAhead fetch the others, several at a time. Each piece goes through
 * Take, which waits while the download is held, writes at the piece's own offset and reports
 * progress. The State is shared by the worker and the FileDownload handle, and its mutex guards
 * the hold and the count.
 */
#include "platform/segmented_download.h"

#include <algorithm>
#include <condition_variable>
#include <mutex>
#include <vector>

#include "platform/disk.h"
#include "platform/http.h"
#include "toolkit/search.h"

namespace vantorel {
namespace {

constexpr int64_t kBlock = 1 << 20;

const std::vector<Text> kHeaders = {
    "Accept: */*", "Accept-Language: zh-cn",
    "User-Agent: Mozilla/4.0(compatible; MSIE 6.0; Windows NT 5.0; MyIE2; .NET CLR 1.1.4322)",
    // Parts of a packed body would be no parts of the file.
    "Accept-Encoding: identity"};

}  // namespace

struct FileDownload::State {
  const Text url;
  const DownloadProgress progress;  // called under the lock: one call at a time

  std::mutex mutex;
  std::condition_variable_any goOn;
  bool held = false;
  int64_t total = 0;  // known before the second part is asked for
  int64_t received = 0;

  State(TextView url, DownloadProgress progress) : url(url), progress(std::move(progress)) {}

  void Tell(DownloadState state) {
    std::lock_guard lock(mutex);
    if (progress) progress(state, total, received);
  }

  bool Take(const WritePiece& write, int64_t at, std::string_view piece) {
    {
      // A stop ends this wait too, so a held download can be stopped; the next line then throws.
      std::unique_lock lock(mutex);
      goOn.wait(lock, CurrentStop(), [this] { return !held; });
    }
    ThrowIfStopped();
    // Written without the lock, so parts don't wait for each other's disk access. The limit is
    // checked here because a whole response (200) never gets to the check of the total in Read.
    if (at > kLargestDownload || !write(at, piece)) return false;
    {
      std::lock_guard lock(mutex);
      received += int64_t(piece.size());
    }
    Tell(DownloadState::kRunning);
    return true;
  }

  // Whether the response is the part that begins there; at the beginning of the file it may be
  // all of it, from a server that knows no parts.
  bool Fits(const HttpReply& reply, int64_t begin) {
    if (begin == 0 && reply.status == 200) {
      total = IntegerOf(reply.Header("Content-Length"));
      return true;
    }
    // "bytes 0-1048575/2621440" gives 2621440. The last part is then expected to end there, not at
    // a full block.
    if (begin == 0) total = IntegerOf(After(reply.Header("Content-Range"), "/"));
    return reply.IsPart(begin, std::min(begin + kBlock, total), total);
  }

  HttpRequest Part(const WritePiece& write, int64_t begin) {
    HttpRequest request{.url = url, .headers = kHeaders, .decodeGzip = false};
    // Both ends are included: 0-1048575, then 1048576-2097151.
    request.headers.push_back("Range: bytes=" + NumberText(begin) + "-" +
                              NumberText(begin + kBlock - 1));
    request.sink = [this, &write, begin, at = begin](const HttpReply& reply,
                                                     std::string_view piece) mutable {
      // Checked before the first piece is written, so an error page or a wrong range doesn't get
      // into the file.
      if (at == begin && !Fits(reply, begin)) return false;
      const int64_t here = std::exchange(at, at + int64_t(piece.size()));
      return Take(write, here, piece);
    };
    return request;
  }

  bool Read(const WritePiece& write, int threads) {
    const HttpReply first = Fetch(Part(write, 0));
    // An empty body counts as a failure, even with a good status.
    if (!first.ok() || received == 0) return false;
    if (first.status == 200) return true;
    if (total > kLargestDownload) return false;
    std::vector<HttpRequest> parts;
    for (int64_t begin = kBlock; begin < total; begin += kBlock)
      parts.push_back(Part(write, begin));
    const size_t count = parts.size();
    ReadAhead rest(std::move(parts), threads);
    for (size_t i = 0; i < count; ++i) {
      if (!rest.Next().ok()) return false;
    }
    return received == total;
  }
};

FileDownload DownloadFileMultiThreaded(TextView url, TextView file, int threads,
                                       DownloadProgress progress) {
  FileDownload download;
  download.state_ = std::make_shared<FileDownload::State>(url, std::move(progress));
  // The worker holds the State itself, so the handle may go first.
  download.worker_ = Worker::Start([state = download.state_, file = Text(file), threads] {
    const bool done = WriteFileInPieces(
        file, [&](const WritePiece& write) { return state->Read(write, threads); });
    state->Tell(done ? DownloadState::kDone : DownloadState::kFailed);
  });
  return download;
}

void FileDownload::Hold() {
  if (!state_) return;
  std::lock_guard lock(state_->mutex);
  state_->held = true;
}

void FileDownload::GoOn() {
  if (!state_) return;
  // Under the lock, or a reader that has just seen the hold could miss the wake-up and sleep on.
  std::lock_guard lock(state_->mutex);
  state_->held = false;
  state_->goOn.notify_all();
}

void FileDownload::Stop() { worker_.RequestStop(); }

bool FileDownload::WaitForEnd(std::chrono::milliseconds most) const {
  return worker_.WaitForEnd(most);
}

}  // namespace vantorel

// One large file, read in several parts at a time.
#pragma once

#include <cstdint>
#include <functional>
#include <memory>

#include "platform/worker.h"
#include "toolkit/text.h"

namespace vantorel {

enum class DownloadState { kRunning, kDone, kFailed };
// Called after every piece that was written, and once at the end with kDone or kFailed; never
// again after a stop. On threads of the download, one call at a time; it must return soon.
// A total of 0: the server didn't say.
using DownloadProgress = std::function<void(DownloadState state, int64_t total, int64_t received)>;

// A light handle on a running download; copies stand for the same one, and letting go of it
// does not end the download.
class FileDownload {
 public:
  void Hold();  // pauses between two pieces
  void GoOn();
  void Stop();  // returns at once
  bool WaitForEnd(std::chrono::milliseconds most) const;

 private:
  friend FileDownload DownloadFileMultiThreaded(TextView, TextView, int, DownloadProgress);
  struct State;
  std::shared_ptr<State> state_;
  Worker worker_;
};

// Returns at once. The file is there when it is whole; until then, and after a failure or a
// stop, the place is as it was before.
FileDownload DownloadFileMultiThreaded(TextView url, TextView file, int threads,
                                       DownloadProgress progress);

}  // namespace vantorel

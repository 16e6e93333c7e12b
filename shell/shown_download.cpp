/*
 * Runs a download for a waiting worker, passes its progress on as whole percents and returns true
 * only if it ends complete within 24 hours.
 */
#include "shell/shown_download.h"

#include "platform/segmented_download.h"

namespace vantorel {

bool DownloadShowing(TextView url, TextView file, int connections,
                     std::function<void(int percent)> show) {
  Answer<bool> arrived;
  struct Download {
    FileDownload running;
    ~Download() { running.Stop(); }  // when the waiting worker is asked to end
  } download{DownloadFileMultiThreaded(
      url, file, connections,
      [arrived, show = std::move(show), shown = 0](DownloadState state, int64_t total,
                                                   int64_t received) mutable {
        if (state != DownloadState::kRunning) return arrived.Give(state == DownloadState::kDone);
        // 512 of 2048 bytes give 25. An unknown total counts as 0, which equals the initial shown
        // and isn't reported.
        const int percent = total > 0 ? static_cast<int>(received * 100 / total) : 0;
        if (percent != shown) show(shown = percent);
      })};
  return arrived.Wait(std::chrono::hours(24)).value_or(false);
}

}  // namespace vantorel

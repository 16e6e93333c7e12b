// One file whose arrival a window shows.
#pragma once

#include <functional>

#include "toolkit/text.h"

namespace vantorel {

// For a worker: downloads the file in that many parts at a time and waits for its end.
// Without an end that is whole, the file's place stays as it was.
bool DownloadShowing(TextView url, TextView file, int connections,
                     std::function<void(int percent)> show);

}  // namespace vantorel

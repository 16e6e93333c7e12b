// The sites on which pictures can be searched by keyword. For workers.
#pragma once

#include "tools/download_run.h"

namespace vantorel {

// Each gives the pictures of one result page, counted from 1, with their titles as names. What
// could not be read goes to the run as a failure.
std::vector<PictureToSave> SearchBaiduPictures(DownloadRun& run, const Text& keyword, int page);
std::vector<PictureToSave> Search58picPictures(DownloadRun& run, const Text& keyword, int page);
std::vector<PictureToSave> SearchSogouPictures(DownloadRun& run, const Text& keyword, int page);

}  // namespace vantorel

// The sites on which pictures can be searched by keyword. For workers.
#pragma once

#include "tools/download_run.h"

namespace vantorel {

struct FoundPicture : PictureToSave {  // named by its title, else by its place
  Text title;                          // in full, without blanks; empty where the site names none
};

// Each gives the pictures of one result page, counted from 1. What
// could not be read goes to the run as a failure.
std::vector<FoundPicture> SearchBaiduPictures(DownloadRun& run, const Text& keyword, int page);
std::vector<FoundPicture> Search58picPictures(DownloadRun& run, const Text& keyword, int page);
std::vector<FoundPicture> SearchSogouPictures(DownloadRun& run, const Text& keyword, int page);

}  // namespace vantorel

// Saves one video, for batches and tools alike. It goes to disk as it arrives and gets its name
// when it is whole; one that did not arrive is no file. For workers.
#pragma once

#include "fetch/picture_saver.h"

namespace vantorel {

struct VideoToSave {
  Text address;
  Text folder;                     // ends in "\"; made when it is needed
  Text fileName;                   // with its extension; it is cleaned here
  FolderRecord* record = nullptr;  // as in SaveRules
  std::function<HttpRequest(const Text& address)> request;  // empty: a plain read
};

// Its state is kSaved, kAlreadyThere or kMissing.
SavedPicture SaveVideo(const VideoToSave& video, FileClaims& claims);

}  // namespace vantorel

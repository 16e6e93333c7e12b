// Saves the pictures of one kind of one item: named, fetched a few ahead, marked, shrunk and
// filtered, strictly in order. Every site and the extended naming of single sites go through
// here; what varies is in SaveRules.
//
// A picture that did not arrive (nothing, cut short, an error status, an error page) is no
// file and is not counted; its number stays free for the next run. One that an earlier run has
// saved is not fetched again, unless a filter leaves open which file it is.
#pragma once

#include <functional>
#include <vector>

#include "batch/file_claims.h"
#include "batch/item_progress.h"
#include "batch/picture_kinds.h"
#include "platform/http.h"

namespace vantorel {

struct PictureToSave {
  Text address;
  Text name;  // of the file, without number and extension; empty: only the number
};

struct SavedPicture {
  enum State {
    kSaved,
    kAlreadyThere,  // from an earlier run
    kDuplicate,     // of the picture that `path` names
    kTooSmall,
    kMissing,       // did not arrive
  } state = kMissing;
  Text address;
  Text path;          // of the file that shows this picture, else empty
  int position = 0;   // in the list that was given, from 1

  bool isNew() const { return state == kSaved; }
  bool isThere() const { return state <= kDuplicate; }
};

struct SaveRules {
  Kind kind = Kind::kMain;
  Text folder;         // ends in "\"
  Text watermarkText;  // middle part of the text watermark; the settings may replace it
  int watermarkNumber = 0;  // what replaces it; 0: the number of the picture

  // File name with its extension. `number` moves by `step` with each picture that stays, and
  // loses its fraction each time.
  std::function<Text(const PictureToSave& picture, int number)> fileName;
  int number = 1;
  double step = 1;

  // Departures of single sites.
  enum { kAfterMarks, kBeforeMarks, kBetweenMarks, kNever } shrink = kAfterMarks;
  enum { kWhatStays, kWhatArrived, kNothing } counts = kWhatStays;  // as new files
  bool movesProgress = true;
  bool duplicateTakesNumber = false;  // a repeated picture uses up its number
  bool sizeFilterAlone = false;      // the smallest size holds without the filter of repetitions
  bool everyPicture = false;         // nothing is filtered, nor only the first one saved
  bool textsToo = false;             // for styles and scripts
  bool namesGifs = false;            // a GIF is called ".gif", whatever its address says
  std::function<HttpRequest(const Text& address)> request;  // empty: a plain read
  std::function<void(const PictureToSave&, const Bytes& body)> arrived;  // before any other step
  std::function<void(const SavedPicture&)> saved;           // after each picture
};

class PictureSaver {
 public:
  PictureSaver(ItemProgress& progress, FileClaims& claims) : progress_(progress), claims_(claims) {}

  std::vector<SavedPicture> Save(const std::vector<PictureToSave>& pictures, SaveRules& rules);

 private:
  struct Kept {
    Text digest, path;
  };
  SavedPicture SaveOne(const PictureToSave& picture, SaveRules& rules, const Text& path,
                       const std::function<HttpReply()>& fetch, std::vector<Kept>& kept);

  ItemProgress& progress_;
  FileClaims& claims_;
};

// The bytes of a picture or video as they came, or nothing when it did not arrive.
// Only styles and scripts are texts.
Bytes MediaOf(const HttpReply& reply, bool textsToo = false);
// False when nothing did or it can't be written; both are counted, and the user is told.
bool StoreMedia(TextView path, const Bytes& media, ItemProgress& progress);
// Watermarks and width limit of a saved picture, as the settings want them for its kind.
void FinishPicture(TextView path, const SaveRules& rules);

}  // namespace vantorel

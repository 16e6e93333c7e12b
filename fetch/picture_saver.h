// Saves a list of pictures into one folder, for batches and tools alike: fetched a few ahead, then
// checked, marked, shrunk, filtered and named strictly in order. For workers.
//
// A picture that did not arrive (nothing, cut short, an error status, an error page) is no file;
// its number stays free for the next run. A file gets its name only when it is finished.
// What is named as a video (".flv", ".swf") is saved as video_saver.h tells.
#pragma once

#include <functional>
#include <vector>

#include "fetch/file_claims.h"
#include "fetch/folder_record.h"
#include "fetch/trouble.h"
#include "pictures/finishing.h"
#include "platform/http.h"
#include "platform/picture.h"

namespace vantorel {

struct PictureToSave {
  Text address;
  Text name;             // for SaveRules::fileName, which says what becomes of it
  bool isGuess = false;  // it may be none: a page's text names it, no element or value for pictures
};

struct SavedPicture {
  enum State {
    kSaved,
    kAlreadyThere,  // from an earlier run
    kDuplicate,     // of the picture that `path` names
    kTooSmall,
    kMissing,  // `trouble` says why
  } state = kMissing;
  Text address;
  Text path;         // of the file that shows this picture, else empty
  int position = 0;  // in the list that was given, from 1
  Trouble trouble = Trouble::kNone;
  // Behind Trouble::kMissing: TroubleOf the last reply; kNotRecognised when it was no such file,
  // kGone also when there is no such host.
  Trouble cause = Trouble::kNotRecognised;
  LeftAlone leftAlone = LeftAlone::kNot;  // by the watermarks and the width limit

  bool isNew() const { return state == kSaved; }
  bool isThere() const { return state <= kDuplicate; }
};

struct SaveRules {
  Text folder;  // ends in "\"; made when the first file is written

  // File name with its extension; it is cleaned here. After each picture that no filter takes away,
  // `step` is added to `number` and the fraction is dropped: with 1.5 the numbers are 1, 2, 3.
  std::function<Text(const PictureToSave& picture, int number)> fileName;
  int number = 1;
  double step = 1;

  // Of the item's own folder, in or below which `folder` lies. Pictures that it knows are not
  // fetched again, and the other files there are replaced. Without one no file is replaced.
  FolderRecord* record = nullptr;
  Text listName;  // tells this list from others that are saved into the same folder

  std::function<HttpRequest(const Text& address)> request;  // empty: a plain read
  int tries = 1;  // each asks once more for what the line has lost (second_try.h)
  int atOnce = 6;
  bool mustDecode = false;  // what can't be decoded did not arrive
  bool textsToo = false;    // for styles and scripts
  // A whole picture that the site has sent in place of the one that was asked for.
  std::function<bool(const PictureToSave&, const Bytes& body)> isStandIn;

  Finishing finishing;
  std::function<Finishing(const PictureToSave&)> finishingOf;  // where each picture has its own
  bool filtersRepeated = false;
  bool duplicateTakesNumber = false;  // a repeated picture uses up its number
  PictureSize smallest;               // what is narrower or lower goes
  bool onlyFirst = false;             // stop after the first that arrives
  bool namesGifs = false;             // a GIF is called ".gif", whatever its address says
  bool namesByBytes = false;  // the ending is that of the format: for addresses that have none

  std::function<void(const PictureToSave&, const Bytes& body)> arrived;  // before any other step
  std::function<void(const SavedPicture&)> saved;                        // after each picture
  std::function<bool()> goesOn;  // asked before each picture; false leaves the rest out
};

inline EarlierFiles EarlierFilesBy(const FolderRecord* record) {
  return record ? EarlierFiles::kOwn : EarlierFiles::kOthers;
}

// `rules.number` is that of the next picture afterwards.
std::vector<SavedPicture> SavePictures(const std::vector<PictureToSave>& pictures, SaveRules& rules,
                                       FileClaims& claims);

}  // namespace vantorel

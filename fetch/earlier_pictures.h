// Which pictures of a list an earlier run has saved in the item's own folder, and where. When a
// gallery has changed from a, b to new, a, b, the files of a and b move up by one name and only the
// new picture is fetched. When the watermarks have changed, all come anew and their old files go.
// It lives for one call of SavePictures, and knows nothing where the rules have no record.
#pragma once

#include <map>

#include "fetch/picture_saver.h"

namespace vantorel {

class EarlierPictures {
 public:
  EarlierPictures(const std::vector<PictureToSave>& pictures, const SaveRules& rules);

  // It looks as it should now and needn't be fetched. While the user's own mark is missing, what is
  // there can't be bettered.
  bool Has(const Text& address) const { return Known(address).isCurrent; }
  bool IsAt(const Text& address, const Text& path) const;
  // These are empty where it isn't there. The content is finished: marked and shrunk.
  Bytes Content(const Text& address) const;
  const Text& EarlierLook(const Text& address) const { return Known(address).look; }
  bool WasNamedGif(const Text& address) const { return Known(address).namedGif; }
  // The digest of the finished picture that this one repeated; it has no file then.
  Text RepeatedBy(const Text& address) const;

  // Keeps in memory what a later picture of the list still needs of that file, and tells whether it
  // may be replaced.
  EarlierFiles BeforeWriting(const Text& path);
  void AfterWriting(const Text& address, const Text& path, const Text& look);
  void NoteRepeat(const Text& address, const Text& digest);
  // Removes the old files of pictures that now stand under another name. Files of pictures that
  // are no longer listed stay: the site may not have them any more.
  void RemoveMoved(FileClaims& claims) const;

 private:
  struct Picture {
    Text look;
    std::vector<Text> files, others;  // that look so, or otherwise
    Bytes content;                    // once its last file has been replaced
    bool isCurrent = false, namedGif = false, moved = false;
  };

  void Know(const Text& address);
  const Picture& Known(const Text& address) const;

  const SaveRules& rules_;
  const Text look_;  // of pictures that come now
  const bool lacksOwnMark_;
  std::map<Text, Picture> pictures_;  // by address
  std::map<Text, Text> addresses_;    // by file
};

// Tells `rules.record` that the file is that picture and looks so (LookOf).
void NotePicture(const Text& address, const Text& path, const SaveRules& rules, const Text& look);

}  // namespace vantorel

// Which pictures of a list an earlier run has saved in the item's own folder, and where. When a
// gallery has changed from a, b to new, a, b, the files of a and b move up by one name and only the
// new picture is fetched. It lives for one call of SavePictures, and knows nothing where the rules
// have no record.
#pragma once

#include <map>

#include "fetch/picture_saver.h"

namespace vantorel {

class EarlierPictures {
 public:
  EarlierPictures(const std::vector<PictureToSave>& pictures, const SaveRules& rules);

  bool Has(const Text& address) const { return pictures_.contains(address); }
  bool IsAt(const Text& address, const Text& path) const;
  // For pictures that it has. The content is finished: marked and shrunk.
  bool WasNamedGif(const Text& address) const;
  Bytes Content(const Text& address) const;
  // How they were finished (StepsOf).
  const Text& steps() const { return steps_; }

  // Keeps in memory what a later picture of the list still needs of that file.
  void BeforeWriting(const Text& path);
  void AfterWriting(const Text& address, const Text& path, const Text& steps);
  // Removes the old files of pictures that now stand under another name. Files of pictures that
  // are no longer listed stay: the site may not have them any more.
  void RemoveMoved(FileClaims& claims) const;

 private:
  struct Picture {
    std::vector<Text> files;
    Bytes content;  // once its last file has been replaced
    bool namedGif = false, moved = false;
  };

  const SaveRules& rules_;
  const Text steps_;
  std::map<Text, Picture> pictures_;  // by address
  std::map<Text, Text> addresses_;    // by file
};

// Tells `rules.record` that the file is that picture, finished by these steps.
void NotePicture(const Text& address, const Text& path, const SaveRules& rules, const Text& steps);

}  // namespace vantorel

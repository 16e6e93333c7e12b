// The kinds of pictures of an item: which box asks for them, how their folder is named, and
// which width limit and watermarks hold for them.
#pragma once

#include "platform/picture.h"
#include "shell/options.h"

namespace vantorel {

enum class Kind { kMain, kSku, kDetail, kMobile, kOther, kReview };

struct PictureKind {
  const char* name;  // as the user knows it
  bool (*wanted)();
  const Option& folder;
  const char* status;               // shown when the kind begins
  const Option* limitOn = nullptr;  // none: never shrunk
  const Option* limit = nullptr;
  TextView textMark;  // keys of the watermark settings; none: never marked
  TextView pictureMark;
  bool filtered = false;  // by the filter of repeated pictures
};

const PictureKind& KindOf(Kind kind);

// What the settings ask of description pictures; 0 where they ask nothing.
PictureSize SmallestDetailPicture();

}  // namespace vantorel

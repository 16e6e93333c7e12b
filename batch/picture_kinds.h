// The kinds of pictures of an item: which box asks for them, how their folder is named, and
// which width limit and watermarks hold for them.
#pragma once

#include "platform/window.h"
#include "shell/options.h"

namespace vantorel {

enum class Kind { kMain, kSku, kDetail, kMobile, kOther, kReview };

struct PictureKind {
  const CheckBox& wanted;
  const Option& folder;
  const char* status;             // shown when the kind begins
  const Option* limitOn = nullptr;  // none: never shrunk
  const Option* limit = nullptr;
  const char* textMark = nullptr;  // keys of the watermark settings; none: never marked
  const char* pictureMark = nullptr;
  bool filtered = false;           // by the filter of repeated pictures
};

const PictureKind& KindOf(Kind kind);

// The folder that a kind's pictures go to: a subfolder, or the item's own folder where the user
// doesn't want to have them sorted. Some sites sort them without "智能分类保存" too.
Text KindFolder(TextView itemFolder, Kind kind, bool sortedAnyway = false);

}  // namespace vantorel

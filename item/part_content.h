// What a part of a page holds while scripts fill it: pictures and words of its own, or only signs
// that more is to come. Pure functions of its HTML; any thread.
#pragma once

#include <vector>

#include "toolkit/text.h"

namespace vantorel {

// The address that an <img> shows in the end. Empty for a placeholder ("s.gif") or a spinner
// ("loading.gif") that names no other picture.
Text RealPictureOf(TextView img);

struct PartContent {
  enum More {
    kNoSign,
    kMayCome,   // one placeholder, or a flat one: sellers use those as spacers too
    kIsComing,  // a spinner, "加载中…", or several placeholders
  };

  std::vector<Text> pictures;
  Text words;             // empty too where they are the site's own: "图文详情", "加载失败"
  bool hasFrame = false;  // a video, or a page in the page
  More more = kNoSign;
};
PartContent ContentOfPart(TextView html);
// Nothing but signs that more is to come: "商品介绍加载中…".
bool IsYetToCome(TextView html);

}  // namespace vantorel

// What the lists of Taobao, Tmall and Alimama have in common. Pure functions.
#pragma once

#include "collectors/link_cuts.h"
#include "toolkit/search.h"

namespace vantorel {

// Links that stand inside other links have their "=" and "&" escaped.
inline Text WithFieldsUnescaped(TextView page) {
  return Replace(Replace(page, "%3D", "=", Letters::kAnyCase), "%26", "&", Letters::kAnyCase);
}

// The items of that host, also where they stand in a script's string.
inline Links LinksAfterStem(TextView page, TextView itemStem) {
  return LinksOfIds("http://" + Text(itemStem), NumbersAfter(Remove(page, "\\"), itemStem));
}

// 12 where that element reads "1/12"; 0 for anything else, so that the user's range alone decides.
inline int PagesNamedBy(TextView page, TextView element) {
  return CountOf(After(ElementText(page, element), "/"));
}

}  // namespace vantorel

// Where an older item page lists its main pictures: in one of eleven layouts, or in the script of
// a 1688 page. Pure functions of the page as it came.
#pragma once

#include <vector>

#include "toolkit/text.h"

namespace vantorel {

// Stands in place of the ending of an address that is no picture of the item.
inline constexpr TextView kNoPicture = ".morwen";

struct MainPictureList {
  bool isThere = false;        // the page is in a known layout
  bool isEmpty = false;        // and the item has none
  std::vector<Text> pictures;  // full size, in page order, each once
};
MainPictureList MainPicturesOn(TextView page, TextView link);
// Those of a shop's home page or poster page, which is a list as a whole.
std::vector<Text> PosterPictures(TextView page);

}  // namespace vantorel

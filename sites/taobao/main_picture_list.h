// Where an item's page lists its main pictures. Pages come in eleven layouts; a page in none of
// them is searched whole. Pure functions of text.
#pragma once

#include <vector>

#include "toolkit/text.h"

namespace vantorel {

// Stands in place of the ending of an address that is no picture of the item.
inline constexpr TextView kNoPicture = ".morwen";

// The page is in one of the layouts.
bool ListsMainPictures(TextView page);
// The script block of a 1688 page that lists its pictures; other pages have none.
Text ImageListBlock(TextView page, TextView link);
// The full-size pictures in page order. The page has been through NormaliseMainPictureLists.
std::vector<Text> MainPictures(TextView page, TextView imageListBlock);

}  // namespace vantorel

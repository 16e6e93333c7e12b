// What Amazon's item pages say, in their older and their newer layouts. Pure functions; any thread.
#pragma once

#include <vector>

#include "toolkit/text.h"

namespace vantorel {

// "/dp/" or "/gp/product/": what stands in front of an item's id in addresses like this link.
TextView AmazonItemPath(TextView link);
Text AmazonItemId(TextView page, TextView itemPath);
// Now and then a page comes without all that stands below the order form, as the description.
bool LacksLowerHalf(TextView page);
Text AmazonTitle(TextView page, TextView host);

std::vector<Text> AmazonPictures(TextView page);  // each in the largest size that is named
Text AmazonMainVideo(TextView page);

// Each colour is an item of its own. Where an item has no colours, its sizes stand in.
struct AmazonColor {
  Text name;  // fit for a file; its position where the page has none
  Text id;
  Text swatch, largeSwatch;
  std::vector<Text> pictures;   // as far as this page tells them
  bool hasAllPictures = false;  // else the colour's own page has the rest
};
std::vector<AmazonColor> AmazonColors(TextView page, TextView itemPath);

Text AmazonFeatureList(TextView page);
// A description with pictures is reduced to them.
Text AmazonDescription(TextView page);

}  // namespace vantorel

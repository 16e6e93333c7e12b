// The rewrites that an item's page goes through, in the order in which the stages need them. Each
// holds for good: the stages that follow find the page as it was left. Pure functions of text.
#pragma once

#include "toolkit/text.h"

namespace vantorel {

// When the item begins: an address inside "url(...)" ends at a double quote like any other.
Text NormaliseStyleAddresses(TextView page);
// Main pictures, whether they are wanted or not: every address begins with "http:".
Text NormaliseMainPictureLists(TextView page);
// SKU pictures: the property that has pictures is called 颜色 on every page.
Text NormaliseSkuLabels(TextView page, TextView link);
// SKU pictures of pages that list them in a script; descriptions of all pages.
Text NormaliseItemPageColons(TextView page);

// Description: every page tells in the same words where it and its video are.
Text NormaliseDescriptionAddresses(TextView page);

}  // namespace vantorel

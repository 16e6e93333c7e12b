// From the text of the link box to the links that downloaders get, and the download history.
#pragma once

#include <vector>

#include "toolkit/text.h"

namespace vantorel {

// The lines that aren't empty. Thumbnail addresses of pictures become those of the pictures; old
// item addresses, coupons and review pages become items.
std::vector<Text> LinksIn(TextView box);
// A link as downloaders get it: without its title, beginning with "http://". The path of a data
// pack stays as it is.
Text NormaliseLink(TextView line);

// The lines of the box without the links that the download history holds.
Text DropAlreadyDownloaded(TextView box);
void AddToHistory(TextView line);

}  // namespace vantorel

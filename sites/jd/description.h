// Descriptions of JD's items, which Yihaodian shows as well. For workers.
#pragma once

#include "item/item_download.h"
#include "sites/jd/item_page.h"

namespace vantorel {

// Every picture as a plain <img> with a whole address, and no adverts for other goods. JD writes
// pictures as lazy ones, as backgrounds of empty blocks, whose style sheet is read here where it
// isn't in the text, or as a list of ready slices.
Text PlainJdDescription(ItemDownload& item, TextView html);
// Of such a description, in its order, each once.
std::vector<Text> JdDescriptionPictures(const DescriptionPage& description);

// Both come plain, and empty where there is none. That for phones stands in for the other.
Text ReadJdDescription(ItemDownload& item, const JdItem& facts);
Text ReadJdMobileDescription(ItemDownload& item, const JdItem& facts);

}  // namespace vantorel

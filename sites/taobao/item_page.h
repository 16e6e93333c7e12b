// Older pages say the same thing in several ways. Each routine here gives a copy that says it in
// one way, for the parsers named beside it; no stage changes the page for another. Pure functions
// of text.
#pragma once

#include "toolkit/text.h"

namespace vantorel {

// Scripts may write "\/" for "/". Only the readers of data_pages.h see a page without this.
Text WithPlainSlashes(TextView page);

// For the lists of main pictures and the video beside them: addresses begin with "http:", and one
// inside "url(...)" ends at a double quote like any other.
Text PageForPictureLists(TextView page);
// For the lists of SKU values: the property that has pictures is called 颜色.
Text PageForSkuLists(TextView page, TextView link);
// For description_sources.h and description_video.h: the same words tell where they are.
Text PageForDescription(TextView page);
// For pack_facts.h.
Text WithoutBlanksAtColons(TextView page);

}  // namespace vantorel

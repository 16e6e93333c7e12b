// The names of an item's folder, by the naming settings. Any thread.
#pragma once

#include "batch/batch_line.h"
#include "toolkit/dates.h"
#include "toolkit/text.h"

namespace vantorel {

// What a site's page says of the item.
struct ItemName {
  Text title;          // as the page has it
  Text id;
  Text articleNumber;  // 货号
  Text productCode;    // 商品编码

  // Departures of single sites.
  enum Shape {
    kTemplate,   // the user's naming template
    kTitle,      // the title
    kSiteAndId,  // siteWord + id + "_Vantorel"
  } shape = kTemplate;
  Text siteWord;
  TextView slash = "／";  // what a "/" in the title becomes
  bool plainTitle = false;  // the title alone where the template isn't used or gives no name
  bool inMarkerFolder = false;    // below the folder of the last marker line
  bool numberedInFolder = false;  // the position number counts from the last marker line
  bool plainPictureNames = false;  // the folder's name never goes into picture names
  bool marksWithoutTitle = false;  // text watermarks don't tell the title
  bool titleMayStayRaw = false;   // "数据包中的商品标题不格式化" holds for the folder too
  bool kindsSortedAnyway = false;  // kinds have folders without "智能分类保存" too
};

struct ItemFolderName {
  Text title;       // cleaned, at most 70 bytes
  Text inMarks;     // what text watermarks tell of the item
  Text idOrDate;    // the moment stands in for a missing id
  Text folder;      // one name, or marker folder + "\" + name; never empty
  Text fileSuffix;  // "_" + name where the title goes into picture names, else empty
};

// For sites that number their goods but don't always say it: "NA00007".
Text MadeUpArticleNumber(const BatchLine& line);

ItemFolderName NameItemFolder(const ItemName& item, const BatchLine& line, const DateTime& now);

}  // namespace vantorel

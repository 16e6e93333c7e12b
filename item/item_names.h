// The names of an item's folder, by the naming settings. Any thread.
#pragma once

#include <map>

#include "item/batch_line.h"
#include "item/picture_kinds.h"
#include "toolkit/dates.h"
#include "toolkit/text.h"

namespace vantorel {

enum class Layout {
  kSorted,  // a folder for the item; with "智能分类保存" one in it for each kind of picture
  kSortedByBox,   // the same, also where the settings want no folders for the kinds
  kAlwaysSorted,  // the kinds have their folders without "智能分类保存" too
  kFlat,       // without "智能分类保存" the item has no folder: its files lie in the batch's
  kOneFolder,  // the kinds never have folders
};

// What a site's page says of the item, and the names that the site makes of it.
struct ItemName {
  Text title;  // as the page has it
  Text id;
  Text articleNumber;  // 货号
  Text productCode;    // 商品编码

  Layout layout = Layout::kSorted;
  std::map<Kind, Text> kindFolders;  // names that hold in place of the user's
  TextView slash = "／";             // what a "/" in the title becomes

  // In these names {title} is the cleaned title, {id} the id or else the moment, {idOrTitle} the
  // id, else the title, else the moment, and {folder} the name that the folder got; {template} is
  // the same where the user's template gave it, else nothing.
  Text folder;                                  // empty: by the user's naming template
  Text plainName = "{idOrTitle}_Vantorel";      // in its place without "显示宝贝标题"
  Text fallbackName = "{id}_Vantorel_{title}";  // where these give nothing
  Text pictureSuffix = "_{template}";           // where the user wants the title in picture names
  Text shortcut = "{title}";

  // The head of the record file.
  Text recordTitle;  // empty: the cleaned title
  Text belowLink;    // whole lines; "\r\n" is an empty one

  bool inMarkerFolder = false;    // below the folder of the last marker line
  bool numberedInFolder = false;  // the position number counts from the last marker line
  bool titleMayStayRaw = false;  // "数据包中的商品标题不格式化" holds for the folder too
};

// For the sites whose folders bear the title alone, whatever the naming settings say.
inline ItemName NamedByTitle(Text title) {
  return {.title = std::move(title), .slash = "-", .folder = "{title}"};
}

struct ItemFolderName {
  Text title;       // cleaned, as CleanTitleForFileName does it
  Text idOrDate;    // the moment stands in for a missing id
  Text folder;      // one name, or marker folder + "\" + name; never empty
  Text fileSuffix;  // behind the numbers of pictures
  Text shortcut;    // never empty
};

// For sites that number their goods but don't always say it: "NA00007".
Text MadeUpArticleNumber(const BatchLine& line);
Text MadeUpId(const BatchLine& line);  // "0007"
// With the numbers that are made up for another line, where it has those of this one.
ItemName AsOnLine(ItemName item, const BatchLine& line, const BatchLine& other);
// For sites without article numbers: "NA" and at most so many of the id's last characters.
Text ArticleNumberOfId(TextView id, size_t characters);
// For the many sites whose article number and product code are both ArticleNumberOfId(id, 6).
ItemName NumberedById(Text title, Text id);

ItemFolderName NameItemFolder(const ItemName& item, const BatchLine& line, const DateTime& now);

}  // namespace vantorel

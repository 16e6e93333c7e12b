// What the page of a JD item tells. There are three layouts: the desktop page as it is sent, with
// its script "pageConfig"; today's desktop page as a browser writes it down; and the page for
// phones, whose data stand in "_itemOnly" and "_itemInfo".
#pragma once

#include "fetch/page_reader.h"
#include "fetch/picture_saver.h"

namespace vantorel {

inline constexpr TextView kJdColourPanel = "specification-panel";  // an id

// Each is empty where the page doesn't tell it. Pictures are in full size.
struct JdItem {
  Text id, title, shop, price, articleNumber;
  std::vector<Text> mainPictures;
  std::vector<PictureToSave> skuPictures;
  bool leavesColoursToScript = false;  // it has choices, but their panel is still empty
  Text descriptionAddress;             // of its interface
  Text descriptionHtml;                // where it stands in the page
  Text mobileDescriptionId;            // "d123"
  Text mainVideoId, descriptionVideoId;
  Text mainVideo;  // where the page names the file
};

// Pure functions of text.
JdItem JdItemOn(TextView page);
bool HoldsJdItem(const Text& page);
Text JdItemIdOf(TextView link);

// For workers. Pages and replies come in GBK or in UTF-8.
Text JdDesktopLink(TextView id);
Page ReadJdDesktopPage(const Text& link);
Page ReadJdMobilePage(TextView id);
// One read of an interface, as the item's page would make it.
Page AskJd(const Text& address, TextView itemId);

}  // namespace vantorel

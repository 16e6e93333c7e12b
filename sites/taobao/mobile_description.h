// What phones show of an item, as Tmall's page for them and Taobao's interface tell it. Pure
// functions of text.
//
// A description for phones is written as in a data pack: "<img size=750x1000>http://...</img>" for
// a picture, "<txt>...</txt>" for a text.
#pragma once

#include "toolkit/text.h"

namespace vantorel {

// Begins what the page for phones tells of the description.
inline constexpr TextView kMobileBlock = "mdv-cfg='[{";

Text MobileDescriptionOnPage(TextView page);
// Where pages without such blocks have it. Empty when they tell no address.
Text MobileDescriptionAddress(TextView page);
Text MobileDescriptionInDocument(TextView document);
Text MobileDescriptionInReply(TextView reply);  // of the interface

// The sign of the interface's reply, with a description or without.
bool IsMobileDescriptionReply(const Text& reply);

}  // namespace vantorel

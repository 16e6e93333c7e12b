// Where an item's description is: in documents of its own, to which pages lead in five ways, and
// on the page itself. Pure functions of text. The page has been through
// NormaliseDescriptionAddresses.
#pragma once

#include "toolkit/text.h"

namespace vantorel {

// The documents' addresses; each is empty when the page doesn't lead to one in that way.
Text ScriptDescription(TextView page);
Text AliExpressDescription(TextView page);
Text TmallDescription(TextView page);
Text ShopPartsDescription(TextView page);  // what the shop shows beside that of Tmall
Text OldDescription(TextView page);
Text OfferDescription(TextView page);

// What the shop has put into the page, or nothing. From the page as it came.
Text CustomCode(TextView page);

// The description that the document of ShopPartsDescription holds among other things.
Text ShopParts(TextView document);
// The HTML of a description, taken out of the script that may hold it, with whole addresses.
Text DescriptionHtml(TextView document);

}  // namespace vantorel

// Where an item's description is: in documents of its own, to which pages lead in five ways, and
// on the page itself. Pure functions of text. The page is an older one that has been
// through PageForDescription.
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

// It stands there empty: {"descUrl":""}. Of any page of these sites.
bool SaysNoDescription(TextView page);

// What the shop has put into the page, or nothing. From the page as it came.
Text CustomCode(TextView page);

// The signs of those documents. `var desc='';` is the description of a seller who wrote none.
bool IsDescription(const Text& document);
bool IsAliExpressDescription(const Text& document);  // newer ones have no wrapper
bool IsShopParts(const Text& document);

// The description that the document of ShopPartsDescription holds among other things.
Text ShopParts(TextView document);
// The text in a script that does nothing but hold it; any other document as it is.
Text TextOfScript(TextView document);
// That text as the HTML of a description, with whole addresses.
Text DescriptionHtml(TextView document);

}  // namespace vantorel

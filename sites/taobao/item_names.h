// What an item is called: by its link and by its page. Pure functions of text.
#pragma once

#include "toolkit/text.h"

namespace vantorel {

// The number of the item; empty when the link tells none.
Text ItemIdOf(TextView link);
// It names one item, and no shop's home page or poster page.
bool IsItemLink(TextView link);
bool IsOfUnknownShop(TextView link);  // of none that this program knows
bool IsShareLink(TextView link);      // a short one, as phones pass them on

// What a page gives as 货号, fit for file names.
Text AsItemNumber(TextView found);

// Of the page as it came; each is empty when that tells none.
Text ItemTitleOn(TextView page);  // without what the site adds
Text ShopNameOn(TextView page);
Text ItemNumberOn(TextView page);  // 货号, else 型号
Text SellerNameOn(TextView page);  // that the seller logs in with
Text SellerIdOn(TextView page);

}  // namespace vantorel

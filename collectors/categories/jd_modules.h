// A JD shop's pages are made of modules, which a service hands out one by one. The address of a
// module is a template whose places "morwen1&", "morwen2&", ... are filled from the page.
#pragma once

#include "fetch/page_reader.h"

namespace vantorel {

// With the user key of this installation as its only cookie. For workers.
Reading JdReading();

// The service's reply with a module, be it a list, a menu or a banner: a piece of HTML, within
// JSON or bare, but never a whole page.
bool IsJdModule(const Text& reply);

// Puts the value where "morwen7&" stands, for place 7.
Text FillPlace(TextView address, int place, TextView value);
// The value is what stands in the module behind the key, in JSON or as an attribute. A module
// without the key leaves the address as it is.
Text FillPlaceFrom(TextView address, int place, TextView module, TextView key);
// The places that every module's address takes from the module itself: 1 to 6, and 13.
Text FillModulePlaces(TextView address, TextView module);

Text JdVenderId(TextView page);

}  // namespace vantorel

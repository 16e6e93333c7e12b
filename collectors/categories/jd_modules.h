// A JD shop's pages are made of modules, which a service hands out one by one. The address of a
// module is a template whose places "morwen1&", "morwen2&", ... are filled from the page.
#pragma once

#include "fetch/page_reader.h"

namespace vantorel {

// With the user key of this installation as its only cookie. For workers.
Reading JdReading();

Text FillPlace(TextView address, int place, TextView value);
// With what stands between the key and the next quote. Without the key the place stays.
Text FillPlaceFrom(TextView address, int place, TextView module, TextView key);
// The places that every module's address takes from the module itself: 1 to 6, and 13.
Text FillModulePlaces(TextView address, TextView module);

Text JdVenderId(TextView page);

}  // namespace vantorel

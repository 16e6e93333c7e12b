// The values of an item's sale property that has pictures, mostly its colours. Pages list them in
// eight layouts. Pure functions of text; the page has been through NormaliseSkuLabels.
#pragma once

#include <vector>

#include "toolkit/text.h"

namespace vantorel {

struct SkuValue {
  Text id;    // "1627207:28320", property and value; empty where the page doesn't tell it
  Text name;  // cleaned for file names; may be empty
  Text nameOnPage;
  Text address;  // of the full-size picture
};

// In page order, without those that have no picture.
std::vector<SkuValue> SkuValues(TextView page, TextView link);
// The other half of each combination that the page tells of that value, a size for example.
std::vector<Text> SizesBeside(TextView page, TextView nameOnPage);

// What the seller calls the values, by their ids. Taobao's pages have it. A double quote in a name
// was a closing bracket.
struct NamedValue {
  Text id, name;
};
std::vector<NamedValue> NamedValues(TextView page);
// The full-size picture among the addresses beside a value's name, or nothing. `large` tells which
// one it is, from 0, where a value has several.
Text PictureOfValue(TextView html, size_t large = 0);

}  // namespace vantorel

// Cuts that the lists of many sites need. Pure functions.
#pragma once

#include "collectors/link_run.h"

namespace vantorel {

// front + id + back for each. An id that is empty or holds more than letters, digits, "-" and "_"
// gives no link: the marker has met something else, such as "{sku}" in a script's template.
Links LinksOfIds(TextView front, const std::vector<Text>& ids, TextView back = {});
// The numbers behind that key in JSON, bare or in a page's script: 7 for `"id": 7` and "id":"7".
std::vector<Text> NumbersOfKey(TextView text, TextView key);
// The first of them; 0 without one, and at most what a count of pages or items can be.
int CountOfKey(TextView text, TextView key);
// The digits that follow each marker.
std::vector<Text> NumbersAfter(TextView page, TextView marker);
// The number that the text begins with, kept within what a count of pages or items can be.
int CountOf(TextView text);

// The text of the first element whose last attribute ends with that name, however the page quotes
// it: <b class="name">, <b class=name>, and with backslashes as inside a script.
Text ElementText(TextView page, TextView name);
// 12 where that element reads "1/12"; at least 1.
int PageTotal(TextView page, TextView name);

}  // namespace vantorel

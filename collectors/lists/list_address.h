// The fields of a list's address, which readers take out and put in to turn its pages. Names are
// compared whole and in any letter case. FieldOf (toolkit/web_text.h) reads one. Pure functions.
#pragma once

#include "toolkit/text.h"

namespace vantorel {

// Without those fields and its "#…": a field that is added behind that would not reach the site.
Text WithoutFields(TextView address, std::initializer_list<TextView> names);
// With "name=value" at its end, behind "?" or "&" as the address needs.
Text WithField(TextView address, TextView field);

// A link that begins with "/" or "//", completed from the address of its page.
Text LinkOnPage(TextView link, TextView address);

// The page of its list that a typed address shows; 0 where it doesn't say.
int PageShownBy(TextView address);

}  // namespace vantorel

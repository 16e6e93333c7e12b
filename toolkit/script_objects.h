// Lists and objects in a page's script that Json can't read as a whole, because some of their
// values are expressions:
//   { width: '1174' * 1, seen: new Set([]), cdn_url: decode('http://a.com/1'), cover: { … } }
// They are only taken apart, at the commas and brackets outside their strings and comments. What
// comes back is a view into the text that was given. Pure functions; any thread.
#pragma once

#include <vector>

#include "toolkit/text.h"

namespace vantorel {

// The entries of the list that the text begins with, or the members of such an object, each as it
// is written. None when its bracket is never closed.
std::vector<TextView> EntriesOf(TextView list);

// The value of the object's own member as it is written, never that of an object within. The key
// may stand in either kind of quotes or in none.
TextView MemberOf(TextView object, TextView key);
// The first string in that value, without its escapes.
Text StringOf(TextView object, TextView key);

// The objects at any depth of a script that have a member with that key, in the order of their
// ends. Of two that hold one another, only the inner one.
std::vector<TextView> ObjectsWith(TextView script, TextView key);

}  // namespace vantorel

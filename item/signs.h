// Signs (fetch/replies.h) for the further documents of items, where one word doesn't do. Pure
// functions; any thread.
#pragma once

#include <vector>

#include "fetch/replies.h"

namespace vantorel {

// AnyOf({"jianjie(", IsFragmentWithPictures})
Sign AnyOf(std::vector<Sign> signs);

// As IsBareMarkup, for sites whose descriptions are never pages of their own: there a page with a
// title or words and a picture or two is a notice with its logo, whatever it says.
bool IsFragment(const Text& reply);
// The same with a picture in it. Where descriptions come in a wrapper, as var desc='…', only its
// pictures tell one without the wrapper from "<p>请明天再来</p>".
bool IsFragmentWithPictures(const Text& reply);

// JSON with no code, flag or message of an error, as "[]" or {"code":0,"data":{}}. For interfaces
// that leave their key out when they have nothing to list.
bool IsDataWithoutError(const Text& reply);
// JSON that names a picture, whatever its keys and codes are.
bool ListsPictures(const Text& reply);

// JSON or a call, as show("<p>…</p>"), that begins and never ends. It may bear its sign all the
// same, and a reply without a stated length arrives as whole wherever it breaks off.
bool IsCutOff(const Text& reply);

}  // namespace vantorel

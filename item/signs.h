// Signs (fetch/replies.h) for the further documents of items, where one word doesn't do. Pure
// functions; any thread.
#pragma once

#include <vector>

#include "fetch/json_replies.h"
#include "fetch/replies.h"

namespace vantorel {

// AnyOf({"jianjie(", IsFragmentWithPictures})
Sign AnyOf(std::vector<Sign> signs);

// Markup that is no page of its own, with a picture in it. Where descriptions come in a wrapper, as
// var desc='…', only its pictures tell one without the wrapper from "<p>请明天再来</p>".
bool IsFragmentWithPictures(const Text& reply);

// JSON that names a picture, whatever its keys and codes are.
bool ListsPictures(const Text& reply);

}  // namespace vantorel

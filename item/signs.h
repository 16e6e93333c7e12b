// Signs (fetch/replies.h) for the further documents of items, where one word doesn't do. Pure
// functions; any thread.
#pragma once

#include <vector>

#include "fetch/replies.h"

namespace vantorel {

// AnyOf({"jianjie(", IsBareMarkup})
Sign AnyOf(std::vector<Sign> signs);

// JSON with no code, flag or message of an error, as "[]" or {"code":0,"data":{}}. For interfaces
// that leave their key out when they have nothing to list.
bool IsDataWithoutError(const Text& reply);
// JSON that names a picture, whatever its keys and codes are.
bool ListsPictures(const Text& reply);

}  // namespace vantorel

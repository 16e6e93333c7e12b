// Reading a site's pages: the one routine that waits for a marker word.
#pragma once

#include <functional>

#include "toolkit/text.h"

namespace vantorel {

enum class Encoding { kUtf8, kGbk };

Text ConvertPage(const Bytes& body, Encoding encoding);
// One plain read. Empty when nothing came.
Text ReadPlain(TextView url, Encoding encoding = Encoding::kUtf8);

// Reads until the page holds the marker word. Tries are bounded, the pauses between them grow,
// and it ends when the user stops the batch. Hands back the last page that came, with or
// without the marker.
Text ReadUntil(TextView marker, const std::function<Text()>& read, int tries = 5);

}  // namespace vantorel

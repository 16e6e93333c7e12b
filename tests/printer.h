// Makes GoogleTest print GBK texts as readable Chinese. Every test includes it by itself.
#pragma once

#include <iosfwd>

#include "toolkit/text.h"

namespace vantorel {

void PrintGbkReadable();
void PrintTo(const Text& text, std::ostream* out);  // not as a list of characters

}  // namespace vantorel

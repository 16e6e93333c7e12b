// Where an <img> keeps its picture. Pages that load pictures late keep the address in an attribute
// of their own, and a placeholder in "src". Pure functions; any thread.
#pragma once

#include <optional>
#include <vector>

#include "toolkit/text.h"

namespace vantorel {

struct ImgSource {
  Text name, value;         // of the attribute
  size_t at = 0, size = 0;  // of the value in its tag, with the quotes
  bool mayBeOther = false;  // no usual place of it: "data-big"

  bool IsWhole() const;
};

// That of the picture which is shown in the end. Nothing where a script has yet to fill it in, or
// where the picture stands in the page or on the seller's disk.
std::optional<ImgSource> RealSourceOf(TextView tag);
// The tag shows that address only until its real picture is loaded.
bool IsPlaceholderIn(TextView tag, const Text& address);

}  // namespace vantorel

// Pictures on which a watermark or a width limit was wanted and could not be had.
#pragma once

#include "toolkit/text.h"

namespace vantorel {

// Why a picture has stayed as it came though a step would have changed it.
enum class LeftAlone {
  kNot,
  kMoving,      // a single frame would be left of it
  kTooLarge,    // to be decoded, or to be stored as a JPEG
  kUnreadable,  // HEIC, AVIF, SVG
};

// What is said behind a number of them: "张动图保持原样". Nothing for kNot.
TextView WordsFor(LeftAlone why);

}  // namespace vantorel

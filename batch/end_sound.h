#pragma once

#include "toolkit/text.h"

namespace vantorel {

// The sound at the end of a batch, as a WAVE file: three soft bell notes.
const Bytes& EndSound();

}  // namespace vantorel

// Markup of a seller, made fit for a page that the user opens from disk. Pure; any thread.
#pragma once

#include "toolkit/text.h"

namespace vantorel {

// Without script elements, frames, plug-ins, event attributes, "javascript:" addresses and
// refreshes, in any spelling that a browser takes. All else stays as it was written, but a "<"
// inside a tag becomes "&lt;".
Text WithoutScripts(TextView html);

}  // namespace vantorel

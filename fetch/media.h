// Telling what has arrived from what sites send in its place, and the names that it may have on
// disk. Pure functions; any thread.
#pragma once

#include "toolkit/text.h"

namespace vantorel {

// Of a picture format, and reaching that format's end. Nothing is decoded.
bool IsWholePicture(const Bytes& body);
// Not the page that a site sends where such a file has gone.
bool IsStyleOrScript(const Bytes& body);

// SafeName for a file that must have a name and keep its ending.
Text MediaFileName(TextView name);

}  // namespace vantorel

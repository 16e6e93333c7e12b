// Packages from outside: whose they are, and what is in them. Any thread.
#pragma once

#include "toolkit/text.h"

namespace vantorel {

// True when the Ed25519 signature of the data was made with the key that belongs to this
// public key (PEM).
bool SignatureFits(const Bytes& data, const Bytes& signature, TextView publicKey);

// Unpacks a ZIP file into the folder, over what is there. False when something could not be
// read or written; an entry that would leave the folder has nothing unpacked at all.
bool UnpackZip(TextView zipFile, TextView folder);

}  // namespace vantorel

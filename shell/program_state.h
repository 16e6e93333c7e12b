// Program-wide values that the shell sets or empties and that batches and tools use.
// Options are in options.h.
#pragma once

#include "platform/shared.h"

namespace vantorel {

inline constexpr TextView kProgramVersion = "2.0.2.2";

inline SharedText g_clientId;       // names this installation to the relay service
inline SharedText g_latestVersion;  // as the update service announced it; empty: no answer

inline SharedText g_loginWantedAt;  // the page for which a login was last asked for

inline SharedText g_csvPackText;  // rows of the batch's combined data pack, newest first
inline SharedText g_recordTable;  // the batch's record table

}  // namespace vantorel

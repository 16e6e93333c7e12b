// A description as a page that the user opens from disk. Pure; any thread.
#pragma once

#include "item/description.h"
#include "toolkit/scripts.h"

namespace vantorel {

// With this line the browser itself refuses a script that WithoutScripts has overlooked.
inline constexpr TextView kPolicyLine =
    "<meta http-equiv=\"Content-Security-Policy\" "
    "content=\"script-src 'none'; object-src 'none'; frame-src 'none'\">\r\n";

// Like PageFile, but the page runs no script.
inline Text LocalPageFile(TextView html) { return PageFile(kPolicyLine + WithoutScripts(html)); }

}  // namespace vantorel

// What all waits for a page have in common: they are counted in looks at it, so that a busy machine
// gives the page more time. What was asked for has come once some of it is there, and stands once
// the page has been quiet.
#pragma once

#include <chrono>

namespace vantorel {

inline constexpr std::chrono::milliseconds kLook{100};
inline constexpr int kQuiet = 15;      // without anything new: what is looked for stands
inline constexpr int kLongQuiet = 50;  // the same where more may be on its way

}  // namespace vantorel

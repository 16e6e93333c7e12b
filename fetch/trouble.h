// Why something that the user asked for is not on disk, in the cases that he can tell apart and do
// something about. Batches and tools say it in the same words.
#pragma once

#include "toolkit/text.h"

namespace vantorel {

enum class Trouble {
  kNone,
  kNoConnection,   // no reply, one that broke off, or a server that is out of order
  kGone,           // the site says that there is no such page
  kLoginNeeded,    // or a check that only a person can pass
  kNotOpen,        // the owner shows it to himself or his friends, or has set a password
  kBusy,           // a notice came in place of what was asked for: "系统繁忙"
  kNotRecognised,  // a page came, but nothing that was looked for is on it
  kMissing,        // some pictures, videos or documents did not arrive
  kCannotWrite,
  kTimeOver,    // nobody answered in the browser, or its page never came
  kNotOffered,  // the site gives it to its own scripts only by now
};

struct HttpReply;
// Judged by the status and by whether the reply came to its end. The body is not looked at.
Trouble TroubleOf(const HttpReply& reply);

// A few words without a full stop: "网络连接失败". They name the way out where the user has one.
Text TroubleText(Trouble trouble);

}  // namespace vantorel

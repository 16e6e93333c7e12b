// The sweep: no loss is told as success. Each document that a fixture of sites/, collectors/ or
// albums/ reads is in turn refused in six ways. Each time the same pictures, videos, links and
// rows must come as without the fault, or the user must be told: a batch keeps the link in its
// box, a tool shows a reason. A new fixture takes part by itself.
//
//   ./test sweep
//   build-test/tests/sweep_tests --gtest_filter='*/sites_daling'
//
// tests/sweep/sweep_test.cpp compares, and lists the exceptions. Each trial is a process of its own
// (tests/sweep/trial.cpp). This file is what the two say to each other.
#pragma once

#include "platform/http.h"
#include "tests/support/batch/made_up_web.h"

namespace vantorel {

// The trial's orders are variables of its environment. Without a document nothing is refused.
inline constexpr char kTrialFolder[] = "TRIAL_FOLDER", kTrialFixture[] = "TRIAL_FIXTURE",
                      kTrialDocument[] = "TRIAL_DOCUMENT", kTrialRefusal[] = "TRIAL_REFUSAL",
                      kTrialReport[] = "TRIAL_REPORT";

// Its report is a file whose lines begin with these words:
//   read 3 http://a.com/desc    the document of that number was asked for
//   rest 7                      a run has ended; the lines that follow tell how
//   got http://a.com/1.jpg      a file's source, a link in a box, or "row 2"
//   complaint 网络连接失败       a line of a tool's window or message box
//   kept                        the batch has kept the link whose document was refused

inline constexpr TextView kNoticeLogo = "http://img.notices.com/logo.png";

struct Refusal {
  const char* name;
  HttpReply reply;
};
inline std::vector<Refusal> Refusals() {
  return {{"no reply", {}},
          {"status 503", PageReply("<h1>Service Unavailable</h1>", 503)},
          // In words that the program doesn't know: a reply must be known by what it should be.
          {"a notice", PageReply("<html><head><title>温馨提示</title></head><body><img src=\"" +
                                 Text(kNoticeLogo) + "\"><p>人太多了，请等一等</p></body></html>")},
          {"an error in JSON", PageReply(R"({"success":false,"code":500,"msg":"no","data":null})")},
          {"an empty body", PageReply("")},
          {"a login script",
           PageReply("<script>location.href='https://passport.shop.com/login'</script>")}};
}

}  // namespace vantorel

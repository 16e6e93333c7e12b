// The sweep: no loss is told as success, and no whole item as failed. Each document that a fixture
// of sites/, collectors/ or albums/ reads is in turn refused in seven ways. Each time the same
// pictures, videos, links and rows must come as without the fault, or the user must be told: a
// batch keeps the link in its box or remarks on what it lacks, a tool shows a reason. A document
// that a batch reads only for tables, data packs or the phone description must leave the link as it
// was. A new fixture takes part by itself.
//
//   ./test sweep
//   build-test/tests/sweep_tests --gtest_filter='*/sites_daling'
//
// tests/sweep/sweep_test.cpp compares, and lists the exceptions. The trials of a fixture share a
// process (tests/sweep/trial.cpp); one that seems to fail is tried again in a process of its own.
// This file is what the two say to each other.
#pragma once

#include "platform/http.h"
#include "tests/support/batch/made_up_web.h"

namespace vantorel {

// Where the fixture is, what to do and where to report are variables of the environment.
inline constexpr char kTrialFolder[] = "TRIAL_FOLDER", kTrialFixture[] = "TRIAL_FIXTURE",
                      kTrialOrders[] = "TRIAL_ORDERS", kTrialReport[] = "TRIAL_REPORT";

// The orders are a file with a line for each trial: "3 0" refuses document 3 in the first way.
inline constexpr TextView kRefuseNothing = "none";
// The same, with the settings for tables, data packs and phone descriptions off.
inline constexpr TextView kPicturesOnly = "pictures";

// The report is a file whose lines begin with these words:
//   trial 3 0                   what follows is about that order
//   end                         the trial has come to its end
//   read 3 http://a.com/desc    the document of that number was asked for
//   rest 7                      a run has ended; the lines that follow tell how
//   got http://a.com/1.jpg      a file's source, a link in a box, or "row 2"
//   complaint 网络连接失败       a line of a tool's window or message box
//   kept                        the batch has kept the link whose document was refused
//   left http://a.com/item/7    it stands in the link box
//   remark 缺少手机详情          what the batch says that whole items lack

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
          {"an error with an empty list", PageReply(R"({"ret":["FAIL_SYS_BUSY"],"data":[]})")},
          {"an empty body", PageReply("")},
          {"a login script",
           PageReply("<script>location.href='https://passport.shop.com/login'</script>")}};
}

}  // namespace vantorel

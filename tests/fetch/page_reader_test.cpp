#include "fetch/page_reader.h"

#include <gtest/gtest.h>

#include "platform/worker.h"
#include "tests/support/test_server.h"
#include "toolkit/encoding.h"
#include "toolkit/gzip.h"

namespace vantorel {
namespace {

Text Packed(TextView page) { return GzipCodec::Compress(BytesOfText(page)).raw(); }

TEST(PageReader, APageComesWholeOrWithTheReasonWhyNot) {
  const Text zero(1, '\0'), utf8 = GbkToUtf8("裙子").raw(), huge(kLargestBody + 1, ' ');
  const struct {
    const char* what;
    TestReply reply;
    Text text;
    Trouble trouble = Trouble::kNone;
  } cases[] = {
      {"zero in UTF-8", {.body = "a" + zero + utf8}, "a裙子"},
      {"zero in GBK", {.body = "a" + zero + "裙子"}, "a裙子"},
      {"packed without saying so", {.body = Packed(utf8)}, "裙子"},
      {"cut", {.body = "whole", .end = TestReply::kCut, .endAfter = 2}, "", Trouble::kNoConnection},
      {"gone", {.status = 404, .body = "page"}, "", Trouble::kGone},
      {"refused", {.status = 403, .body = "page"}, "", Trouble::kLoginNeeded},
      {"bomb", {.body = huge, .gzip = true}, "", Trouble::kNotRecognised},
      {"cut without a length",
       {.body = "<BODY>half", .end = TestReply::kNoLength},
       "",
       Trouble::kNoConnection},
      {"whole without a length",
       {.body = "<body></BODY>", .end = TestReply::kNoLength},
       "<body></BODY>"},
      {"no page, and no length", {.body = "{}", .end = TestReply::kNoLength}, "{}"},
      {"without end tags, but with a length", {.body = "<body>all"}, "<body>all"},
      {"bomb without saying so", {.body = Packed(huge)}, "", Trouble::kNotRecognised}};
  TestServer server;
  for (const auto& [what, reply, text, trouble] : cases) {
    server.On("/", reply);
    const Page page = ReadOnce(server.Url("/"), {.encoding = Encoding::kDetected});
    EXPECT_EQ(page.text.substr(0, 99), text) << what;
    EXPECT_EQ(page.trouble, trouble) << what;
  }
}

TEST(PageReader, TriesAgainUnlessThePageIsGoneOrRefusedOrTheJobWindsDown) {
  const struct {
    int status;
    bool windsDown;
    size_t requests;
  } cases[] = {{200, false, 2}, {429, false, 2}, {403, false, 1}, {404, false, 1}, {200, true, 1}};
  for (const auto& [status, windsDown, requests] : cases) {
    TestServer server;
    server.On("/", {.status = status, .body = "busy"});
    std::stop_source stop;
    if (windsDown) stop.request_stop();
    const WindsDownWith wish(stop.get_token());
    EXPECT_TRUE(ReadUntil("</title>", server.Url("/"), {.tries = 2}).failed());
    EXPECT_EQ(server.requests().size(), requests) << status;
  }
}

}  // namespace
}  // namespace vantorel

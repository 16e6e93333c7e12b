#include "platform/segmented_download.h"

#include <gmock/gmock.h>

#include <atomic>
#include <thread>

#include "platform/disk.h"
#include "tests/support/test_folder.h"
#include "tests/support/test_server.h"
#include "toolkit/search.h"

namespace vantorel {
namespace {

using namespace std::chrono_literals;

// 3.5 MiB in which no two places are alike.
const Bytes& LargeFile() {
  static const Bytes file = [] {
    Text content;
    while (content.size() < 3'670'016) content += NumberText(content.size()) + " ";
    content.resize(3'670'016);
    return BytesOfText(content);
  }();
  return file;
}

TestReply PartOf(const TestRequest& request) {
  const Text range = After(request.Header("Range"), "=");
  const size_t first = size_t(IntegerOf(range)), size = LargeFile().size();
  const size_t last = std::min(size_t(IntegerOf(After(range, "-"))), size - 1);
  return {.status = 206,
          .headers = {"Content-Range: bytes " + NumberText(first) + "-" + NumberText(last) + "/" +
                      NumberText(size)},
          .body = Text(LargeFile().raw().substr(first, last - first + 1))};
}

struct Outcome {
  std::vector<DownloadState> ends;
  int64_t total = 0, received = 0;

  DownloadProgress Listen() {
    return [this](DownloadState state, int64_t all, int64_t now) {
      EXPECT_TRUE(ends.empty()) << "told something after the end";
      EXPECT_GE(now, received);
      total = all, received = now;
      if (state != DownloadState::kRunning) ends.push_back(state);
    };
  }
};

TEST(SegmentedDownload, PutsTheFileTogetherWhateverTheServerCanDo) {
  TestServer server;
  const Text all(LargeFile().raw());
  server.On("/parts", PartOf);
  server.On("/whole", {.body = all});
  server.On("/unmeasured", {.body = all, .end = TestReply::kNoLength});
  for (const char* target : {"/parts", "/whole", "/unmeasured"}) {
    SCOPED_TRACE(target);
    const TestFolder folder;
    Outcome outcome;
    auto download = DownloadFileMultiThreaded(server.Url(target), folder.path("setup.exe"), 5,
                                              outcome.Listen());
    ASSERT_TRUE(download.WaitForEnd(20s));
    EXPECT_THAT(outcome.ends, testing::ElementsAre(DownloadState::kDone));
    EXPECT_EQ(outcome.received, int64_t(all.size()));
    EXPECT_TRUE(ReadFile(folder.path("setup.exe")) == LargeFile());
  }
  EXPECT_EQ(server.requests().size(), 4 + 1 + 1);
}

TEST(SegmentedDownload, LeavesWhatWasThereWhenThatDoesNotArriveWhole) {
  const TestFolder folder;
  const Text file = folder.path("setup.exe");
  WriteFile(file, "the old one");
  TestServer server;
  const auto on = [&](const Text& target, auto change) {
    server.On(target, [=](const TestRequest& request) {
      TestReply reply = PartOf(request);
      if (Contains(request.Header("Range"), "=2097152-")) change(reply);
      return reply;
    });
  };
  on("/cut", [](TestReply& reply) { reply.end = TestReply::kCut; });
  on("/other-part",
     [](TestReply& reply) { reply = PartOf({.headers = {"Range: bytes=0-1048575"}}); });
  server.On("/nothing", {.body = ""});
  server.On("/no-content", {.status = 204, .body = ""});
  for (const char* target : {"/cut", "/other-part", "/nothing", "/no-content", "/missing"}) {
    Outcome outcome;
    auto download = DownloadFileMultiThreaded(server.Url(target), file, 2, outcome.Listen());
    ASSERT_TRUE(download.WaitForEnd(20s));
    EXPECT_THAT(outcome.ends, testing::ElementsAre(DownloadState::kFailed)) << target;
  }
  EXPECT_EQ(TextOfBytes(ReadFile(file)), "the old one");
  EXPECT_EQ(std::distance(std::filesystem::directory_iterator(folder.native()), {}), 1);
}

TEST(SegmentedDownload, PausesGoesOnAndStops) {
  const TestFolder folder;
  TestServer server;
  server.On("/", PartOf);
  for (const bool stop : {false, true}) {
    Outcome outcome;
    std::atomic<int> pieces = 0;
    Answer<bool> begun;
    const auto listen = [&, tell = outcome.Listen()](auto... what) mutable {
      tell(what...);
      if (++pieces == 3) begun.Give(true);
      std::this_thread::sleep_for(1ms);
    };
    auto download = DownloadFileMultiThreaded(server.Url("/"), folder.path("a"), 3, listen);
    ASSERT_TRUE(begun.Wait(10s));
    download.Hold();
    std::this_thread::sleep_for(50ms);  // what was under way arrives
    const int then = pieces;
    std::this_thread::sleep_for(50ms);
    EXPECT_EQ(pieces, then);
    if (stop) {
      download.Stop();
      EXPECT_TRUE(download.WaitForEnd(200ms));
      EXPECT_TRUE(outcome.ends.empty());
    } else {
      download.GoOn();
      EXPECT_TRUE(download.WaitForEnd(20s));
      EXPECT_TRUE(ReadFile(folder.path("a")) == LargeFile());
      RemoveFile(folder.path("a"));
    }
  }
  EXPECT_TRUE(std::filesystem::is_empty(folder.native()));
}

}  // namespace
}  // namespace vantorel

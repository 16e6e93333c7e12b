#include <gmock/gmock.h>

#include <atomic>

#include "fetch/video_saver.h"
#include "platform/worker.h"
#include "tests/fetch/samples.h"
#include "tests/support/test_folder.h"
#include "tests/support/test_server.h"
#include "toolkit/gzip.h"
#include "toolkit/search.h"

namespace vantorel {
namespace {

using namespace std::chrono_literals;
using namespace samples;
using testing::ElementsAre;
using testing::IsEmpty;

class Savers : public testing::Test {
 protected:
  Savers() { ShortenPauses(20); }
  ~Savers() override { ShortenPauses(1); }

  // Each call is a run of its own. Without `name` a file is called as its address ends.
  std::vector<SavedPicture> Save(const std::vector<Text>& targets, Text name = {}) {
    std::vector<PictureToSave> pictures;
    for (const Text& target : targets) {
      pictures.push_back({target.starts_with('/') ? server.Url(target) : target});
    }
    rules.fileName = [&](const PictureToSave& picture, int) {
      return name.empty() ? AfterLast(picture.address, "/") : name;
    };
    FileClaims claims;
    FolderRecord record(into);
    rules.record = isOwnFolder ? &record : nullptr;
    return SavePictures(pictures, rules, claims);
  }
  SavedPicture Video(TextView target) {
    FileClaims claims;
    FolderRecord record(into);
    return SaveVideo({server.Url(target), into, "v.mp4", isOwnFolder ? &record : nullptr}, claims);
  }
  // `first` to the first request, `then` to the others.
  void AnswerInTurn(TextView target, TestReply first, TestReply then) {
    server.On(target, [=, asked = std::make_shared<std::atomic<int>>()](const TestRequest&) {
      return ++*asked == 1 ? first : then;
    });
  }

  TestServer server;
  TestFolder folder;
  const Text into = folder.path("new\\");
  SaveRules rules{.folder = into};
  bool isOwnFolder = false;
};

TEST_F(Savers, WhatDidNotArriveWholeIsNoFile) {
  for (const bool isVideo : {false, true}) {
    const std::string whole = isVideo ? Mp4() : Jpeg(), half = whole.substr(0, whole.size() - 9);
    const std::pair<const char*, TestReply> cases[] = {
        {"empty", {}},
        {"error status", {.status = 500, .body = whole}},
        {"connection cut", {.body = whole, .end = TestReply::kCut, .endAfter = half.size()}},
        {"cut without a length", {.body = half, .end = TestReply::kNoLength}},
        {"too small a length", {.body = half}},
        {"error page", {.body = "<html><svg xmlns='x'></svg>" + Text(900, ' ') + "</html>"}},
        {"JSON", {.body = R"({"error":"expired"})"}},
        {"playlist", {.body = "#EXTM3U\n1.ts\n"}},
        {"the other kind", {.body = isVideo ? Jpeg() : Mp4()}},
        {"bomb", {.body = Jpeg() + Text(kLargestBody, '\0'), .gzip = true}}};
    for (const auto& [what, reply] : cases) {
      server.On("/a.jpg", reply);
      const SavedPicture saved = isVideo ? Video("/a.jpg") : Save({"/a.jpg"}).at(0);
      EXPECT_EQ(saved.trouble, Trouble::kMissing) << what;
      EXPECT_TRUE(std::filesystem::is_empty(folder.native())) << what;
    }
  }
}

TEST_F(Savers, WhatTheLineHasLostIsAskedForOnceMoreAndAnAnswerStands) {
  rules.tries = 2;  // for a notice in a picture's place
  for (const bool isVideo : {false, true}) {
    const std::string whole = isVideo ? Mp4() : Jpeg(), half = whole.substr(0, whole.size() / 2);
    const std::tuple<const char*, TestReply, bool> cases[] = {
        {"gateway", {.status = 502, .body = "<html>502 Bad Gateway</html>"}, true},
        {"reset", {.body = whole, .end = TestReply::kCut, .endAfter = half.size()}, true},
        {"reset at once", {.body = whole, .end = TestReply::kCut}, true},
        {"closed early", {.body = half, .end = TestReply::kNoLength}, true},
        {"cut on the way to the server", {.body = half}, true},
        {"nothing", {}, true},
        {"gone", {.status = 404}, false},
        {"refused", {.status = 403}, false},
        {"notice", {.body = "<html>busy</html>", .end = TestReply::kNoLength}, !isVideo}};
    int number = 0;
    for (const auto& [what, first, comes] : cases) {
      const Text target = "/" + NumberText(++number) + (isVideo ? "v" : "p");
      AnswerInTurn(target, first, {.body = whole});
      const size_t before = server.requests().size();
      const SavedPicture saved = isVideo ? Video(target) : Save({target}, "p.jpg").at(0);
      EXPECT_EQ(saved.isThere(), comes) << what;
      EXPECT_EQ(server.requests().size() - before, comes ? 2u : 1u) << what;
      EXPECT_EQ(ReadFile(saved.path).raw(), comes ? whole : "") << what;
    }
  }
}

TEST_F(Savers, APictureOfTheSecondTryHasTheNameThatItWouldHaveHad) {
  AnswerInTurn("/1.jpg", {.status = 502}, {.body = Jpeg(1, 1)});
  AnswerInTurn("/3.jpg", {.status = 502}, {.body = Jpeg(1, 1)});
  for (const int i : {2, 4}) server.On("/" + NumberText(i) + ".jpg", {.body = Jpeg(i, i)});
  rules.filtersRepeated = true;
  std::vector<PictureToSave> pictures;
  for (const int i : {1, 2, 3, 4}) pictures.push_back({server.Url("/" + NumberText(i) + ".jpg")});
  rules.fileName = [](const PictureToSave&, int number) { return NumberText(number) + ".jpg"; };
  FileClaims claims;
  const std::vector<SavedPicture> all = SavePictures(pictures, rules, claims);
  EXPECT_EQ(all[2].state, SavedPicture::kDuplicate);
  EXPECT_EQ(all[2].path, into + "1.jpg");
  EXPECT_EQ(all[3].path, into + "3.jpg");
}

TEST_F(Savers, ADeadServerGetsNoSecondTryForEachPicture) {
  server.On("*", {.status = 503});
  Save(std::vector<Text>(40, "/a.jpg"));
  EXPECT_LE(server.requests().size(), 40u + rules.atOnce);
}

TEST_F(Savers, AVideoGoesOnWhereItBrokeOffIfItIsStillTheSame) {
  const std::string whole = Mp4(), other = Mp4('w');
  const size_t half = 1500;
  const auto part = [&](const std::string& file, size_t from, const char* tag) {
    return TestReply{.status = 206,
                     .headers = {"ETag: " + Text(tag), "Content-Range: bytes " + NumberText(from) +
                                                           "-" + NumberText(file.size() - 1) + "/" +
                                                           NumberText(file.size())},
                     .body = file.substr(from)};
  };
  const std::tuple<const char*, TestReply, std::string, size_t> cases[] = {
      {"the rest", part(whole, half, "\"1\""), whole, 2},
      {"no parts here", {.body = whole}, whole, 2},
      {"another file by now", {.body = other}, other, 2},
      {"a part of another file", part(other, half, "\"2\""), other, 3},
      {"another part", part(whole, half - 1, "\"1\""), whole, 3},
      {"no such part", {.status = 416}, whole, 3}};
  for (const auto& [what, rest, expected, requests] : cases) {
    const Text target = "/" + NumberText(server.requests().size());
    std::atomic<size_t> asked = 0;
    server.On(target, [&](const TestRequest& request) -> TestReply {
      if (++asked == 1) {
        return {
            .headers = {"ETag: \"1\""}, .body = whole, .end = TestReply::kCut, .endAfter = half};
      }
      if (asked > 2) return {.body = expected};
      EXPECT_EQ(request.Header("Range"), "bytes=" + NumberText(half) + "-");
      EXPECT_EQ(request.Header("If-Range"), "\"1\"");
      return rest;
    });
    EXPECT_EQ(ReadFile(Video(target).path).raw(), expected) << what;
    EXPECT_EQ(asked, requests) << what;
    std::filesystem::remove_all(NativePath(into));
  }
}

TEST_F(Savers, AnAddressWithoutAFileIsNeverAskedFor) {
  const std::vector<SavedPicture> all =
      Save({"", "http://", "http:///" + server.hostAndPort() + "/a.jpg", server.Url(""), "/"});
  for (const SavedPicture& saved : all) EXPECT_FALSE(saved.isThere()) << saved.address;
  EXPECT_THAT(server.requests(), IsEmpty());
}

TEST_F(Savers, DirectLinksMayNameVideosAndDevices) {
  server.On("/CON.jpg", {.body = Jpeg()});
  server.On("/a.flv", {.body = Flv()});
  server.On("/b.swf", {.body = "CWS\x09packed shapes"});
  Save({"/a.flv", "/CON.jpg", "/b.swf"});
  EXPECT_THAT(ListFiles(into), ElementsAre("_CON.jpg", "a.flv", "b.swf"));
}

TEST_F(Savers, AnSvgKeepsItsEndingWhateverItsAddressSays) {
  server.On("/640.jpg", {.body = "<svg xmlns='http://www.w3.org/2000/svg'></svg>"});
  Save({"/640.jpg"});
  EXPECT_THAT(ListFiles(into), ElementsAre("640.svg"));
}

TEST_F(Savers, AmongTheFilesOfOthersEachPictureFindsItsOwnAgain) {
  for (const int i : {1, 2, 3}) server.On("/" + NumberText(i), {.body = Jpeg(i, i)});
  Save({"/1", "/2"}, "a.jpg");
  const std::vector<SavedPicture> again = Save({"/3", "/2", "/1"}, "a.jpg");
  EXPECT_THAT(ListFiles(into), ElementsAre("a.jpg", "a_2.jpg", "a_3.jpg"));
  EXPECT_EQ(again[0].path, into + "a_3.jpg");
  EXPECT_EQ(again[2].path, into + "a.jpg");
  EXPECT_EQ(again[2].state, SavedPicture::kAlreadyThere);
}

TEST_F(Savers, AGifOfThisRunIsNotTakenForAnotherPicture) {
  isOwnFolder = true;
  rules.namesGifs = true;
  server.On("/a.gif", {.body = Jpeg(1, 1)});
  server.On("/a.jpg", {.body = Jpeg(2, 2)});
  Save({"/a.gif", "/a.jpg"});
  EXPECT_THAT(ListFiles(into), ElementsAre("a.gif", "a.jpg"));
}

TEST_F(Savers, PicturesAreNamedByTheirBytesWhereThatIsAskedFor) {
  using namespace std::string_view_literals;
  isOwnFolder = true;
  rules.namesByBytes = true;
  server.On("/a.png", {.body = Jpeg(1, 1)});
  server.On(
      "/b.jpg",
      {.body = Text(
           "RIFF\x1A\0\0\0WEBPVP8L\x0D\0\0\0\x2F\0\0\0\x10\x07\x10\x11\x11\x88\x88\xFE\x07\0"sv)});
  for (int run = 0; run < 2; ++run) {
    Save({"/a.png", "/b.jpg"});
    EXPECT_THAT(ListFiles(into), ElementsAre("a.jpg", "b.webp"));
  }
}

TEST_F(Savers, LargePicturesAheadWaitAndStillArrive) {
  const Text large = Jpeg() + Text(13 << 20, ' ');
  server.On("/1.jpg", {.body = Jpeg(), .delay = 300ms});
  server.On("/2.jpg", {.body = large});
  EXPECT_EQ(FileSize(Save({"/1.jpg", "/2.jpg"}).at(1).path), int64_t(large.size()));
}

TEST_F(Savers, APictureTooLargeToShrinkIsKeptAndSaidToBeSo) {
  std::string huge = Jpeg();
  huge.replace(huge.find("\xFF\xC0") + 5, 4, "\x40\x01\x40\x01");  // its height and width
  server.On("/huge.jpg", {.body = huge});
  server.On("/usual.jpg", {.body = Jpeg()});
  rules.finishing.widthLimit = 10;
  const std::vector<SavedPicture> all = Save({"/huge.jpg", "/usual.jpg"});
  EXPECT_EQ(all[0].leftAlone, LeftAlone::kTooLarge);
  EXPECT_EQ(ReadFile(all[0].path).raw(), huge);
  EXPECT_EQ(all[1].leftAlone, LeftAlone::kNot);
}

TEST_F(Savers, AVideoLeavesThoseOfOthersAlone) {
  server.On("/1", {.body = Mp4()});
  server.On("/2", {.body = Mp4('w')});
  EXPECT_EQ(Video("/1").state, SavedPicture::kSaved);
  EXPECT_EQ(Video("/2").path, into + "v_2.mp4");
  EXPECT_EQ(Video("/1").state, SavedPicture::kAlreadyThere);
  EXPECT_EQ(ReadFile(into + "v.mp4").raw(), Mp4());
  EXPECT_EQ(std::distance(std::filesystem::directory_iterator(NativePath(into)), {}), 2);
}

TEST_F(Savers, InItsOwnFolderAVideoIsReplacedOnlyByAnotherThatArrives) {
  isOwnFolder = true;
  server.On("/1", {.body = Mp4()});
  server.On("/2", {.body = Mp4('w')});
  Video("/1");
  EXPECT_EQ(Video("/gone").state, SavedPicture::kMissing);
  EXPECT_EQ(Video("/1").state, SavedPicture::kAlreadyThere);
  EXPECT_EQ(server.requests().size(), 2u);
  EXPECT_EQ(Video("/2").state, SavedPicture::kSaved);
  EXPECT_EQ(ReadFile(into + "v.mp4").raw(), Mp4('w'));
}

TEST_F(Savers, AfterAStopStalledPicturesAreGivenUpAndHealthyOnesArrive) {
  server.On("/stalls", {.body = Jpeg(), .end = TestReply::kStall, .endAfter = 50});
  server.On("/silent", {.delay = 1h});
  server.On("/circles", {.status = 302, .headers = {"Location: /circles"}, .delay = 4s});
  server.On("/good.jpg", {.body = Jpeg()});
  rules.tries = 3;
  std::vector<SavedPicture> all;
  std::stop_source stop;
  Worker worker = Worker::Start([&] {
    const WindsDownWith wish(stop.get_token());
    std::vector<Text> targets(30, "/stalls");
    targets.front() = "/circles";
    targets.insert(targets.end(), {"/silent", "/good.jpg"});
    all = Save(targets);
  });
  EXPECT_TRUE(server.WaitForRequests(6));
  stop.request_stop();
  const bool ended = worker.WaitForEnd(25s);  // less than the stall limit of a single read
  worker.RequestStop();
  worker.WaitForEnd(1min);
  EXPECT_TRUE(ended);
  EXPECT_THAT(ListFiles(into), ElementsAre("good.jpg"));
  EXPECT_LE(server.requests().size(), 34u);  // one each, and two redirects
}

}  // namespace
}  // namespace vantorel

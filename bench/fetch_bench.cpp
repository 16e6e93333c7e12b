// Videos and pictures on their way to disk, against the curl program.
#include <spawn.h>
#include <sys/prctl.h>
#include <sys/resource.h>
#include <sys/wait.h>
#include <unistd.h>

#include <csignal>

#include "bench/ratio.h"
#include "fetch/video_saver.h"
#include "platform/disk.h"
#include "tests/support/test_folder.h"
#include "tests/support/test_server.h"

namespace vantorel {
namespace {

using namespace std::chrono_literals;

constexpr int kPictures = 60, kAtOnce = 6;
constexpr size_t kVideoSize = 200 << 20;

Text g_server;  // "http://127.0.0.1:port"

// In a process of its own, so that its memory is not taken for ours.
void StartServer() {
  int ends[2];
  if (pipe(ends) != 0) return;
  if (fork() == 0) {
    prctl(PR_SET_PDEATHSIG, SIGKILL);
    TestServer server;
    Text video(
        "\0\0\0\x10"
        "ftypisom\0\0\0\0"
        "\0\0\0\0mdat",
        24);
    video.resize(kVideoSize, 'v');
    server.On("/1.mp4", {.body = std::move(video)});
    const Text picture = Text("\xFF\xD8\xFF\xDA\0\x02", 6) + Text(200'000, 'p') + "\xFF\xD9";
    server.On("/p.jpg", {.body = picture, .delay = 50ms});
    const Text url = server.Url("");
    if (write(ends[1], url.data(), url.size()) > 0) pause();
    _exit(1);
  }
  char url[100];
  g_server.assign(url, std::max<ssize_t>(read(ends[0], url, sizeof url), 0));
}

bool Curl(std::vector<Text> words) {
  words.insert(words.begin(), {"curl", "--no-progress-meter", "--fail", "--noproxy", "*"});
  std::vector<char*> arguments;
  for (Text& word : words) arguments.push_back(word.data());
  arguments.push_back(nullptr);
  pid_t child = 0;
  int status = 1;
  return posix_spawnp(&child, "curl", nullptr, nullptr, arguments.data(), environ) == 0 &&
         waitpid(child, &status, 0) == child && status == 0;
}

double MostMegabytesSoFar() {
  rusage usage{};
  getrusage(RUSAGE_SELF, &usage);
  return usage.ru_maxrss / 1024.0;
}

void SaveLargeVideo(benchmark::State& state) {
  constexpr double kMostGrowth = 30;  // megabytes
  const double before = MostMegabytesSoFar();
  const Text address = g_server + "/1.mp4";
  bool whole = true;
  MeasureRatio(
      state, 1.5,
      [&] {
        const TestFolder folder;
        FileClaims claims;
        whole &= FileSize(SaveVideo({address, folder.path() + "\\", "1.mp4"}, claims).path) ==
                 kVideoSize;
      },
      [&] {
        const TestFolder folder;
        whole &= Curl({address, "-o", (folder.native() / "1.mp4").string()});
      });
  state.counters["grown_MB"] = MostMegabytesSoFar() - before;
  if (state.counters["grown_MB"] > kMostGrowth) state.SkipWithError("the video is in memory");
  if (!whole) state.SkipWithError("the video is missing");
}
BENCHMARK(SaveLargeVideo)->Iterations(7)->Unit(benchmark::kMillisecond);

// A server 50 ms away.
void SaveManyPictures(benchmark::State& state) {
  std::vector<PictureToSave> pictures;
  for (int i = 1; i <= kPictures; ++i) pictures.push_back({g_server + "/p.jpg?" + NumberText(i)});
  bool whole = true;
  MeasureRatio(
      state, 1.1,
      [&] {
        const TestFolder folder;
        FileClaims claims;
        SaveRules rules{.folder = folder.path() + "\\",
                        .fileName = [](auto&, int number) { return NumberText(number) + ".jpg"; },
                        .atOnce = kAtOnce};
        SavePictures(pictures, rules, claims);
        whole &= ListFiles(folder.path()).size() == kPictures;
      },
      [&] {
        const TestFolder folder;
        whole &= Curl({"--parallel", "--parallel-immediate", "--parallel-max", NumberText(kAtOnce),
                       g_server + "/p.jpg?[1-" + NumberText(kPictures) + "]", "-o",
                       (folder.native() / "#1.jpg").string()});
      });
  if (!whole) state.SkipWithError("pictures are missing");
}
BENCHMARK(SaveManyPictures)->Iterations(7)->Unit(benchmark::kMillisecond);

}  // namespace
}  // namespace vantorel

int main(int argc, char** argv) {
  vantorel::StartServer();
  benchmark::Initialize(&argc, argv);
  benchmark::RunSpecifiedBenchmarks();
}

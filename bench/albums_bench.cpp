// An album on its way to disk against the curl program, and a long list of albums with covers.
#include <atomic>

#include "albums/album_list.h"
#include "bench/ratio.h"
#include "platform/application.h"
#include "platform/disk.h"
#include "shell/main_window.h"
#include "tests/support/test_folder.h"
#include "tests/support/test_server.h"
#include "tools/download_run.h"

namespace vantorel {
namespace {

using namespace std::chrono_literals;
using Clock = std::chrono::steady_clock;

// Text on every sixteenth line gives the encoder something to do; an empty canvas would shrink to
// very little.
Text Jpeg(int width, int height) {
  Canvas canvas(width, height);
  for (int top = 0; top < height; top += 16) {
    canvas.Write("The quick brown fox jumps over the lazy dog", top % 50, top, {.size = 20},
                 kBlack);
  }
  return EncodeJpeg(canvas.picture(), {}).raw();
}

// A server 50 ms away.
void SaveAlbum(benchmark::State& state) {
  constexpr size_t kPictures = 200;
  const TestFolder folder;
  MainWindow& window = TheWindow<MainWindow>();
  window.Open();
  window.编辑框2.SetText(folder.path());
  TestServer server;
  server.On("*", {.body = Jpeg(800, 800), .delay = 50ms});
  std::vector<PictureToSave> pictures;
  for (size_t i = 1; i <= kPictures; ++i) {
    pictures.push_back({server.Url("/" + NumberText(i) + ".jpg")});
  }
  // Curl expands "[1-200]" to the same 200 addresses and puts the number in place of "#1", so the
  // third picture lands in "curl/3.jpg".
  const Text curl = "curl --noproxy '*' --parallel --parallel-immediate --parallel-max " +
                    NumberText(SaveRules().atOnce) + " --create-dirs --output '" +
                    Text((folder.native() / "curl/#1.jpg").string()) + "' --no-progress-meter '" +
                    server.Url("/[1-" + NumberText(kPictures) + "].jpg") + "'";
  int round = 0;
  bool whole = true;
  MeasureRatio(
      state, 1.3,
      [&] {
        DownloadRun run;
        // A fresh folder for each round, since pictures found from an earlier run would not be
        // fetched again.
        run.AlbumFolder({"album"}, NumberText(++round)).Save(pictures);
        whole &= size_t(run.counts().saved) == kPictures;
      },
      [&] { whole &= std::system(curl.c_str()) == 0; });
  // Curl writes over the same files in each round, so there are 200 of them however many rounds
  // have run.
  if (!whole || ListFiles(folder.path("curl")).size() != kPictures) {
    state.SkipWithError("pictures are missing");
  }
  window.Close();
}
BENCHMARK(SaveAlbum)->Iterations(3)->Unit(benchmark::kMillisecond);

// The order of the members matters: the list takes references to the rows and the box, which must
// be built before it.
struct LongListWindow : Window {
  LongListWindow() : Window("", {783, 650}) {}
  ListView rows{this, {0, 0, 783, 600}, {{"", 160}, {"", 600}}, ListView::kWithTicksAndPictures};
  CheckBox all{this, {0, 610, 90, 24}, ""};
  AlbumList list{this, rows, all, {128, 100, 128}};
};

// "ratio" is the longest time in which the window heard nothing, against the time of the whole.
void ListAlbumsWithCovers(benchmark::State& state) {
  constexpr int kAlbums = 2000;
  const Bytes cover(Jpeg(300, 300));
  std::atomic<int> covers = 0;
  AnswerHttpWith([&](const HttpRequest&) {
    ++covers;
    return HttpReply{.status = 200, .complete = true, .body = cover};
  });
  auto& window = TheWindow<LongListWindow>();
  window.Open();
  // Lets the window finish opening, so that this doesn't count as standing still.
  PauseHandlingEvents(100ms);
  std::chrono::duration<double, std::milli> longest{0};
  const auto start = Clock::now();
  for (auto _ : state) {
    // The rows are added in a job while the loop below handles the window's events.
    window.StartJob([&] {
      for (int i = 1; i <= kAlbums; ++i) {
        const Text name = NumberText(i);
        window.rows.ShowRow(window.list.Add({"", name}, "http://a.com/" + name + ".jpg"));
      }
    });
    while (covers < kAlbums) {
      const auto before = Clock::now();
      PauseHandlingEvents(1ms);
      // A look normally takes about 1 ms. If the window is busy for 80 ms in between, the look
      // lasts at least that long and becomes the longest.
      longest = std::max<decltype(longest)>(longest, Clock::now() - before);
    }
  }
  // A stop of 300 ms in a run of 6 s gives 0.05 and passes; above 0.1 the benchmark fails.
  const double ratio = longest / (Clock::now() - start);
  state.counters["ratio"] = ratio;
  state.counters["longest_ms"] = longest.count();
  if (ratio > 0.1) TooSlow(state, "the window stood still");
  window.Close();
  // The handler refers to `covers` and `cover`, which end with this function, so it has to go
  // first.
  AnswerHttpWith({});
}
BENCHMARK(ListAlbumsWithCovers)->Iterations(1)->Unit(benchmark::kMillisecond);

}  // namespace
}  // namespace vantorel

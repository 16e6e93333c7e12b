// Items on their way to disk: against one picture after another, and many of them in a row.
#include <unistd.h>

#include <fstream>

#include "batch/batch.h"
#include "bench/ratio.h"
#include "item/item_download.h"
#include "platform/application.h"
#include "platform/disk.h"
#include "platform/system.h"
#include "platform/web_requests.h"
#include "shell/main_window.h"
#include "tests/support/test_folder.h"
#include "tests/support/test_server.h"
#include "toolkit/search.h"

namespace vantorel {
namespace {

using namespace std::chrono_literals;

constexpr int kPictures = 60;

// Differs from every other one, and has the zero bytes that tell a picture from an error page.
Text Picture(TextView address, size_t size) { return address + Text(size, '\0'); }

std::map<Text, Text> FilesIn(const Text& folder) {
  std::map<Text, Text> files;
  for (const Text& name : ListFiles(folder)) files[name] = Md5Hex(ReadFile(folder + name));
  return files;
}

// A server 50 ms away.
void SaveItem(benchmark::State& state) {
  const TestFolder folder;
  TestServer server;
  std::vector<Text> addresses;
  for (int i = 1; i <= kPictures; ++i) {
    const Text path = "/" + NumberText(i) + ".jpg";
    server.On(path, {.body = Picture(path, 50'000), .delay = 50ms});
    addresses.push_back(server.Url(path));
  }
  const Text ours = folder.path("ours\\"), other = folder.path("other\\");
  const Text saved = ours + "item\\主图\\";
  MeasureRatio(
      state, 1.0 / 3,
      [&] {
        std::filesystem::remove_all(NativePath(ours));
        ItemDownload item({.batchPath = ours});
        item.Name({.title = "item", .shape = ItemName::kTitle});
        if (item.Begin(Kind::kMain)) item.SaveMain(addresses);
      },
      [&] {
        CreateFolder(other);
        for (int i = 1; i <= kPictures; ++i) {
          WriteFile(other + NumberText(i) + ".jpg", PlainRead(addresses[i - 1]));
        }
      });
  PauseHandlingEvents(10ms);  // the items report their end; a later batch must not hear it
  if (FilesIn(saved).size() != kPictures || FilesIn(saved) != FilesIn(other)) {
    state.SkipWithError("other files");
  }
}
BENCHMARK(SaveItem)->Iterations(3)->Unit(benchmark::kMillisecond);

double MegabytesInUse() {
  double all = 0, resident = 0;
  std::ifstream("/proc/self/statm") >> all >> resident;
  return resident * sysconf(_SC_PAGESIZE) / (1 << 20);
}

void Download(int first, int last) {
  MainWindow& window = TheWindow<MainWindow>();
  Text links;
  for (int i = first; i <= last; ++i) links += "http://shop.com/" + NumberText(i) + "\r\n";
  window.编辑框4.SetText(links);
  StartBatchDownload();
  while (window.按钮2.text() != kBatchIdle) PauseHandlingEvents(10ms);
}

void ManyItems(benchmark::State& state) {
  constexpr int kMostGrowth = 20;  // megabytes
  const TestFolder folder;
  MainWindow& window = TheWindow<MainWindow>();
  window.时钟3.onTick = DownloadDispatcher;
  window.Open();
  window.编辑框2.SetText(folder.path());
  AnswerHttpWith([](const HttpRequest& request) {
    const Bytes picture(Picture(request.url, 200'000));
    return HttpReply{.status = 200, .complete = true, .body = picture};
  });
  UseRouter([](Text&) {
    return Route{"", [](ItemDownload& item) {
                   item.Name({.id = AfterLast(item.link(), "/")});
                   if (item.Begin(Kind::kMain))
                     item.SaveMain({"http://a.com/1.jpg", "http://a.com/2.jpg"});
                   if (item.Begin(Kind::kDetail)) {
                     item.SaveDescription("<img src='//a.com/3.jpg'>", {.withoutTitle = true});
                   }
                 }};
  });
  Download(1, 50);
  const double before = MegabytesInUse();
  for (auto _ : state) Download(51, 550);
  const double grown = MegabytesInUse() - before;
  state.counters["grown_MB"] = grown;
  if (grown > kMostGrowth) state.SkipWithError("memory grows");
  const auto pictures =
      std::ranges::count_if(std::filesystem::recursive_directory_iterator(folder.native()),
                            [](const auto& entry) { return entry.path().extension() == ".jpg"; });
  if (pictures != 3 * 550) state.SkipWithError("pictures are missing");
  AnswerHttpWith({});
  window.Close();
}
BENCHMARK(ManyItems)->Iterations(1)->Unit(benchmark::kSecond);

}  // namespace
}  // namespace vantorel

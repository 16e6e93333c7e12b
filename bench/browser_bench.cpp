// The browser's memory over 50 items whose description comes on scrolling.
#include <benchmark/benchmark.h>
#include <unistd.h>

#include <algorithm>
#include <fstream>

#include "browser/late_parts.h"
#include "platform/application.h"
#include "platform/worker.h"
#include "tests/support/test_server.h"
#include "toolkit/search.h"

namespace vantorel {
namespace {

using namespace std::chrono_literals;

// Holds 20 MB, so that pages which stay behind would show.
constexpr TextView kPage = R"(<!doctype html><div style="height:3000px"></div><div id=text></div>
<script>const ballast = new Uint8Array(20 << 20).fill(1);
onscroll = () => text.innerHTML ||= `<img src="/${location.search.slice(1)}.jpg">`</script>)";

// Of a process and all below it: the browser draws its pages in processes of their own.
double MegabytesInUse(const std::string& process) {
  const std::filesystem::path folder = "/proc/" + process;
  double all = 0, resident = 0;
  std::ifstream(folder / "statm") >> all >> resident;
  double megabytes = resident * sysconf(_SC_PAGESIZE) / (1 << 20);
  std::error_code ended;
  for (std::filesystem::directory_iterator thread(folder / "task", ended), end; thread != end;
       thread.increment(ended)) {
    std::ifstream children(thread->path() / "children");
    for (std::string child; children >> child;) megabytes += MegabytesInUse(child);
  }
  return megabytes;
}

void FiftyDescriptions(benchmark::State& state) {
  constexpr int kItems = 50;
  constexpr int kMostGrowth = 40;  // megabytes
  TestServer shop;
  shop.On("/item", {.headers = {"Content-Type: text/html"}, .body = kPage});
  ShortenPauses(20);
  std::vector<double> inUse;
  int whole = 0;
  for (auto _ : state) {
    const Worker batch = Worker::Start([&] {
      for (int item = 0; item < kItems; ++item) {
        const Text id = NumberText(item);
        const auto late = AskBrowserForParts(shop.Url("/item?" + id), {{{"#text"}}});
        whole += late && Contains(late->html[0].value_or(""), "/" + id + ".jpg");
        inUse.push_back(MegabytesInUse("self"));
      }
    });
    while (batch.running()) PauseHandlingEvents(10ms);
  }
  ShortenPauses(1);
  // The most of ten items, since a page's process may or may not have ended when it is measured.
  const auto mostFrom = [&](int item) {
    return *std::max_element(inUse.begin() + item, inUse.begin() + item + 10);
  };
  const double grown = mostFrom(kItems - 10) - mostFrom(5);
  state.counters["in_use_MB"] = mostFrom(5);
  state.counters["grown_MB"] = grown;
  if (grown > kMostGrowth) state.SkipWithError("memory grows");
  if (whole != kItems) state.SkipWithError("descriptions are missing");
}
BENCHMARK(FiftyDescriptions)->Iterations(1)->Unit(benchmark::kSecond);

}  // namespace
}  // namespace vantorel

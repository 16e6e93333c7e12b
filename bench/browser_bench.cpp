// The browser's memory over 50 items whose description comes on scrolling, and what it costs to
// look at a list, which happens ten times a second.
#include <benchmark/benchmark.h>
#include <unistd.h>

#include <algorithm>
#include <fstream>

#include "bench/ratio.h"
#include "browser/browser_windows.h"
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
        const auto late = AskBrowserForParts(shop.Url("/item?" + id), {{.selectors = {"#text"}}});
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

// A list of 600 whose cards hold 4,000 signs for counters, and change all the time, against 20
// plain ones.
void LookAtALongList(benchmark::State& state) {
  constexpr double kMost = 6;
  constexpr TextView kCards = R"(<!doctype html><div id=list></div><script>
const [count, signs] = location.search.slice(1).split('-').map(Number);
for (let id = 1; id <= count; ++id) {
  list.insertAdjacentHTML('beforeend', `<p class=card data-log="${'a.b-c/'.repeat(signs / 6)}">
      <a href="/item/${id}.html"><img src="/${id}.jpg">包 ${id}</a> <i>0</i></p>`);
}
if (signs) setInterval(() => { for (const node of document.querySelectorAll('i')) ++node.textContent; }, 1000);
</script>)";
  TestServer shop;
  shop.On("/list", {.headers = {"Content-Type: text/html; charset=utf-8"}, .body = kCards});
  const auto open = [&](BrowserWindow& window, TextView cards) {
    BrowserView& browser = window.超文本浏览框1;
    window.Open();
    browser.Navigate(shop.Url("/list?" + Text(cards)));
    while (!browser.loaded()) PauseHandlingEvents(10ms);
    return [&browser] {
      for (int look = 0; look < 20; ++look) browser.LookAtList({.card = ".card"}, ListMove::kNone);
    };
  };
  MeasureRatio(state, kMost, open(TheWindow<ListPageBrowserWindow>(), "600-4000"),
               open(TheWindow<ItemPageBrowserWindow>(), "20-0"));
}
BENCHMARK(LookAtALongList)->Unit(benchmark::kMillisecond);

}  // namespace
}  // namespace vantorel

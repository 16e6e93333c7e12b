// A large shop through the whole-shop window: time grows with the links, and the window answers.
#include "bench/ratio.h"
#include "collectors/whole_shop_window.h"
#include "platform/application.h"
#include "platform/http.h"
#include "toolkit/search.h"

namespace vantorel {
namespace {

using namespace std::chrono_literals;
using Clock = std::chrono::steady_clock;

constexpr int kItemsPerPage = 200;

// A brand has as many items as its number says.
HttpReply BrandPage(const HttpRequest& request) {
  const int64_t items = IntegerOf(After(request.url, "&r="));
  const int64_t from = IntegerOf(After(request.url, "fromIndex="));
  Text ids;
  for (int i = 0; i < kItemsPerPage; ++i) ids += NumberText(6'000'000'000 + from + i) + ",";
  const Text page =
      "{\"pageCount\":" + NumberText(items / kItemsPerPage) + ",\"products\":[" + ids + "]}";
  return {.status = 200, .complete = true, .body = BytesOfText(page)};
}

void ManyLinks(benchmark::State& state) {
  constexpr auto kLongestSilence = 200ms;
  auto& window = TheWindow<WholeShopLinksWindow>();
  window.Open();
  window.滑块条1.SetPosition(1);
  AnswerHttpWith(BrandPage);
  Clock::duration silence{};
  const auto collect = [&](int items) {
    window.编辑框1.SetText("list.vip.com/" + NumberText(items));
    window.按钮1.onClick();
    for (auto last = Clock::now(); !window.按钮1.enabled();) {
      PauseHandlingEvents(1ms);
      const auto now = Clock::now();
      silence = std::max(silence, now - std::exchange(last, now));
    }
    if (CountOccurrences(window.编辑框2.text(), "\r\n", true) != size_t(items)) {
      state.SkipWithError("links are missing");
    }
    window.按钮3.onClick();
  };
  MeasureRatio(
      state, 12, [&] { collect(50'000); }, [&] { collect(5'000); });
  state.counters["silent_ms"] = std::chrono::duration<double, std::milli>(silence).count();
  if (silence > kLongestSilence) TooSlow(state, "the window does not answer");
  AnswerHttpWith({});
  window.Close();
}
BENCHMARK(ManyLinks)->Iterations(5)->Unit(benchmark::kMillisecond);

}  // namespace
}  // namespace vantorel

// Reads of one server, against what libcurl needs for them with a single handle.
#include <curl/curl.h>

#include "bench/ratio.h"
#include "platform/web_requests.h"
#include "tests/support/test_server.h"

namespace vantorel {
namespace {

constexpr int kReads = 200;
constexpr int kMostConnections = 5;

void ReadWithCurlAlone(const Text& url) {
  std::string body;
  curl_slist* headers = nullptr;  // as WebRequestBytes sends them
  for (const Text& line : {Text("Referer: " + url), Text("Accept-Language: zh-cn"),
                           Text("User-Agent: Mozilla/4.0 (compatible; MSIE 9.0; Windows NT 6.1)")})
    headers = curl_slist_append(headers, line.c_str());
  CURL* const easy = curl_easy_init();
  curl_easy_setopt(easy, CURLOPT_HTTPHEADER, headers);
  curl_easy_setopt(easy, CURLOPT_URL, url.c_str());
  curl_easy_setopt(easy, CURLOPT_WRITEDATA, &body);
  curl_easy_setopt(
      easy, CURLOPT_WRITEFUNCTION, +[](char* data, size_t, size_t size, void* text) {
        static_cast<std::string*>(text)->append(data, size);
        return size;
      });
  for (int i = 0; i < kReads; ++i) {
    body.clear();
    curl_easy_perform(easy);
  }
  curl_easy_cleanup(easy);
  curl_slist_free_all(headers);
}

void ReadPages(benchmark::State& state) {
  TestServer server;
  server.On("/", {.body = Text(size_t(state.range(0)), 'x')});
  const Text url = server.Url("/");
  WebRequestBytes(url);
  MeasureRatio(
      state, 1.2,
      [&] {
        for (int i = 0; i < kReads; ++i) WebRequestBytes(url);
      },
      [&] { ReadWithCurlAlone(url); });
  const int ours = server.connections() - int(state.iterations());  // the others open one a time
  state.counters["connections"] = ours;
  if (ours > kMostConnections) state.SkipWithError("more connections than allowed");
}
BENCHMARK(ReadPages)->Arg(1000)->Arg(100'000)->Iterations(50)->Unit(benchmark::kMillisecond);

}  // namespace
}  // namespace vantorel

#include "platform/curl_line.h"

#include <algorithm>
#include <csignal>
#include <cstdlib>
#include <mutex>
#include <vector>

#include "platform/curl_crawl.h"
#include "platform/worker.h"

namespace vantorel {
namespace {

// That a line keeps open; they cost the servers something too.
constexpr size_t kMostConnections = 8;

// Bytes in a second. Several reads may have to share a connection of some kilobytes.
constexpr int64_t kSlowest = 200;

// Never destroyed: a late worker may still read while the program ends.
struct Pool {
  std::mutex mutex;
  // As many as were ever used at once; the last one returned stands last. A new one costs
  // more than its connection: it has to learn the trusted certificates, some 30 ms.
  std::vector<CurlLine*> idle;

  // Names and TLS sessions that one line learnt serve all of them.
  CURLSH* known;
  std::mutex knownMutexes[CURL_LOCK_DATA_LAST];

  Pool() {
    curl_global_init(CURL_GLOBAL_DEFAULT);
#ifdef SIGPIPE
    // A server that hangs up while a TLS line writes to it must not end the program.
    std::signal(SIGPIPE, SIG_IGN);
#endif
    known = curl_share_init();
    curl_share_setopt(known, CURLSHOPT_USERDATA, this);
    curl_share_setopt(
        known, CURLSHOPT_LOCKFUNC, +[](CURL*, curl_lock_data what, curl_lock_access, void* pool) {
          static_cast<Pool*>(pool)->knownMutexes[what].lock();
        });
    curl_share_setopt(
        known, CURLSHOPT_UNLOCKFUNC, +[](CURL*, curl_lock_data what, void* pool) {
          static_cast<Pool*>(pool)->knownMutexes[what].unlock();
        });
    curl_share_setopt(known, CURLSHOPT_SHARE, CURL_LOCK_DATA_DNS);
    curl_share_setopt(known, CURLSHOPT_SHARE, CURL_LOCK_DATA_SSL_SESSION);
  }
};
Pool& ThePool() {
  static auto* const pool = new Pool;
  return *pool;
}

}  // namespace

CurlLine::CurlLine() : multi_(curl_multi_init()), easy_(curl_easy_init()) {
  curl_multi_setopt(multi_, CURLMOPT_MAXCONNECTS, long(kMostConnections));
  curl_easy_setopt(easy_, CURLOPT_SHARE, ThePool().known);
}

CurlLine::Lease CurlLine::To(const Text& server) {
  Pool& pool = ThePool();
  Lease line;
  if (std::lock_guard lock(pool.mutex); !pool.idle.empty()) {
    auto found = std::find_if(pool.idle.rbegin(), pool.idle.rend(), [&](const CurlLine* idle) {
      return std::ranges::count(idle->servers_, server) > 0;
    });
    if (found == pool.idle.rend()) found = pool.idle.rbegin();
    line.reset(*found);
    pool.idle.erase(std::next(found).base());
  }
  if (!line) line.reset(new CurlLine);
  std::vector<Text>& servers = line->servers_;
  std::erase(servers, server);
  servers.push_back(server);
  if (servers.size() > kMostConnections) servers.erase(servers.begin());
  line->Reset();
  return line;
}

void CurlLine::Return::operator()(CurlLine* line) const {
  Pool& pool = ThePool();
  std::lock_guard lock(pool.mutex);
  pool.idle.push_back(line);
}

void CurlLine::Reset() {
  curl_easy_reset(easy_);
  curl_easy_setopt(easy_, CURLOPT_NOSIGNAL, 1L);
  curl_easy_setopt(easy_, CURLOPT_PROTOCOLS_STR, "http,https");
  // A stop must not wait for a name server that doesn't answer.
  curl_easy_setopt(easy_, CURLOPT_QUICK_EXIT, 1L);
  // The usual way to name further certificates to trust.
  if (const char* trusted = std::getenv("SSL_CERT_FILE")) {
    curl_easy_setopt(easy_, CURLOPT_CAINFO, trusted);
  }
  // The stall limit counts from here; connecting has a limit of its own.
  curl_easy_setopt(easy_, CURLOPT_PREREQDATA, this);
  curl_easy_setopt(
      easy_, CURLOPT_PREREQFUNCTION, +[](void* line, char*, char*, int, int) -> int {
        static_cast<CurlLine*>(line)->connected_ = true;
        static_cast<CurlLine*>(line)->lastHeard_ = std::chrono::steady_clock::now();
        return CURL_PREREQFUNC_OK;
      });
}

CURLcode CurlLine::Run(const Limits& limits, const std::function<void()>& done) {
  using std::chrono::milliseconds;
  constexpr milliseconds kLongWait = std::chrono::hours(1);
  const auto begin = std::chrono::steady_clock::now();
  connected_ = answered_ = false;

  struct Transfer {
    CURLM* multi;
    CURL* easy;
    ~Transfer() { curl_multi_remove_handle(multi, easy); }
  } transfer{multi_, easy_};
  curl_multi_add_handle(multi_, easy_);
  const auto wake = [this] { curl_multi_wakeup(multi_); };
  const std::stop_callback onStop(CurrentStop(), wake), onWindDown(CurrentWindDown(), wake);
  std::optional<SpeedWatch> speed;
  std::optional<CrawlWatch> crawl;

  for (;;) {
    ThrowIfStopped();
    int running = 0;
    const auto before = std::chrono::steady_clock::now();
    if (curl_multi_perform(multi_, &running) != CURLM_OK) return CURLE_FAILED_INIT;
    if (running == 0) break;
    const auto now = std::chrono::steady_clock::now();
    auto end = now + kLongWait;
    curl_off_t received = 0;
    curl_easy_getinfo(easy_, CURLINFO_SIZE_DOWNLOAD_T, &received);
    if (limits.whole.count() > 0) end = std::min(end, begin + limits.whole);
    if (limits.answer.count() > 0 && !answered_) end = std::min(end, begin + limits.answer);
    if (limits.stall.count() > 0 && connected_) end = std::min(end, lastHeard_ + limits.stall);
    if (limits.slow.count() > 0 && connected_) {
      if (!speed) speed.emplace(limits.slow, kSlowest * limits.slow.count() / 1000, received, now);
      end = std::min(end, speed->Deadline(received, now, now - before));
    }
    if (WindingDown()) {
      if (!crawl) crawl.emplace(CurrentWindDown(), received, before);
      end = std::min(end, crawl->Deadline(received, now, now - before));
    }
    if (now >= end) return CURLE_OPERATION_TIMEDOUT;
    const auto wait = std::chrono::ceil<milliseconds>(end - now);
    curl_multi_poll(multi_, nullptr, 0, int(wait.count()), nullptr);
  }
  int left = 0;
  const CURLMsg* const message = curl_multi_info_read(multi_, &left);
  const CURLcode result = message ? message->data.result : CURLE_FAILED_INIT;
  if (done && result == CURLE_OK) done();
  return result;
}

}  // namespace vantorel

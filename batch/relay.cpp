#include "batch/relay.h"

#include "batch/batch_stop.h"
#include "platform/tcp.h"
#include "platform/web_requests.h"
#include "platform/worker.h"
#include "shell/maker.h"
#include "shell/program_state.h"

namespace vantorel {
namespace {

using namespace std::chrono_literals;

constexpr auto kServiceTime = 3s;   // the service needs it to read a page
constexpr auto kAnswerLimit = 7s;

// Held while a request runs; waiting for it ends when the worker is asked to end.
class Turn {
 public:
  Turn() {
    std::unique_lock lock(mutex_);
    freed_.wait(lock, CurrentStop(), [] { return !taken_; });
    if (taken_) throw Stopped{};
    taken_ = true;
  }
  ~Turn() {
    std::lock_guard lock(mutex_);
    taken_ = false;
    freed_.notify_one();
  }

 private:
  static inline std::mutex mutex_;
  static inline std::condition_variable_any freed_;
  static inline bool taken_ = false;
};

}  // namespace

Text FetchThroughRelay(TextView url) {
  const Text& host = g_maker.relayHost;
  if (host.empty()) return {};
  const Turn turn;
  const Text client = g_clientId;
  if (!SendTcp(host, RELAY_PORT, BytesOfText(client + "|||" + url))) return {};
  if (!PauseInBatch(kServiceTime)) return {};
  HttpRequest request = PlainReadRequest("http://" + host + "/talbrunoke/" + client + ".txt");
  request.wholeLimit = kAnswerLimit;
  const HttpReply reply = Fetch(request);
  return reply.ok() ? TextOfBytes(reply.body) : Text();
}

}  // namespace vantorel

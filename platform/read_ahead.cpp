#include <algorithm>
#include <deque>

#include "platform/http.h"
#include "platform/worker.h"

namespace vantorel {
namespace {

constexpr size_t kMostAhead = 12 << 20;  // of one body that nobody waits for yet
constexpr std::chrono::hours kForEver(24 * 365);

}  // namespace

// Used only by the thread that owns the object; a read and its thread share the answer.
struct ReadAhead::State {
  struct Read {
    Answer<std::shared_ptr<HttpReply>> answer;  // an Answer hands out copies
    Answer<bool> turn;                          // given when the caller waits for this read
    Worker worker;
  };
  std::deque<HttpRequest> waiting;
  std::deque<Read> running;  // or done and not yet asked for
  std::vector<Worker> skipped;
  size_t atOnce;
  HttpReply (*read)(const HttpRequest&);

  void StartMore() {
    while (!waiting.empty() && running.size() < atOnce) {
      // Closes the request when the read is stopped or never begins.
      struct Closer {
        Answer<std::shared_ptr<HttpReply>> answer;
        ~Closer() { answer.Close(); }
      };
      Read read;
      auto closer = std::make_shared<Closer>(read.answer);
      HttpRequest& next = waiting.front();
      next.grown = [turn = read.turn](size_t size) mutable {
        if (size > kMostAhead) turn.Wait(kForEver);
      };
      read.worker = Worker::Start(
          [closer, request = std::move(next), fetch = this->read, wish = CurrentWindDown()] {
            const WindsDownWith likeTheCaller(wish);
            closer->answer.Give(std::make_shared<HttpReply>(fetch(request)));
          });
      waiting.pop_front();
      running.push_back(std::move(read));
    }
  }
};

ReadAhead::ReadAhead(std::vector<HttpRequest> requests, int atOnce,
                     HttpReply (*read)(const HttpRequest&))
    : state_(std::make_unique<State>()) {
  state_->waiting.assign(std::make_move_iterator(requests.begin()),
                         std::make_move_iterator(requests.end()));
  state_->atOnce = size_t(std::max(atOnce, 1));
  state_->read = read;
  state_->StartMore();
}

// The reads may use what belongs to the caller (a sink), so they end first.
ReadAhead::~ReadAhead() {
  std::vector<Worker> workers = std::move(state_->skipped);
  for (State::Read& read : state_->running) workers.push_back(read.worker);
  for (Worker& worker : workers) worker.RequestStop();
  for (const Worker& worker : workers) worker.WaitForEnd(std::chrono::hours(1));
}

HttpReply ReadAhead::Next() {
  if (state_->running.empty()) return {};
  state_->running.front().turn.Give(true);
  const std::optional<std::shared_ptr<HttpReply>> reply =
      state_->running.front().answer.Wait(kForEver);
  state_->running.pop_front();
  state_->StartMore();
  return reply ? std::move(**reply) : HttpReply();
}

void ReadAhead::Skip() {
  if (state_->running.empty()) return;
  state_->running.front().worker.RequestStop();
  state_->skipped.push_back(state_->running.front().worker);
  state_->running.pop_front();
  state_->StartMore();
}

}  // namespace vantorel

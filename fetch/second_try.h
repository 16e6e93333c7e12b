// Real lines lose a read now and then: the connection is reset, stalls or ends early, or a gateway
// says 502. A picture, a video or a document of an item is then asked for once more after a pause,
// before the next one is named, so that all get the names that they would have had. What a server
// has answered stands: 404 and 403 would only come again. For workers.
#pragma once

#include <chrono>
#include <functional>

#include "platform/http.h"

namespace vantorel {

// What came to nothing may come a moment later.
inline constexpr std::chrono::seconds kBeforeSecondTry{1};

// Waits before the second try; false when there is to be none. A server whose second tries are in
// vain too gets no other until it has answered something, so that a dead one costs a job a single
// pause: each of its items may have dozens of pictures there. Nothing is tried again once the job
// winds down.
bool AwaitSecondTry(const Text& url);
void NoteSecondTries(const Text& url, bool inVain);

// read(isSecond) gives a reply with its `url`, and isLost(reply) says whether the line has lost it.
template <class Read, class IsLost>
auto ReadTwice(const Read& read, const IsLost& isLost) {
  auto reply = read(false);
  bool inVain = isLost(reply);
  if (inVain) {
    if (!AwaitSecondTry(reply.url)) return reply;
    reply = read(true);
    inVain = isLost(reply);
  }
  NoteSecondTries(reply.url, inVain);
  return reply;
}

bool IsLostByTheLine(const HttpReply& reply);

// The same for a file, or for what a server says of one; `prepare` may change the second request.
HttpReply FetchTwice(const HttpRequest& request,
                     const std::function<bool(const HttpReply&)>& isLost = IsLostByTheLine,
                     const std::function<void(HttpRequest&)>& prepare = {});

// While the object lives, ReadOnce has a second try too on this thread.
class DocumentsAreReadTwice {
 public:
  DocumentsAreReadTwice();
  ~DocumentsAreReadTwice();
  DocumentsAreReadTwice(const DocumentsAreReadTwice&) = delete;
  DocumentsAreReadTwice& operator=(const DocumentsAreReadTwice&) = delete;

  static bool isOn();
};

}  // namespace vantorel

/*
 * Sends an address to the relay host, waits while the page is read there, then fetches the answer
 * stored under this installation's id.
 */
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

Queue g_requests;

}  // namespace

Text FetchThroughRelay(TextView url) {
  const Text& host = g_maker.relayHost;
  if (host.empty()) return {};
  // Held until the answer is read, or a second request could replace it under the same name.
  const Queue::Turn turn(g_requests);
  const Text client = g_clientId;
  if (!SendTcp(host, RELAY_PORT, BytesOfText(client + "|||" + url))) return {};
  // False when the user stops the batch; the answer is then left unread.
  if (!PauseInBatch(kServiceTime)) return {};
  HttpRequest request = PlainReadRequest("http://" + host + "/talbrunoke/" + client + ".txt");
  request.wholeLimit = kAnswerLimit;
  const HttpReply reply = Fetch(request);
  return reply.ok() ? TextOfBytes(reply.body) : Text();
}

}  // namespace vantorel

#include "fetch/relay.h"

#include "platform/shared.h"
#include "platform/tcp.h"
#include "platform/web_requests.h"
#include "platform/worker.h"

namespace vantorel {
namespace {

using namespace std::chrono_literals;

constexpr auto kServiceTime = 3s;  // how long the service takes to read a page
constexpr auto kAnswerLimit = 7s;

Queue g_requests;
SharedText g_host, g_client;

}  // namespace

void UseRelay(Text host, Text clientId) {
  g_host = std::move(host);
  g_client = std::move(clientId);
}

Text FetchThroughRelay(TextView url) {
  const Text host = g_host;
  if (host.empty() || WindingDown()) return {};
  const Queue::Turn turn(g_requests);
  const Text client = g_client;
  if (!SendTcp(host, RELAY_PORT, BytesOfText(client + "|||" + url))) return {};
  if (!PauseUnlessWindingDown(kServiceTime)) return {};
  HttpRequest request = PlainReadRequest("http://" + host + "/talbrunoke/" + client + ".txt");
  request.wholeLimit = kAnswerLimit;
  const HttpReply reply = Fetch(request);
  return reply.ok() ? TextOfBytes(reply.body) : Text();
}

}  // namespace vantorel

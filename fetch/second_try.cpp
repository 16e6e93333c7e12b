#include "fetch/second_try.h"

#include <set>

#include "fetch/trouble.h"
#include "platform/server_patience.h"
#include "platform/shared.h"
#include "platform/worker.h"
#include "toolkit/web_text.h"

namespace vantorel {
namespace {

constexpr int kLessPatience = 3;  // a server that has used up a whole limit may well be dead

thread_local bool t_documentsToo = false;

Shared<std::set<Text>>& ServersInVain() {
  static auto* const servers = new Shared<std::set<Text>>;
  return *servers;
}

Text ServerOf(const Text& url) { return GetUrlHost(url, false, true); }

}  // namespace

bool AwaitSecondTry(const Text& url) {
  const bool isDead = ServersInVain().Change(
      [server = ServerOf(url)](const auto& servers) { return servers.contains(server); });
  return !isDead && !IsHostUnknown(url) && PauseUnlessWindingDown(kBeforeSecondTry);
}

void NoteSecondTries(const Text& url, bool inVain) {
  ServersInVain().Change([&](auto& servers) {
    if (inVain) servers.insert(ServerOf(url));
    if (!inVain && !servers.empty()) servers.erase(ServerOf(url));
  });
}

bool IsLostByTheLine(const HttpReply& reply) { return TroubleOf(reply) == Trouble::kNoConnection; }

HttpReply FetchTwice(const HttpRequest& request,
                     const std::function<bool(const HttpReply&)>& isLost,
                     const std::function<void(HttpRequest&)>& prepare) {
  const auto read = [&](bool isSecond) {
    if (!isSecond) return Fetch(request);
    HttpRequest second = request;
    second.connectLimit /= kLessPatience;
    second.stallLimit /= kLessPatience;
    second.slowLimit /= kLessPatience;
    if (prepare) prepare(second);
    return Fetch(second);
  };
  return ReadTwice(read, isLost);
}

DocumentsAreReadTwice::DocumentsAreReadTwice() { t_documentsToo = true; }

DocumentsAreReadTwice::~DocumentsAreReadTwice() { t_documentsToo = false; }

bool DocumentsAreReadTwice::isOn() { return t_documentsToo; }

}  // namespace vantorel

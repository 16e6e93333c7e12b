#include "platform/system_proxy.h"

#include <QHostAddress>
#include <QNetworkProxyFactory>
#include <algorithm>
#include <cstdlib>
#include <map>

#include "platform/qt_cookie.h"
#include "platform/shared.h"
#include "platform/worker.h"
#include "toolkit/search.h"

namespace vantorel {
namespace {

using namespace Qt::StringLiterals;
using Clock = std::chrono::steady_clock;

Text FirstOf(std::initializer_list<const char*> variables) {
  for (const char* const name : variables) {
    const char* const value = std::getenv(name);
    if (value && *value) return value;
  }
  return {};
}

// libcurl looks there by itself; the browser is told only which proxy it shall take.
bool IsExcepted(const Text& host) {
  for (const Text& name : Split(Replace(FirstOf({"no_proxy", "NO_PROXY"}), " ", ","), ",")) {
    const Text domain = StartsWith(name, ".") ? name : "." + name;
    if (name == "*" || (!name.empty() && EndsWith("." + host, domain, Letters::kAnyCase))) {
      return true;
    }
  }
  return false;
}

Text AskDesktop(const QUrl& server) {
  const QNetworkProxy proxy =
      QNetworkProxyFactory::systemProxyForQuery(QNetworkProxyQuery(server)).value(0);
  if (proxy.hostName().isEmpty()) return {};
  QUrl url;
  // The proxy looks up the names of hosts: here they may be unknown.
  url.setScheme(proxy.type() == QNetworkProxy::Socks5Proxy ? u"socks5h"_s : u"http"_s);
  url.setHost(proxy.hostName());
  url.setPort(proxy.port());
  url.setUserName(proxy.user());
  url.setPassword(proxy.password());
  return TextOfBytes(url.toEncoded());
}

struct Told {
  Text proxy;
  Clock::time_point until;
};

// Mostly that is a look into a table, but the desktop may also search the network for its proxy
// each time, and wait there for a server that is away. So what took long is believed for longer,
// and where nobody answers, all servers are reached directly for a while.
Text ProxyOfDesktop(const QUrl& server) {
  static auto* const told = new Shared<std::map<QUrl, Told>>;
  constexpr std::chrono::seconds kPatience{5};
  const auto begin = Clock::now();
  const auto known = told->Change([&](const auto& all) -> std::optional<Text> {
    for (const QUrl& one : {server, QUrl()}) {
      const auto at = all.find(one);
      if (at != all.end() && begin < at->second.until) return at->second.proxy;
    }
    return std::nullopt;
  });
  if (known) return *known;
  Answer<Text> answer;
  Worker::Start([=]() mutable { answer.Give(AskDesktop(server)); });
  const std::optional<Text> proxy = answer.Wait(kPatience);
  const auto end = Clock::now();
  const auto until = end + std::max<Clock::duration>(std::chrono::seconds(1), 20 * (end - begin));
  told->Change([&](auto& all) { all[proxy ? server : QUrl()] = {proxy.value_or(Text()), until}; });
  return proxy.value_or(Text());
}

}  // namespace

Text SystemProxy(TextView url) {
  QUrl server = QUrl::fromEncoded(QtBytes(url));
  const bool isSecure = server.scheme() == u"https";
  const Text host = TextOfBytes(server.host(QUrl::FullyEncoded).toLatin1());
  if (host == "localhost" || QHostAddress(server.host()).isLoopback() || IsExcepted(host)) {
    return {};
  }
  // As libcurl asks them, and HTTP_PROXY too, which it leaves out for the sake of web servers.
  const Text http = FirstOf({"http_proxy", "HTTP_PROXY", "all_proxy", "ALL_PROXY"});
  const Text https = FirstOf({"https_proxy", "HTTPS_PROXY", "all_proxy", "ALL_PROXY"});
  if (!http.empty() || !https.empty()) {
    const Text& proxy = isSecure ? https : http;
    // So GNOME names SOCKS 5 in its terminal. libcurl would take it for SOCKS 4.
    if (StartsWith(proxy, "socks://", Letters::kAnyCase)) return "socks5h://" + After(proxy, "://");
    return proxy.empty() || Contains(proxy, "://") ? proxy : "http://" + proxy;
  }
  server = server.adjusted(QUrl::RemoveUserInfo | QUrl::RemovePath | QUrl::RemoveQuery |
                           QUrl::RemoveFragment);
  server.setPort(server.port(isSecure ? 443 : 80));
  return ProxyOfDesktop(server);
}

}  // namespace vantorel

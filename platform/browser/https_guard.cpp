#include "platform/browser/https_guard.h"

#include <algorithm>

#include "platform/cookies.h"
#include "platform/qt_cookie.h"

namespace vantorel {
namespace {

// "login.taobao.com" and "item.taobao.com".
bool AreOfOneSite(const QString& host, const QString& other) {
  return host.section(u'.', -2) == other.section(u'.', -2);
}

}  // namespace

void HttpsGuard::interceptRequest(QWebEngineUrlRequestInfo& request) {
  QUrl url = request.requestUrl();
  if (url.scheme() == u"https") httpsHosts_.insert(url.host());
  if (url.scheme() != u"http") return;
  if (HasHttpsCookiesFor(TextOfBytes(url.toEncoded()))) {
    url.setScheme(u"https"_qs);
    request.redirect(url);
  } else if (request.resourceType() == QWebEngineUrlRequestInfo::ResourceTypeMainFrame) {
    std::erase_if(httpsHosts_, [&](const QString& host) { return AreOfOneSite(host, url.host()); });
  }
}

bool HttpsGuard::CameOverHttps(const QNetworkCookie& cookie) const {
  return std::ranges::any_of(httpsHosts_,
                             [&](const QString& host) { return BelongsTo(cookie, host); });
}

}  // namespace vantorel

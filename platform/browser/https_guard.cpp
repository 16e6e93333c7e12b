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

HttpsGuard::HttpsGuard(QWebEngineCookieStore* cookies, QObject* parent)
    : QWebEngineUrlRequestInterceptor(parent) {
  connect(cookies, &QWebEngineCookieStore::cookieAdded, this, [this](const QNetworkCookie& cookie) {
    if (!cookie.isSecure() && CameOverHttps(cookie) && CanBeWrittenDown(cookie))
      unmarked_ << cookie;
  });
  connect(cookies, &QWebEngineCookieStore::cookieRemoved, this, [this](const QNetworkCookie& gone) {
    unmarked_.removeIf([&](const QNetworkCookie& old) { return old.hasSameIdentifier(gone); });
  });
}

void HttpsGuard::interceptRequest(QWebEngineUrlRequestInfo& request) {
  QUrl url = request.requestUrl();
  const bool isPage = request.resourceType() == QWebEngineUrlRequestInfo::ResourceTypeMainFrame;
  // From what a plain page loads over https, the browser takes only cookies that are marked as
  // secure. The others are the page's own, and its shop may not speak https at all.
  if (url.scheme() == u"https" && (isPage || request.firstPartyUrl().scheme() != u"http")) {
    httpsHosts_.insert(url.host());
  }
  if (url.scheme() != u"http") return;
  if (HasHttpsCookiesFor(TextOfBytes(url.toEncoded()))) {
    url.setScheme(u"https"_qs);
    request.redirect(url);
  } else if (isPage) {
    std::erase_if(httpsHosts_, [&](const QString& host) { return AreOfOneSite(host, url.host()); });
    MarkCookiesOfSite(url.host());
  }
}

// A picture of a plain page may be redirected to another host of the site, which has a login. Only
// the mark keeps that back. It is not set sooner, because writing a cookie anew while its own page
// is busy with it could bring back an older value.
void HttpsGuard::MarkCookiesOfSite(const QString& host) {
  for (QNetworkCookie cookie : std::as_const(unmarked_)) {
    if (!AreOfOneSite(cookie.domain(), host)) continue;
    cookie.setSecure(true);
    const SetCookie set = SetCookieOf(cookie);
    StoreCookie(set.url, set.value);  // the store hands it to the browser
  }
}

bool HttpsGuard::CameOverHttps(const QNetworkCookie& cookie) const {
  return std::ranges::any_of(httpsHosts_,
                             [&](const QString& host) { return BelongsTo(cookie, host); });
}

}  // namespace vantorel

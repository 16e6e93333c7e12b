#include "platform/browser/https_guard.h"

#include <algorithm>

#include "platform/cookies.h"
#include "platform/qt_cookie.h"

namespace vantorel {
namespace {

Text HostOf(const QUrl& url) { return TextOfBytes(url.host().toLatin1()); }
Text AddressOf(const QUrl& url) { return TextOfBytes(url.toEncoded()); }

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
  const QUrl url = request.requestUrl();
  const bool isPage = request.resourceType() == QWebEngineUrlRequestInfo::ResourceTypeMainFrame;
  // From what a plain page loads over https, the browser takes only cookies that are marked as
  // secure. The others are the page's own, and its shop may not speak https at all.
  if (url.scheme() == u"https" && (isPage || request.firstPartyUrl().scheme() != u"http")) {
    httpsHosts_.insert(url.host());
  }
  if (url.scheme() != u"http") return;
  // What a form sends can't be sent again where https fails.
  const bool isForm = request.requestMethod() != "GET";
  if (Secures(url, isPage && !isForm)) {
    request.redirect(OverHttps(url));
  } else if (isPage) {
    const QString site = SiteOf(url.host());
    std::erase_if(httpsHosts_, [&](const QString& host) { return SiteOf(host) == site; });
    MarkCookiesOf(site);
  }
}

bool HttpsGuard::Secures(const QUrl& url, bool isPage) {
  if (url.scheme() != u"http" || plainHosts_.Has(HostOf(url)) || plainPages_.Has(AddressOf(url))) {
    return false;
  }
  // Behind a port of its own a server speaks plain http alone.
  return (isPage && url.port() == -1) || HasHttpsCookiesFor(AddressOf(url));
}

void HttpsGuard::GiveUpHttps(const QUrl& url, What what) {
  if (what == kHost) plainHosts_.Add(HostOf(url));
  plainPages_.Add(AddressOf(url));
  MarkCookiesOf(SiteOf(url.host()));
}

// A picture of a plain page may be redirected to another host of the site, which has a login. Only
// the mark keeps that back. It is not set sooner, because writing a cookie anew while its own page
// is busy with it could bring back an older value.
void HttpsGuard::MarkCookiesOf(const QString& site) {
  for (QNetworkCookie cookie : std::as_const(unmarked_)) {
    if (SiteOf(cookie.domain()) != site) continue;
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

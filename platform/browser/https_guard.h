// Has pages asked for over https, and keeps the browser from sending a cookie that came over https
// over plain http, which it would do for every cookie that its site has not marked as secure.
// Window thread.
#pragma once

#include <QNetworkCookie>
#include <QUrl>
#include <QWebEngineCookieStore>
#include <QWebEngineUrlRequestInterceptor>
#include <set>

#include "platform/plain_hosts.h"

namespace vantorel {

// A plain request for a page, or one that would carry such a cookie, is sent over https instead. A
// server's redirect is on its way before this hears of it, so BrowserPage turns those into requests
// of their own. It also comes back to the plain address where https can't be had.
class HttpsGuard : public QWebEngineUrlRequestInterceptor {
 public:
  HttpsGuard(QWebEngineCookieStore* cookies, QObject* parent);
  void interceptRequest(QWebEngineUrlRequestInfo& request) override;

  // Whether a plain request for that address is sent over https.
  bool Secures(const QUrl& url, bool isPage);
  // Not for the next minutes: https can't be had for that page, or from its host at all.
  enum What { kPage, kHost };
  void GiveUpHttps(const QUrl& url, What what);

  // The browser doesn't tell which reply has set a cookie. This goes by the hosts that it has
  // asked.
  bool CameOverHttps(const QNetworkCookie& cookie) const;

 private:
  void MarkCookiesOf(const QString& site);

  QList<QNetworkCookie> unmarked_;  // came over https, but are not marked as secure in the browser
  std::set<QString> httpsHosts_;    // since the last plain page of their site
  PlainHosts plainHosts_, plainPages_;
};

}  // namespace vantorel

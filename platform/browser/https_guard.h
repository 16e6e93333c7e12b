// Keeps the browser from sending a cookie that came over https over plain http, which it would do
// for every cookie that its site has not marked as secure. Window thread.
#pragma once

#include <QNetworkCookie>
#include <QUrl>
#include <QWebEngineCookieStore>
#include <QWebEngineUrlRequestInterceptor>
#include <set>

namespace vantorel {

// A plain request that would carry such a cookie is sent over https instead. A server's redirect is
// on its way before this hears of it, so BrowserPage turns those into requests of their own.
class HttpsGuard : public QWebEngineUrlRequestInterceptor {
 public:
  HttpsGuard(QWebEngineCookieStore* cookies, QObject* parent);
  void interceptRequest(QWebEngineUrlRequestInfo& request) override;

  // The browser doesn't tell which reply has set a cookie. This goes by the hosts that it has
  // asked.
  bool CameOverHttps(const QNetworkCookie& cookie) const;

 private:
  void MarkCookiesOfSite(const QString& host);

  QList<QNetworkCookie> unmarked_;  // came over https, but are not marked as secure in the browser
  std::set<QString> httpsHosts_;    // since the last plain page of their site
};

}  // namespace vantorel

#include "platform/browser/profile.h"

#ifdef Q_OS_UNIX
#include <unistd.h>
#endif

#include <QCoreApplication>
#include <QDateTime>
#include <QNetworkProxy>
#include <QTimer>
#include <QWebEngineCookieStore>
#include <QWebEngineScript>
#include <QWebEngineScriptCollection>
#include <QWebEngineSettings>
#include <filesystem>

#include "platform/application.h"
#include "platform/browser/https_guard.h"
#include "platform/cookies.h"
#include "platform/disk.h"
#include "platform/qt_cookie.h"
#include "platform/system.h"
#include "platform/system_proxy.h"

namespace vantorel {
namespace {

using namespace Qt::StringLiterals;

QWebEngineProfile* g_profile = nullptr;
HttpsGuard* g_guard = nullptr;  // belongs to the profile
std::function<void()> g_beforeStart;

// A page that sets a cookie anew takes the old one away first. Readers must not see the moment
// between, so the store hears of what was taken away a little later, unless it came back.
class RemovedCookies : public QObject {
 public:
  explicit RemovedCookies(QObject* parent) : QObject(parent) {
    timer_.setSingleShot(true);
    timer_.setInterval(50);
    connect(&timer_, &QTimer::timeout, this, [this] {
      for (QNetworkCookie& cookie : std::exchange(cookies_, {})) {
        cookie.setExpirationDate(QDateTime::fromSecsSinceEpoch(0));
        Store(cookie);
      }
    });
  }

  void Added(const QNetworkCookie& cookie) {
    cookies_.removeIf([&](const QNetworkCookie& old) { return old.hasSameIdentifier(cookie); });
    Store(cookie);
  }
  void Removed(const QNetworkCookie& cookie) {
    cookies_ << cookie;
    timer_.start();
  }

 private:
  static void Store(QNetworkCookie cookie) {
    if (!CanBeWrittenDown(cookie)) return;
    if (g_guard->CameOverHttps(cookie)) cookie.setSecure(true);
    const SetCookie set = SetCookieOf(cookie);
    StoreCookie(set.url, set.value, CookieFrom::kBrowser);
  }

  QList<QNetworkCookie> cookies_;
  QTimer timer_;
};

void ShareCookies(QWebEngineProfile* profile) {
  QWebEngineCookieStore* const browser = profile->cookieStore();
  g_guard = new HttpsGuard(browser, profile);
  profile->setUrlRequestInterceptor(g_guard);
  auto* const removed = new RemovedCookies(profile);
  QObject::connect(browser, &QWebEngineCookieStore::cookieAdded, removed, &RemovedCookies::Added);
  QObject::connect(browser, &QWebEngineCookieStore::cookieRemoved, removed,
                   &RemovedCookies::Removed);
  ListenToCookies([](const Text& url, const Text& value) {
    const auto tell = [url, value] {
      if (!g_profile) return;
      if (url.empty()) return g_profile->cookieStore()->deleteAllCookies();
      for (const QNetworkCookie& cookie : QNetworkCookie::parseCookies(QtBytes(value))) {
        g_profile->cookieStore()->setCookie(cookie, QUrl::fromEncoded(QtBytes(url)));
      }
    };
    PostToWindowThread(tell);
  });
}

// The folder that holds what sites keep in the browser.
QString PrivateFolder() {
  const auto folder = NativePath(SettingsFolder() + "\\browser");
  std::error_code failed;
  std::filesystem::create_directories(folder, failed);
  std::filesystem::permissions(folder, std::filesystem::perms::owner_all, failed);
  return QString::fromStdU16String(folder.u16string());
}

// After the last page and before the browser's own end.
void ReleaseProfile() {
  ListenToCookies({});
  delete std::exchange(g_profile, nullptr);
}

// Whoever leaves a page is not asked whether he means it: the program does so too, and a page could
// keep it there.
QWebEngineScript LeavesPagesUnasked() {
  QWebEngineScript script;
  script.setSourceCode(
      u"addEventListener('beforeunload', event => event.stopImmediatePropagation(), true)"_s);
  script.setInjectionPoint(QWebEngineScript::DocumentCreation);
  script.setWorldId(QWebEngineScript::ApplicationWorld);
  script.setRunsOnSubFrames(true);
  return script;
}

}  // namespace

void BeforeBrowserStarts(std::function<void()> step) { g_beforeStart = std::move(step); }

QWebEngineProfile* TheProfile() {
  if (g_profile) return g_profile;
  if (g_beforeStart) g_beforeStart();
#ifdef Q_OS_UNIX
  // The browser can't shut its pages off from the system for the system's own user.
  if (geteuid() == 0) qputenv("QTWEBENGINE_DISABLE_SANDBOX", "1");
#endif
  g_profile = new QWebEngineProfile(u"Vantorel"_s);
  g_profile->setPersistentStoragePath(PrivateFolder());
  // Never cleared: that hangs up pages that are on their way.
  g_profile->setHttpCacheType(QWebEngineProfile::MemoryHttpCache);
  g_profile->setPersistentCookiesPolicy(QWebEngineProfile::NoPersistentCookies);  // cookies.h does
  QWebEngineSettings* const settings = g_profile->settings();
  settings->setUnknownUrlSchemePolicy(QWebEngineSettings::DisallowUnknownUrlSchemes);
  settings->setDefaultTextEncoding(u"GBK"_s);
  settings->setAttribute(QWebEngineSettings::JavascriptCanOpenWindows, false);  // but after a click
  g_profile->scripts()->insert(LeavesPagesUnasked());
  ShareCookies(g_profile);
  qAddPostRoutine(&ReleaseProfile);
  return g_profile;
}

HttpsGuard& TheHttpsGuard() {
  TheProfile();
  return *g_guard;
}

void TakeTheWayTo(const QUrl& url) {
  TheProfile();
  const QByteArray address = OverHttps(url).toEncoded();  // as it asks first of all
  const QUrl proxy = QUrl::fromEncoded(QtBytes(SystemProxy(TextOfBytes(address))));
  if (proxy.isEmpty()) return QNetworkProxyFactory::setUseSystemConfiguration(true);
  const bool isSocks = proxy.scheme().startsWith(u"socks");
  QNetworkProxy::setApplicationProxy(
      {isSocks ? QNetworkProxy::Socks5Proxy : QNetworkProxy::HttpProxy, proxy.host(),
       quint16(proxy.port(1080)), proxy.userName(QUrl::FullyDecoded),
       proxy.password(QUrl::FullyDecoded)});
}

}  // namespace vantorel

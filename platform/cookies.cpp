#include "platform/cookies.h"

#include <QDateTime>
#include <QNetworkCookie>
#include <QNetworkCookieJar>
#include <QUrl>
#include <mutex>

#include "platform/disk.h"
#include "platform/worker.h"
#include "toolkit/search.h"
#include "toolkit/web_text.h"

namespace vantorel {
namespace {

// Pages set cookies by the dozen; the file is written once for all that come this close.
constexpr std::chrono::seconds kSaveAfter{2};

// Which cookies belong to which address, and which a server may set at all, is Qt's to know.
struct Jar : QNetworkCookieJar {
  using QNetworkCookieJar::allCookies;
  using QNetworkCookieJar::setAllCookies;
  using QNetworkCookieJar::validateCookie;
};

// Not destroyed before the process ends: a late worker may still read.
struct Store {
  std::mutex mutex;
  Jar jar;
  CookieListener listener;  // called under the lock, so that it hears of changes in order
  Text file;
  bool saving = false;

  std::mutex fileMutex;  // taken before the other one: the last state is written last
  QByteArray written;
};
Store& TheStore() {
  static auto* const store = new Store;
  return *store;
}

QByteArray QtBytes(TextView text) { return {text.data(), qsizetype(text.size())}; }
Text TextOf(const QByteArray& bytes) { return Text(bytes.data(), size_t(bytes.size())); }
QUrl QtUrl(TextView url) { return QUrl::fromEncoded(QtBytes(url)); }

void SaveCookies() {
  Store& store = TheStore();
  std::lock_guard fileLock(store.fileMutex);
  std::unique_lock lock(store.mutex);
  store.saving = false;
  QByteArray lines;
  for (const QNetworkCookie& cookie : store.jar.allCookies()) {
    if (!cookie.isSessionCookie()) lines += cookie.toRawForm() + '\n';
  }
  const Text file = store.file;
  lock.unlock();
  if (lines == store.written) return;
  if (WritePrivateFile(file, Bytes(lines.data(), size_t(lines.size())))) store.written = lines;
}

// With the store locked.
void SaveSoon(Store& store) {
  if (store.file.empty() || store.saving) return;
  store.saving = true;
  Worker::Start([] {
    struct AtTheEnd {  // also when the program ends meanwhile
      ~AtTheEnd() { SaveCookies(); }
    } save;
    Pause(kSaveAfter);
  });
}

void Tell(const Store& store, QNetworkCookie cookie) {
  if (!store.listener) return;
  QString host = cookie.domain();
  if (host.startsWith(u'.')) {
    host.remove(0, 1);
  } else {
    cookie.setDomain({});  // for that host alone
  }
  const char* const scheme = cookie.isSecure() ? "https://" : "http://";
  store.listener(scheme + TextOf((host + cookie.path()).toLatin1()), TextOf(cookie.toRawForm()));
}

bool BelongsTo(const QNetworkCookie& cookie, const QString& host) {
  const QString domain = cookie.domain();
  return domain == host || (domain.startsWith(u'.') && (u'.' + host).endsWith(domain));
}

}  // namespace

Text CookiesFor(TextView url) {
  const QUrl address = QtUrl(url);
  Store& store = TheStore();
  std::lock_guard lock(store.mutex);
  QByteArray cookies;
  for (const QNetworkCookie& cookie : store.jar.cookiesForUrl(address)) {
    if (!cookies.isEmpty()) cookies += "; ";
    cookies += cookie.toRawForm(QNetworkCookie::NameAndValueOnly);
  }
  return TextOf(cookies);
}

Text ReadBrowserCookies(TextView host, TextView name) {
  const Text all = CookiesFor("http://" + Text(host));
  return name.empty() ? all : PickCookie(all, name);
}

void StoreCookie(TextView url, TextView setCookie, CookieFrom from) {
  const QUrl address = QtUrl(url);
  Store& store = TheStore();
  std::lock_guard lock(store.mutex);
  for (QNetworkCookie cookie : QNetworkCookie::parseCookies(QtBytes(setCookie))) {
    cookie.normalize(address);
    if (!store.jar.validateCookie(cookie, address)) continue;
    store.jar.insertCookie(cookie);  // one that is over takes its forerunner away
    if (from != CookieFrom::kBrowser) Tell(store, cookie);
    SaveSoon(store);
  }
}

void ExpireCookies(TextView host) {
  const QString name = QString::fromLatin1(QtBytes(LowerCase(host)));
  Store& store = TheStore();
  std::lock_guard lock(store.mutex);
  for (QNetworkCookie cookie : store.jar.allCookies()) {
    if (!BelongsTo(cookie, name)) continue;
    cookie.setExpirationDate(QDateTime::fromSecsSinceEpoch(0));
    store.jar.insertCookie(cookie);
    Tell(store, cookie);
    SaveSoon(store);
  }
}

void ClearCookies() {
  Store& store = TheStore();
  std::lock_guard lock(store.mutex);
  store.jar.setAllCookies({});
  if (store.listener) store.listener({}, {});
  SaveSoon(store);
}

void KeepCookiesIn(TextView file) {
  const Bytes kept = ReadFile(file);
  Store& store = TheStore();
  std::lock_guard lock(store.mutex);
  store.file = file;
  for (const QNetworkCookie& cookie : QNetworkCookie::parseCookies(QtBytes(kept.raw()))) {
    if (store.jar.insertCookie(cookie)) Tell(store, cookie);
  }
}

void ListenToCookies(CookieListener listener) {
  Store& store = TheStore();
  std::lock_guard lock(store.mutex);
  store.listener = std::move(listener);
  for (const QNetworkCookie& cookie : store.jar.allCookies()) Tell(store, cookie);
}

}  // namespace vantorel

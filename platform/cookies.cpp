#include "platform/cookies.h"

#include <QDateTime>
#include <QNetworkCookie>
#include <QNetworkCookieJar>
#include <QUrl>
#include <algorithm>
#include <mutex>
#include <set>

#include "platform/disk.h"
#include "platform/qt_cookie.h"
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
  std::set<QString> logins;  // hosts
  CookieListener listener;   // called under the lock, so that it hears of changes in order
  Text file;
  bool saving = false;

  std::mutex fileMutex;  // taken before the other one: the last state is written last
  QByteArray written;
};
Store& TheStore() {
  static auto* const store = new Store;
  return *store;
}

QUrl QtUrl(TextView url) { return QUrl::fromEncoded(QtBytes(url)); }

QUrl OverHttps(QUrl address) {
  address.setScheme(u"https"_qs);
  return address;
}

bool IsOfLogin(const Store& store, const QNetworkCookie& cookie) {
  return std::any_of(store.logins.begin(), store.logins.end(),
                     [&](const QString& host) { return BelongsTo(cookie, host); });
}

bool WouldReplaceHttpsCookie(const Store& store, const QNetworkCookie& cookie) {
  return std::ranges::any_of(store.jar.allCookies(), [&](const QNetworkCookie& old) {
    return old.isSecure() && old.hasSameIdentifier(cookie);
  });
}

// The hosts of logins, one a line behind a tab, then one cookie a line.
void SaveCookies() {
  Store& store = TheStore();
  std::lock_guard fileLock(store.fileMutex);
  std::unique_lock lock(store.mutex);
  store.saving = false;
  QByteArray lines;
  for (const QString& host : store.logins) lines += '\t' + host.toLatin1() + '\n';
  for (const QNetworkCookie& cookie : store.jar.allCookies()) {
    if (cookie.isSessionCookie() && !IsOfLogin(store, cookie)) continue;
    lines += cookie.toRawForm() + '\n';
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

void Tell(const Store& store, const QNetworkCookie& cookie) {
  if (!store.listener) return;
  const SetCookie set = SetCookieOf(cookie);
  store.listener(set.url, set.value);
}

// With the store locked.
template <class F>
void Expire(Store& store, F which) {
  for (QNetworkCookie cookie : store.jar.allCookies()) {
    if (!which(cookie)) continue;
    cookie.setExpirationDate(QDateTime::fromSecsSinceEpoch(0));
    store.jar.insertCookie(cookie);
    Tell(store, cookie);
    SaveSoon(store);
  }
}

}  // namespace

bool BelongsTo(const QNetworkCookie& cookie, const QString& host) {
  const QString domain = cookie.domain();
  return domain == host || (domain.startsWith(u'.') && (u'.' + host).endsWith(domain));
}

bool CanBeWrittenDown(const QNetworkCookie& cookie) {
  const QByteArray fields =
      cookie.name() + cookie.value() + cookie.domain().toUtf8() + cookie.path().toUtf8();
  return std::ranges::none_of(fields, [](unsigned char c) { return c < ' ' || c == ';'; });
}

SetCookie SetCookieOf(QNetworkCookie cookie) {
  QString host = cookie.domain();
  if (host.startsWith(u'.')) {
    host.remove(0, 1);
  } else {
    cookie.setDomain({});  // for that host alone
  }
  const char* const scheme = cookie.isSecure() ? "https://" : "http://";
  return {scheme + TextOfBytes((host + cookie.path()).toLatin1()), TextOfBytes(cookie.toRawForm())};
}

Text CookiesFor(TextView url) {
  const QUrl address = QtUrl(url);
  Store& store = TheStore();
  std::lock_guard lock(store.mutex);
  QByteArray cookies;
  for (const QNetworkCookie& cookie : store.jar.cookiesForUrl(address)) {
    if (!cookies.isEmpty()) cookies += "; ";
    cookies += cookie.toRawForm(QNetworkCookie::NameAndValueOnly);
  }
  return TextOfBytes(cookies);
}

bool HasHttpsCookiesFor(TextView url) {
  const QUrl address = OverHttps(QtUrl(url));
  Store& store = TheStore();
  std::lock_guard lock(store.mutex);
  return std::ranges::any_of(store.jar.cookiesForUrl(address), &QNetworkCookie::isSecure);
}

Text ReadBrowserCookies(TextView host, TextView name) {
  const Text all = CookiesFor("https://" + Text(host));
  return name.empty() ? all : PickCookie(all, name);
}

void StoreCookie(TextView url, TextView setCookie, CookieFrom from) {
  const QUrl address = QtUrl(url);
  Store& store = TheStore();
  std::lock_guard lock(store.mutex);
  for (QNetworkCookie cookie : QNetworkCookie::parseCookies(QtBytes(setCookie))) {
    cookie.normalize(address);
    if (!store.jar.validateCookie(cookie, address) || !CanBeWrittenDown(cookie)) continue;
    if (address.scheme() == u"https") cookie.setSecure(true);
    // A plain read goes without the login, so its reply may begin a guest's session in its place.
    const bool isPlainReply = from == CookieFrom::kServer && address.scheme() != u"https";
    if (isPlainReply && WouldReplaceHttpsCookie(store, cookie)) continue;
    store.jar.insertCookie(cookie);  // one that is over takes its forerunner away
    if (from != CookieFrom::kBrowser) Tell(store, cookie);
    SaveSoon(store);
  }
}

void ExpireCookies(TextView host) {
  const QString name = QString::fromLatin1(QtBytes(LowerCase(host)));
  Store& store = TheStore();
  std::lock_guard lock(store.mutex);
  Expire(store, [&](const QNetworkCookie& cookie) { return BelongsTo(cookie, name); });
}

void KeepLogin(TextView url) {
  const QString host = QtUrl(url).host();
  Store& store = TheStore();
  std::lock_guard lock(store.mutex);
  if (!host.isEmpty() && store.logins.insert(host).second) SaveSoon(store);
}

void ClearVisitCookies() {
  Store& store = TheStore();
  std::lock_guard lock(store.mutex);
  Expire(store, [&](const QNetworkCookie& cookie) { return !IsOfLogin(store, cookie); });
}

void ClearCookies() {
  Store& store = TheStore();
  std::lock_guard lock(store.mutex);
  store.jar.setAllCookies({});
  store.logins.clear();
  if (store.listener) store.listener({}, {});
  SaveSoon(store);
}

void KeepCookiesIn(TextView file) {
  const Bytes kept = ReadFile(file);
  Store& store = TheStore();
  std::lock_guard lock(store.mutex);
  store.file = file;
  for (const QByteArray& line : QtBytes(kept.raw()).split('\n')) {
    if (line.startsWith('\t')) {
      store.logins.insert(QString::fromLatin1(line.mid(1)));
      continue;
    }
    for (const QNetworkCookie& cookie : QNetworkCookie::parseCookies(line)) {
      if (store.jar.insertCookie(cookie)) Tell(store, cookie);
    }
  }
}

void ListenToCookies(CookieListener listener) {
  Store& store = TheStore();
  std::lock_guard lock(store.mutex);
  store.listener = std::move(listener);
  for (const QNetworkCookie& cookie : store.jar.allCookies()) Tell(store, cookie);
}

}  // namespace vantorel

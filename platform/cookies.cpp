#include "platform/cookies.h"

#include <QDateTime>
#include <QHostAddress>
#include <QNetworkCookie>
#include <QNetworkCookieJar>
#include <QUrl>
#include <algorithm>
#include <mutex>
#include <set>

#include "platform/application.h"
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

// What a program knows, or what the file keeps of all that run.
struct Cookies {
  Jar jar;                   // the one that was set last stands last
  std::set<QString> logins;  // hosts

  bool IsOfLogin(const QNetworkCookie& cookie) const {
    return std::ranges::any_of(logins,
                               [&](const QString& host) { return BelongsTo(cookie, host); });
  }
  bool IsKept(const QNetworkCookie& cookie) const {
    return !cookie.isSessionCookie() || IsOfLogin(cookie);
  }
};

bool IsOfSite(const QNetworkCookie& cookie, const QString& site) {
  return (u'.' + cookie.domain()).endsWith(u'.' + site);
}

// Not destroyed before the process ends: a late worker may still read.
struct Store : Cookies {
  std::mutex mutex;
  CookieListener listener;  // called under the lock, so that it hears of changes in order
  Text file;
  bool saving = false;
  // Cookies with new names that a site has set after the user logged in there.
  std::set<QByteArray> sinceLogin;
  std::set<std::pair<const void*, QString>> inBrowser;  // its windows, and the sites open there

  bool IsInBrowser(const QNetworkCookie& cookie) const {
    return std::ranges::any_of(inBrowser,
                               [&](const auto& open) { return IsOfSite(cookie, open.second); });
  }

  std::mutex fileMutex;         // taken before the other one
  std::set<QByteArray> agreed;  // our lines when we last looked into the file
};
Store& TheStore() {
  static auto* const store = new Store;
  return *store;
}

QUrl QtUrl(TextView url) { return QUrl::fromEncoded(QtBytes(url)); }

QByteArray IdOf(const QNetworkCookie& cookie) {
  return cookie.name() + ';' + cookie.domain().toUtf8() + cookie.path().toUtf8();
}

bool WouldReplaceHttpsCookie(const Store& store, const QNetworkCookie& cookie) {
  return std::ranges::any_of(store.jar.allCookies(), [&](const QNetworkCookie& old) {
    return old.isSecure() && old.hasSameIdentifier(cookie);
  });
}

void Tell(const Store& store, const QNetworkCookie& cookie) {
  if (!store.listener) return;
  const SetCookie set = SetCookieOf(cookie);
  store.listener(set.url, set.value);
}

// The hosts of logins, one a line behind a tab, then one cookie a line.
void Read(const Bytes& file, Cookies& cookies) {
  for (const QByteArray& line : QtBytes(file.raw()).split('\n')) {
    if (line.startsWith('\t')) {
      cookies.logins.insert(QString::fromLatin1(line.mid(1)));
      continue;
    }
    for (const QNetworkCookie& cookie : QNetworkCookie::parseCookies(line))
      cookies.jar.insertCookie(cookie);
  }
}
Bytes Written(const Cookies& cookies) {
  QByteArray lines;
  for (const QString& host : cookies.logins) lines += '\t' + host.toLatin1() + '\n';
  for (const QNetworkCookie& cookie : cookies.jar.allCookies()) lines += cookie.toRawForm() + '\n';
  return Bytes(lines.data(), size_t(lines.size()));
}

std::set<QByteArray> KeptLines(const Cookies& cookies) {
  std::set<QByteArray> lines;
  for (const QNetworkCookie& cookie : cookies.jar.allCookies()) {
    if (cookies.IsKept(cookie)) lines.insert(cookie.toRawForm());
  }
  return lines;
}

// Brings into the file what this program has changed since `agreed`. It has no say where it was
// only a guest and another program has logged in.
void HandOver(const Cookies& ours, const std::set<QByteArray>& agreed, Cookies& file) {
  const std::set<QByteArray> now = KeptLines(ours), there = KeptLines(file);
  const auto isLoginOfOneAlone = [](const Cookies& one, const Cookies& other, const auto& cookie) {
    return one.IsOfLogin(cookie) && !other.IsOfLogin(cookie);
  };
  for (const QByteArray& line : agreed) {
    if (now.contains(line) || !there.contains(line)) continue;
    for (const QNetworkCookie& gone : QNetworkCookie::parseCookies(line)) {
      if (!isLoginOfOneAlone(file, ours, gone)) file.jar.deleteCookie(gone);
    }
  }
  for (const QNetworkCookie& cookie : ours.jar.allCookies()) {
    const bool isNews =
        !agreed.contains(cookie.toRawForm()) || isLoginOfOneAlone(ours, file, cookie);
    if (isNews && ours.IsKept(cookie) && !isLoginOfOneAlone(file, ours, cookie))
      file.jar.insertCookie(cookie);
  }
  file.logins.insert(ours.logins.begin(), ours.logins.end());
}

// The logins that other programs have made, renewed or ended. With the store locked.
void TakeOverLogins(Store& store, const Cookies& file) {
  store.logins = file.logins;
  const std::set<QByteArray> ours = KeptLines(store), theirs = KeptLines(file);
  for (QNetworkCookie cookie : store.jar.allCookies()) {
    const auto isIt = [&](const QNetworkCookie& there) { return there.hasSameIdentifier(cookie); };
    if (!store.IsOfLogin(cookie) || theirs.contains(cookie.toRawForm()) ||
        std::ranges::any_of(file.jar.allCookies(), isIt)) {
      continue;
    }
    store.jar.deleteCookie(cookie);
    cookie.setExpirationDate(QDateTime::fromSecsSinceEpoch(0));
    Tell(store, cookie);
  }
  for (const QNetworkCookie& cookie : file.jar.allCookies()) {
    if (!store.IsOfLogin(cookie) || ours.contains(cookie.toRawForm())) continue;
    store.jar.insertCookie(cookie);
    Tell(store, cookie);
  }
}

// Other programs may run on the same file.
void SaveCookies() {
  Store& store = TheStore();
  std::lock_guard fileLock(store.fileMutex);
  std::unique_lock lock(store.mutex);
  store.saving = false;
  const Text file = store.file;
  lock.unlock();
  if (file.empty()) return;
  const FileLock turn(file + ".lock");
  const Bytes before = ReadFile(file);
  Cookies kept;
  Read(before, kept);
  lock.lock();
  HandOver(store, store.agreed, kept);
  TakeOverLogins(store, kept);
  std::set<QByteArray> agreed = KeptLines(store);
  lock.unlock();
  const Bytes after = Written(kept);
  if (after.raw() == before.raw() || WritePrivateFile(file, after))
    store.agreed = std::move(agreed);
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

// The cookie is the last one in the jar. With the store locked.
void MakeRoomFor(Store& store, const QNetworkCookie& added) {
  constexpr qsizetype kMostOfSite = 180;  // as browsers have
  const QString site = SiteOf(added.domain());
  QList<QNetworkCookie> others = store.jar.allCookies();
  others.removeLast();
  others.removeIf([&](const QNetworkCookie& cookie) { return !IsOfSite(cookie, site); });
  const auto worth = [&](const QNetworkCookie& cookie) {
    return !store.IsOfLogin(cookie) ? 0 : store.sinceLogin.contains(IdOf(cookie)) ? 1 : 2;
  };
  while (others.size() >= kMostOfSite) {
    const auto least = std::ranges::min_element(others, {}, worth);  // the oldest of them
    const QNetworkCookie goes = others.takeAt(least - others.begin());
    store.sinceLogin.erase(IdOf(goes));
    Expire(store, [&](const QNetworkCookie& cookie) { return cookie.hasSameIdentifier(goes); });
  }
}

}  // namespace

QString SiteOf(const QString& domain) {
  const QString host = domain.startsWith(u'.') ? domain.mid(1) : domain;
  if (!QHostAddress(host).isNull()) return host;
  QUrl address;
  address.setHost(host);
  QNetworkCookie wide;
  for (qsizetype dot = host.size(); (dot = host.lastIndexOf(u'.', dot - 1)) > 0;) {
    wide.setDomain(host.mid(dot));
    if (TheStore().jar.validateCookie(wide, address)) return host.mid(dot + 1);
  }
  return host;
}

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
    const auto isIt = [&](const QNetworkCookie& old) { return old.hasSameIdentifier(cookie); };
    const bool isKnown = std::ranges::any_of(store.jar.allCookies(), isIt);
    // One that is over takes its forerunner away.
    if (store.jar.insertCookie(cookie) && !isKnown) {
      if (store.IsOfLogin(cookie)) store.sinceLogin.insert(IdOf(cookie));
      MakeRoomFor(store, cookie);
    }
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
  CallOnWindowThread([] {  // behind the end of visits that are over
    Store& store = TheStore();
    std::lock_guard lock(store.mutex);
    Expire(store, [&](const QNetworkCookie& cookie) {
      return !store.IsOfLogin(cookie) && !store.IsInBrowser(cookie);
    });
  });
}

void SpareCookiesOf(const void* window, TextView url) {
  const QString host = QtUrl(url).host();
  Store& store = TheStore();
  std::lock_guard lock(store.mutex);
  if (!host.isEmpty()) store.inBrowser.emplace(window, SiteOf(host));
}

void SpareNoMoreFor(const void* window) {
  Store& store = TheStore();
  std::lock_guard lock(store.mutex);
  std::erase_if(store.inBrowser, [&](const auto& open) { return open.first == window; });
}

void ClearCookies() {
  Store& store = TheStore();
  std::lock_guard lock(store.mutex);
  store.file.clear();
  store.jar.setAllCookies({});
  store.logins.clear();
  if (store.listener) store.listener({}, {});
}

void KeepCookiesIn(TextView file) {
  Store& store = TheStore();
  std::lock_guard fileLock(store.fileMutex);
  std::lock_guard lock(store.mutex);
  store.file = file;
  Read(ReadFile(file), store);
  store.agreed = KeptLines(store);
  for (const QNetworkCookie& cookie : store.jar.allCookies()) Tell(store, cookie);
}

void ListenToCookies(CookieListener listener) {
  Store& store = TheStore();
  std::lock_guard lock(store.mutex);
  store.listener = std::move(listener);
  for (const QNetworkCookie& cookie : store.jar.allCookies()) Tell(store, cookie);
}

}  // namespace vantorel

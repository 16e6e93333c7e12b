// Cookies as Qt has them and as servers set them. Only included inside platform/.
#pragma once

#include <QNetworkCookie>
#include <QUrl>

#include "toolkit/text.h"

namespace vantorel {

inline QByteArray QtBytes(TextView text) { return {text.data(), qsizetype(text.size())}; }
inline Text TextOfBytes(const QByteArray& bytes) {
  return Text(bytes.data(), size_t(bytes.size()));
}

inline QUrl OverHttps(QUrl url) {
  url.setScheme(QStringLiteral("https"));
  return url;
}

// Whose cookies they are: "shop.com.cn" for "www.shop.com.cn" and for ".shop.com.cn".
QString SiteOf(const QString& domain);
bool BelongsTo(const QNetworkCookie& cookie, const QString& host);
// False for one that would be read back as something else once it is written down: a path from an
// address with "%0A" or ";" in it would add a line or a field.
bool CanBeWrittenDown(const QNetworkCookie& cookie);

// The Set-Cookie value that makes this cookie, and an address that may set it.
struct SetCookie {
  Text url, value;
};
SetCookie SetCookieOf(QNetworkCookie cookie);

}  // namespace vantorel

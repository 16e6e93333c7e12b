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

// The Set-Cookie value that makes this cookie, and an address that may set it.
struct SetCookie {
  Text url, value;
};
SetCookie SetCookieOf(QNetworkCookie cookie);

}  // namespace vantorel

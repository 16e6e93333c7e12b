// Texts as Qt wants them, and back: a file name or a typed text of any language survives. Only
// included inside platform/.
#pragma once

#include <QString>

#include "toolkit/encoding.h"

namespace vantorel {

inline QString QtText(TextView text) {
  const std::u16string units = GbkToUtf16(text);
  return QString::fromUtf16(units.data(), qsizetype(units.size()));
}
inline Text TextOfQt(const QString& text) {
  return Utf16ToGbk({reinterpret_cast<const char16_t*>(text.utf16()), size_t(text.size())},
                    Alike::kKept);
}
// What the user typed or copied, its lines separated by CR LF. Pages and chats put blanks into a
// copied link that look like a space or like nothing.
inline Text TextOfUser(QString text) {
  for (QChar& c : text) {
    if (c.category() == QChar::Separator_Space && c != QChar(0x3000)) c = u' ';
  }
  text.remove(QChar(0x200B)).remove(QChar(0xFEFF)).remove(u'\r');
  return TextOfQt(text.replace(u'\n', QStringLiteral("\r\n")));
}

}  // namespace vantorel

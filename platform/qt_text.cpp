/*
 * Converts between QString and GB18030 bytes with Qt's own converters.
 */
#include "platform/qt_text.h"

#include <QStringConverter>

namespace vantorel {

QString QtText(TextView text) {
  const auto decoded = [&](const char* encoding) -> QString {
    QStringDecoder decoder(encoding, QStringConverter::Flag::Stateless);
    return decoder(QByteArrayView(text.data(), qsizetype(text.size())));
  };
  // One replacement character is enough to have the whole text decoded again as GBK; what that
  // can't read either stays replaced.
  QString result = decoded("GB18030");
  // Only GBK knows the single byte for the euro sign.
  if (result.contains(QChar::ReplacementCharacter)) result = decoded("GBK");
  return result;
}

Text TextOfQt(const QString& text) {
  QStringEncoder encoder("GB18030", QStringConverter::Flag::Stateless);
  const QByteArray bytes = encoder(text);
  return Text(bytes.data(), size_t(bytes.size()));
}

}  // namespace vantorel

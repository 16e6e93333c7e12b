/*
 * Turns a Font into a QFont with a list of families to fall back on, the named one first.
 */
#include "platform/qt_font.h"

#include <QStringList>

#include "platform/qt_text.h"

namespace vantorel {

QFont QtFont(const Font& font) {
  const QStringList sans{QStringLiteral("Microsoft YaHei UI"), QStringLiteral("Noto Sans CJK SC")};
  const QStringList serif{QStringLiteral("SimSun"), QStringLiteral("Noto Serif CJK SC")};
  QStringList families;
  if (!font.name.empty()) families << QtText(font.name);
  families << (font.name == "宋体" || font.name == "仿宋" || font.name == "楷体" ? serif + sans
                                                                                 : sans + serif);
  QFont result(families);
  // 9 points become 12 pixels at 96 dpi. Qt takes no pixel size below 1.
  result.setPixelSize(qMax(1, qRound(font.size * 96.0 / 72)));
  result.setBold(font.bold);
  return result;
}

}  // namespace vantorel

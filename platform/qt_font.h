// Fonts and colours as Qt wants them. Only included inside platform/.
#pragma once

#include <QColor>
#include <QFont>

#include "platform/picture.h"

namespace vantorel {

// Sizes are those of a 96-dpi design. A Chinese font that is not installed is replaced by one
// of its kind.
QFont QtFont(const Font& font);

inline QColor QtColor(Color color) {
  return QColor(int(color & 255), int(color >> 8 & 255), int(color >> 16 & 255));
}
inline Color ColorOfQt(const QColor& color) {
  return Color(color.red()) | Color(color.green()) << 8 | Color(color.blue()) << 16;
}

}  // namespace vantorel

#include <QApplication>

#include "platform/application.h"
#include "platform/qt_font.h"

namespace vantorel {

void UseLook(int) {
  CallOnWindowThread([] { QApplication::setFont(QtFont({})); });
}

}  // namespace vantorel

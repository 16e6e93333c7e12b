// The program's icon: a shop's bag into which something is loaded. Drawn anew for every size.
#pragma once

#include <QIcon>
#include <QImage>

namespace vantorel {

QImage DrawProgramIcon(int size);
QIcon ProgramQIcon();  // 16 to 256 pixels

}  // namespace vantorel

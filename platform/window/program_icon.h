// The program's icon: a shop's bag into which something is loaded. Drawn anew for every size.
#pragma once

#include <QIcon>
#include <QImage>

#include "toolkit/text.h"

namespace vantorel {

QImage DrawProgramIcon(int size);
QIcon ProgramQIcon();  // 16 to 256 pixels
// As a PNG file, for those who want one. Any thread.
bool WriteProgramIcon(TextView path);

}  // namespace vantorel

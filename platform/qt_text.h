// Texts as Qt wants them, and back. Only included inside platform/.
//
// The four-byte sequences of GB18030 stand for what GBK lacks, so a file name or a typed
// text of any language survives the way into a Text and back.
#pragma once

#include <QString>

#include "toolkit/text.h"

namespace vantorel {

QString QtText(TextView text);
Text TextOfQt(const QString& text);

}  // namespace vantorel

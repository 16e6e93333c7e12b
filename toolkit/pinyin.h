// Chinese words in Latin letters, as some sites write them in addresses. Any thread.
#pragma once

#include "toolkit/text.h"

namespace vantorel {

// One reading for each Chinese character, in lower case, without tones and with spaces between
// them: "女装" is "nv zhuang". All other characters go. A character with several readings always
// gets the same one, whatever its word.
Text TextToPinyin(TextView text);

}  // namespace vantorel

// Pictures that the program brings along. Any thread.
#pragma once

#include "platform/picture.h"

namespace vantorel {

const Picture& BuiltInMark();     // 200 x 100, for who has chosen no mark of his own
const Bytes& SamplePhotograph();  // 800 x 800, on which marks are tried out

}  // namespace vantorel

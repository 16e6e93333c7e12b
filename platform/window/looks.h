// What every window starts from: style, font and icon of the program.
#pragma once

namespace vantorel {

void SetUpLooks();  // window thread, once

}  // namespace vantorel

// Makes GoogleTest print GBK texts as readable Chinese.
#pragma once

namespace vantorel {
void PrintGbkReadable();
}

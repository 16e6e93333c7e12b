#include "platform/shortcut.h"

#include "platform/disk.h"
#include "toolkit/search.h"

namespace vantorel {

bool CreateUrlShortcut(TextView path, TextView address) {
  Text file(path);
  if (!EndsWith(file, ".url")) file += ".url";
  // An address from a page must not bring lines of its own.
  const Text line = UpTo(UpTo(address, "\r"), "\n");
  return WriteFile(file, "[InternetShortcut]\r\nURL=" + line + "\r\nIconFile=\r\nIconIndex=0\r\n");
}

}  // namespace vantorel

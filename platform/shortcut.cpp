#include "platform/shortcut.h"

#include "platform/disk.h"
#include "toolkit/search.h"

namespace vantorel {

Text UrlShortcut(TextView address) {
  // An address from a page must not bring lines of its own.
  const Text line = UpTo(UpTo(address, "\r"), "\n");
  return "[InternetShortcut]\r\nURL=" + line + "\r\nIconFile=\r\nIconIndex=0\r\n";
}

bool CreateUrlShortcut(TextView path, TextView address) {
  return WriteFile(EndsWith(path, ".url") ? Text(path) : path + Text(".url"), UrlShortcut(address));
}

}  // namespace vantorel

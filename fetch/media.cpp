#include "fetch/media.h"

#include "platform/disk.h"

namespace vantorel {

bool IsWholePicture(const Bytes& body) {
  return body.raw().substr(0, 1000).find('\0') != TextView::npos;
}

bool IsStyleOrScript(const Bytes& body) {
  const size_t first = body.raw().find_first_not_of(" \t\r\n\xEF\xBB\xBF");
  return first != TextView::npos && body.raw()[first] != '<';
}

Text MediaFileName(TextView name) { return SafeName(name); }

}  // namespace vantorel

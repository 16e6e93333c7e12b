#include "platform/file_address.h"

#include <gio/gio.h>

#include <QSysInfo>
#include <QUrl>

#include "platform/reach.h"

namespace vantorel {
namespace {

std::string PathOfShare(const std::string& address) {
  GFile* const file = g_file_new_for_uri(address.c_str());
  char* const path = g_file_get_path(file);
  const std::string found = path ? path : "";
  g_free(path);
  g_object_unref(file);
  return found;
}

}  // namespace

std::filesystem::path PathOfAddress(const QString& address) {
  const QUrl url(address);
  if (url.isLocalFile()) {
    const QString host = url.host();  // some programs name this machine
    const bool isHere = host.isEmpty() || host == u"localhost" ||
                        host.compare(QSysInfo::machineHostName(), Qt::CaseInsensitive) == 0;
    return isHere ? url.path(QUrl::FullyDecoded).toStdU16String() : std::u16string();
  }
  // Most that comes here is pasted text, "Size:M", and the web's own addresses.
  const bool namesServer = !url.scheme().isEmpty() && !url.host().isEmpty();
  if (!namesServer || url.scheme().startsWith(u"http")) return {};
  // The desktop's own service answers, not the server; but it may hang too.
  auto answer = AskAside([text = address.toStdString()] { return PathOfShare(text); });
  const bool answers = answer.wait_for(std::chrono::seconds(3)) == std::future_status::ready;
  return answers ? answer.get() : std::string();
}

}  // namespace vantorel

/*
 * Registers itself with Qt for web and file addresses, so that QDesktopServices::openUrl() calls
 * Take instead of starting a program.
 */
#include "tests/support/opened_things.h"

#include <QDesktopServices>

namespace vantorel {
namespace {

const QString kSchemes[] = {QStringLiteral("http"), QStringLiteral("https"),
                            QStringLiteral("file")};

}  // namespace

OpenedThings::OpenedThings() {
  for (const QString& scheme : kSchemes) QDesktopServices::setUrlHandler(scheme, this, "Take");
}

OpenedThings::~OpenedThings() {
  for (const QString& scheme : kSchemes) QDesktopServices::unsetUrlHandler(scheme);
}

void OpenedThings::Take(const QUrl& address) {
  // The encoded form writes Chinese letters as percent codes.
  addresses.push_back(address.toEncoded().toStdString());
}

}  // namespace vantorel

// Stands in for the user's own programs: keeps the addresses of what would have been opened.
#pragma once

#include <QObject>
#include <QUrl>

#include "toolkit/text.h"

namespace vantorel {

class OpenedThings : public QObject {
  Q_OBJECT

 public:
  OpenedThings();
  ~OpenedThings() override;

  std::vector<Text> addresses;

 private:
  Q_INVOKABLE void Take(const QUrl& address);
};

}  // namespace vantorel

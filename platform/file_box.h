// The box in which the user chooses files or a folder. Window thread only.
#pragma once

#include <QFileDialog>

namespace vantorel {

// `AnyFile` is one to save to. Without a title it has that of its mode. It opens in `folder` if
// that is there, else where the last one was. A server that has gone holds it up for a second or
// two.
QFileDialog* NewFileBox(QWidget* above, QFileDialog::FileMode mode, const QStringList& filters,
                        const QString& title = {}, const QString& folder = {});

}  // namespace vantorel

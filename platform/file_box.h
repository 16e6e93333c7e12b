// The box in which the user chooses files or a folder. Window thread only.
#pragma once

#include <QFileDialog>

namespace vantorel {

// `AnyFile` is one to save to. Without a title it has that of its mode.
QFileDialog* NewFileBox(QWidget* above, QFileDialog::FileMode mode, const QStringList& filters,
                        const QString& title = {});

}  // namespace vantorel

#include "platform/file_box.h"

#include <QSplitter>
#include <QTreeView>

namespace vantorel {

QFileDialog* NewFileBox(QWidget* above, QFileDialog::FileMode mode, const QStringList& filters,
                        const QString& title) {
  auto* const box = new QFileDialog(above, title);
  // The boxes of some desktops can't be closed for a worker, or don't speak Chinese.
  box->setOption(QFileDialog::DontUseNativeDialog);
  box->setOption(QFileDialog::HideNameFilterDetails);
  box->setNameFilters(filters);
  if (mode == QFileDialog::AnyFile) box->setAcceptMode(QFileDialog::AcceptSave);
  box->setFileMode(mode);
  box->setOption(QFileDialog::ShowDirsOnly, mode == QFileDialog::Directory);
  box->resize(820, 560);
  if (auto* const parts = box->findChild<QSplitter*>()) parts->setSizes({130, 670});
  if (auto* const list = box->findChild<QTreeView*>()) {  // room for names, sizes and dates
    list->hideColumn(2);
    const int widths[] = {390, 90, 0, 170};
    for (int column = 0; column < 4; ++column) list->setColumnWidth(column, widths[column]);
  }
  return box;
}

}  // namespace vantorel

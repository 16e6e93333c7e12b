#include "platform/file_box.h"

#include <QFile>
#include <QListView>
#include <QRegularExpression>
#include <QSplitter>
#include <QStandardPaths>
#include <QStyledItemDelegate>
#include <QTreeView>
#include <filesystem>

#include "platform/disk.h"
#include "platform/qt_text.h"
#include "platform/reach.h"
#include "platform/settings.h"

namespace vantorel {
namespace {

constexpr std::chrono::milliseconds kPatience{1000};
constexpr TextView kSection = "文件框", kLastFolderKey = "上次位置";

QStringList FoldersThatAnswer(const QStringList& paths) {
  std::vector<std::future<bool>> answers;
  for (const QString& path : paths) {
    answers.push_back(AskAside([path = TextOfQt(path)] { return FolderExists(path); }));
  }
  const auto end = std::chrono::steady_clock::now() + kPatience;
  QStringList folders;
  for (qsizetype i = 0; i < paths.size(); ++i) {
    std::future<bool>& answer = answers[size_t(i)];
    if (answer.wait_until(end) == std::future_status::ready && answer.get()) folders << paths[i];
  }
  return folders;
}

// Where GNOME's and XFCE's file managers put the shares that they have opened. ListFolders would
// ask each of them, and find none when one has gone.
QStringList OpenedShares() {
  const QString all =
      QStandardPaths::writableLocation(QStandardPaths::RuntimeLocation) + QStringLiteral("/gvfs");
  auto shares = AskAside([folder = QFile::encodeName(all).toStdString()] {
    QStringList found;
    std::error_code failed;
    for (std::filesystem::directory_iterator i(folder, failed), end; !failed && i != end;
         i.increment(failed)) {
      found << QFile::decodeName(i->path().c_str());
    }
    return found;
  });
  return shares.wait_for(kPatience) == std::future_status::ready ? shares.get() : QStringList();
}

// QStorageInfo would ask each disk for its size, and wait for those that have gone.
QStringList MountedDisks() {
  static const QRegularExpression usual(QStringLiteral("^(/run)?/(media|mnt)/"));
  QStringList disks;
  QFile table(QStringLiteral("/proc/self/mountinfo"));
  if (!table.open(QIODevice::ReadOnly)) return disks;
  for (const QByteArray& line : table.readAll().split('\n')) {
    QByteArray folder = line.split(' ').value(4);
    const QString path = QFile::decodeName(folder.replace("\\040", " ").replace("\\134", "\\"));
    if (usual.match(path).hasMatch()) disks << path;
  }
  return disks;
}

// "photo (nas)" for a share, whose folder is called "smb-share:server=nas,share=photo".
class PlaceNames : public QStyledItemDelegate {
 public:
  using QStyledItemDelegate::QStyledItemDelegate;

  QString displayText(const QVariant& value, const QLocale&) const override {
    static const QRegularExpression server(
        QStringLiteral("^[a-z0-9-]+:.*\\b(server|host)=([^,]+)"));
    static const QRegularExpression share(QStringLiteral("\\bshare=([^,]+)"));
    const QString folder = value.toString(), from = server.match(folder).captured(2);
    const QString name = QUrl::fromPercentEncoding(share.match(folder).captured(1).toUtf8());
    if (from.isEmpty()) return folder;
    return name.isEmpty() ? from : QStringLiteral("%1 (%2)").arg(name, from);
  }
};

class FileBox : public QFileDialog {
 public:
  // Qt opens a box, in other programs too, with the folder and the side bar of the last one, and
  // waits until both have answered. So what may go away is neither taken from it nor left to it.
  FileBox(QWidget* above, const QString& title) : QFileDialog(above, title, QDir::currentPath()) {}
  ~FileBox() override {
    StoreSetting(kSection, kLastFolderKey, TextOfQt(directory().path()));
    setDirectory(QDir::homePath());
    QList<QUrl> places = sidebarUrls();
    places.removeIf([this](const QUrl& place) { return added_.contains(place); });
    setSidebarUrls(places);
  }

  // Opens in that folder, or where the last box was.
  void Open(const QString& folder) {
    QStringList places;
    for (const auto kind : {QStandardPaths::DesktopLocation, QStandardPaths::DownloadLocation,
                            QStandardPaths::PicturesLocation}) {
      places << QStandardPaths::writableLocation(kind);
    }
    places << MountedDisks() << OpenedShares();
    const QString last = QtText(Setting(kSection, kLastFolderKey));
    QStringList asked = places + history() + QStringList{last, folder};
    asked.removeDuplicates();
    const QStringList there = FoldersThatAnswer(asked);
    const auto isAway = [&](const QString& path) { return !there.contains(path); };
    QList<QUrl> shown = sidebarUrls();
    places.removeIf(isAway);
    for (const QString& place : places) {
      const QUrl url = QUrl::fromLocalFile(place);
      if (shown.contains(url)) continue;
      shown << url;
      added_ << url;
    }
    setSidebarUrls(shown);
    QStringList recent = history();
    recent.removeIf(isAway);
    setHistory(recent);
    const QString& start = there.contains(folder) ? folder : last;
    if (there.contains(start)) setDirectory(start);
  }

 private:
  QList<QUrl> added_;
};

}  // namespace

QFileDialog* NewFileBox(QWidget* above, QFileDialog::FileMode mode, const QStringList& filters,
                        const QString& title, const QString& folder) {
  auto* const box = new FileBox(above, title);
  // The boxes of some desktops can't be closed for a worker, or don't speak Chinese.
  box->setOption(QFileDialog::DontUseNativeDialog);
  box->setOption(QFileDialog::HideNameFilterDetails);
  box->setNameFilters(filters);
  if (mode == QFileDialog::AnyFile) box->setAcceptMode(QFileDialog::AcceptSave);
  box->setFileMode(mode);
  box->setOption(QFileDialog::ShowDirsOnly, mode == QFileDialog::Directory);
  box->resize(820, 560);
  if (auto* const parts = box->findChild<QSplitter*>()) parts->setSizes({160, 640});
  if (auto* const list = box->findChild<QTreeView*>()) {  // room for names, sizes and dates
    list->hideColumn(2);
    const int widths[] = {360, 90, 0, 170};
    for (int column = 0; column < 4; ++column) list->setColumnWidth(column, widths[column]);
  }
  if (auto* const places = box->findChild<QListView*>(QStringLiteral("sidebar"))) {
    places->setItemDelegate(new PlaceNames(places));
  }
  box->Open(folder);
  return box;
}

}  // namespace vantorel

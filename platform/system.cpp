#include "platform/system.h"

#include <QClipboard>
#include <QCryptographicHash>
#include <QDesktopServices>
#include <QDir>
#include <QGuiApplication>
#include <QProcess>
#include <QScreen>
#include <QSoundEffect>
#include <QStandardPaths>
#include <QTemporaryFile>
#include <QUrl>
#include <atomic>

#include "platform/application.h"
#include "platform/disk.h"
#include "platform/qt_text.h"
#include "platform/shared.h"
#include "platform/window/program_icon.h"

namespace vantorel {
namespace {

SharedText& TestsFolder() {
  static auto* const folder = new SharedText;  // workers may still ask when the program ends
  return *folder;
}

// The folder is there afterwards.
Text OwnFolder(const QString& usual, TextView inTests) {
  const Text tests = TestsFolder();
  const Text folder = tests.empty() ? TextOfQt(usual) : tests + "\\" + Text(inTests);
  CreateFolder(folder);
  return folder;
}

QString UserFolder(QStandardPaths::StandardLocation kind) {
  return QStandardPaths::writableLocation(kind) + QStringLiteral("/vantorel");
}

QString FolderOfProgram() {
  const QString own = QCoreApplication::applicationDirPath();
  // Only trying tells: rights alone say little on Windows.
  const bool writable = QTemporaryFile(own + QStringLiteral("/XXXXXX.tmp")).open();
  return writable ? own : UserFolder(QStandardPaths::GenericDataLocation);
}

bool Open(const QUrl& url) {
  return CallOnWindowThread([url] { return QDesktopServices::openUrl(url); });
}

bool OpenExisting(TextView path) { return Open(QUrl(QtText(FileUrl(path)))); }

#ifndef Q_OS_WIN
// A value in a .desktop file.
QString Escaped(QString value) {
  value.replace(u'\\', QStringLiteral("\\\\"));
  value.replace(u'\n', u' ');
  return value.remove(u'\r');
}

// One word of its command line.
QString Quoted(const QString& word) {
  QString quoted;
  for (const QChar c : word) {
    if (QStringView(u"\"`$\\").contains(c)) quoted += u'\\';
    if (c == u'%') quoted += u'%';
    quoted += c;
  }
  return u'"' + quoted + u'"';
}

// XFCE warns of an entry whose checksum it wasn't told, GNOME of one that isn't called trusted.
// Other desktops have no `gio`, and need none.
void TellThatItIsTrusted(const QString& file, const QByteArray& content) {
  const QByteArray sum = QCryptographicHash::hash(content, QCryptographicHash::Sha256).toHex();
  const QStringList marks[] = {
      {QStringLiteral("metadata::xfce-exe-checksum"), QString::fromLatin1(sum)},
      {QStringLiteral("metadata::trusted"), QStringLiteral("true")}};
  for (const QStringList& mark : marks) {
    QProcess gio;
    gio.setProgram(QStringLiteral("gio"));
    gio.setArguments(QStringList{QStringLiteral("set"), file} + mark);
    gio.setStandardErrorFile(QProcess::nullDevice());
    gio.startDetached();
  }
}
#endif

void AskForPowerOff() {
#ifdef Q_OS_WIN
  QProcess::startDetached(QStringLiteral("shutdown"),
                          {QStringLiteral("/s"), QStringLiteral("/t"), QStringLiteral("0")});
#else
  QProcess::startDetached(QStringLiteral("systemctl"), {QStringLiteral("poweroff")});
#endif
}
std::atomic<void (*)()> g_powerOff = AskForPowerOff;

}  // namespace

Text SettingsFolder() {
#ifdef Q_OS_WIN
  const QString usual = qEnvironmentVariable("SystemRoot");
#else
  const QString usual = UserFolder(QStandardPaths::GenericConfigLocation);
#endif
  return OwnFolder(usual, "settings");
}

Text ProgramFolder() {
  static const QString usual = FolderOfProgram();
  return OwnFolder(usual, "program");
}

Text DesktopFolder() {
  return OwnFolder(QStandardPaths::writableLocation(QStandardPaths::DesktopLocation), "desktop");
}

Text ProgramFile() { return TextOfQt(QCoreApplication::applicationFilePath()); }

void UseFoldersUnder(TextView folder) { TestsFolder() = Text(folder); }

bool OpenAddress(TextView url) {
  const QUrl address(QtText(url).trimmed());
  const bool isWeb = address.scheme() == u"http" || address.scheme() == u"https";
  return isWeb && !address.host().isEmpty() && Open(address);
}

bool OpenFile(TextView path) {
  return FileExists(path) && !FolderExists(path) && OpenExisting(path);
}

bool OpenFolder(TextView path) { return FolderExists(path) && OpenExisting(path); }

bool StartProgram(TextView path) {
  std::error_code failed;
  const std::filesystem::path program = std::filesystem::absolute(NativePath(path), failed);
  return !failed &&
         QProcess::startDetached(QString::fromStdU16String(program.u16string()), QStringList());
}

bool CreateDesktopShortcut(TextView name, TextView description) {
#ifdef Q_OS_WIN
  const Text link = DesktopFolder() + "\\" + SafeName(name) + ".lnk";
  return QFile::link(QCoreApplication::applicationFilePath(), QtText(link));
#else
  const Text icon = SettingsFolder() + "\\Vantorel.png";
  WriteProgramIcon(icon);
  const QString entry = QStringLiteral(
                            "[Desktop Entry]\nType=Application\nName=%1\nComment=%2\n"
                            "Exec=%3\nIcon=%4\nTerminal=false\n")
                            .arg(Escaped(QtText(name)), Escaped(QtText(description)),
                                 Escaped(Quoted(QCoreApplication::applicationFilePath())),
                                 Escaped(QString::fromStdU16String(NativePath(icon).u16string())));
  const QByteArray content = entry.toUtf8();
  // GNOME shows no icons on its desktop, but this one among its programs.
  const Text menu = OwnFolder(
      QStandardPaths::writableLocation(QStandardPaths::ApplicationsLocation), "applications");
  for (const Text& folder : {DesktopFolder(), menu}) {
    const Text link = folder + "\\" + SafeName(name) + ".desktop";
    if (!WriteFile(link, Bytes(content.toStdString()))) return false;
    // Desktops start only entries that may be executed.
    std::error_code failed;
    const std::filesystem::path file = NativePath(link);
    std::filesystem::permissions(file, std::filesystem::perms::owner_exec,
                                 std::filesystem::perm_options::add, failed);
    if (failed) return false;
    TellThatItIsTrusted(QString::fromStdU16String(file.u16string()), content);
  }
  return true;
#endif
}

Text ClipboardText() {
  return CallOnWindowThread([] { return TextOfUser(QGuiApplication::clipboard()->text()); });
}

void SetClipboardText(TextView text) {
  CallOnWindowThread(
      [text = QtText(text).remove(u'\r')] { QGuiApplication::clipboard()->setText(text); });
}

void PlaySound(const Bytes& wave) {
  PostToWindowThread([data = QByteArray(wave.data(), qsizetype(wave.size()))] {
    auto* const sound = new QSoundEffect(qApp);
    QObject::connect(sound, &QSoundEffect::playingChanged, sound, [sound] {
      if (!sound->isPlaying()) sound->deleteLater();
    });
    const QByteArray address = "data:audio/wav;base64," + data.toBase64();
    sound->setSource(QUrl(QString::fromLatin1(address)));
    sound->play();
  });
}

void PowerOff() { g_powerOff.load()(); }

void PowerOffWith(void (*instead)()) { g_powerOff = instead; }

ScreenSize ScreenArea() {
  return CallOnWindowThread([] {
    const QSize size = QGuiApplication::primaryScreen()->availableSize();
    return ScreenSize{size.width(), size.height()};
  });
}

}  // namespace vantorel

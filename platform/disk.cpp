#include "platform/disk.h"

#include <QCryptographicHash>
#include <QDir>
#include <QFile>
#include <QFileInfo>
#include <QUrl>
#include <QUuid>
#include <algorithm>
#include <fstream>
#include <mutex>
#include <optional>
#include <system_error>

#ifdef Q_OS_WIN
#include <io.h>
#else
#include <fcntl.h>
#include <sys/file.h>
#include <unistd.h>
#endif

#include "platform/file_address.h"
#include "platform/qt_text.h"
#include "platform/worker.h"
#include "toolkit/names.h"

namespace vantorel {
namespace {

namespace fs = std::filesystem;

// Files that are being written carry this in front; no listing shows them.
constexpr char kUnfinished[] = ".unfinished-";

// Names from archives that were packed on Windows may be no UTF-8; path's own conversion throws.
QString QtPath(const fs::path& path) { return QUtf8StringView(path.u8string()).toString(); }

constexpr auto kOwner = QFileDevice::ReadOwner | QFileDevice::WriteOwner;
constexpr auto kEveryone = kOwner | QFileDevice::ReadGroup | QFileDevice::ReadOther;

struct Kind {
  QFileDevice::Permissions permissions;
  bool waitsForDisk;  // so that it outlasts a power failure
  // GNOME's file servers let a writer go on after somebody has read the file only if he appends.
  QIODevice::OpenMode order = QIODevice::Append;
};
constexpr Kind kPrivate{kOwner, true}, kText{kEveryone, true};
// Pictures and videos can be fetched again; waiting would take longer than all work on them.
constexpr Kind kDownload{kEveryone, false}, kInPieces{kEveryone, false, QIODevice::NotOpen};

bool Finish(QFile& file, bool waitForDisk) {
#ifdef Q_OS_WIN
  const bool written = !waitForDisk || _commit(file.handle()) == 0;
#else
  const bool written = !waitForDisk || fsync(file.handle()) == 0;
#endif
  file.close();  // some disks tell only now that they are full
  return written && file.error() == QFileDevice::NoError;
}

#ifndef Q_OS_WIN
// False when another program holds the file. Windows' file servers say so by EACCES.
bool Lock(int handle, int how) {
  return flock(handle, LOCK_EX | how) == 0 || (errno != EWOULDBLOCK && errno != EACCES);
}
#endif

// Says that an unfinished file is being written, for as long as the object or its program lives.
// Windows needs none: it removes no file that is open.
class InUse {
 public:
  // By its writer, who goes on after that: many file servers take no more from a handle once the
  // file has been opened a second time.
  explicit InUse([[maybe_unused]] const QFile& written) {
#ifndef Q_OS_WIN
    Hold(fcntl(written.handle(), F_DUPFD_CLOEXEC, 0));
#endif
  }
  // By somebody who would remove it. Only a file that can be written can be locked everywhere, and
  // GNOME opens those of its servers for more than reading only to append.
  explicit InUse([[maybe_unused]] const fs::path& leftover) {
#ifndef Q_OS_WIN
    Hold(open(leftover.c_str(), O_RDWR | O_APPEND | O_CLOEXEC | O_NOFOLLOW | O_NONBLOCK));
#endif
  }
  ~InUse() {
    if (handle_ >= 0) close(handle_);
  }
  InUse(const InUse&) = delete;
  InUse& operator=(const InUse&) = delete;

  bool isOurs() const { return isOurs_; }

 private:
  void Hold(int handle) {
    handle_ = handle;
    isOurs_ = handle >= 0 && Lock(handle, LOCK_NB);
  }

  int handle_ = -1;
  bool isOurs_ = true;
};

// A new file in the folder of its target; it is removed unless it takes the target's place.
class FileBeside {
 public:
  FileBeside(const fs::path& folder, const Kind& kind) : kind_(kind) {
    // Until it is marked, another program may take it for a leftover; then a new one is made.
    for (int tries = 0; tries < 3; ++tries) {
      path_ = folder / (kUnfinished + QUuid::createUuid().toString(QUuid::Id128).toStdString());
      file.setFileName(QtPath(path_));
      constexpr auto kNew = QIODevice::ReadWrite | QIODevice::NewOnly | QIODevice::Unbuffered;
      if (!file.open(kNew | kind.order, kind.permissions)) return;
      if (inUse_.emplace(file).isOurs() && file.exists()) return;
      file.close();
      file.remove();
    }
  }
  ~FileBeside() {
    file.close();
    std::error_code gone;  // finds nothing when all went well
    fs::remove(path_, gone);
  }

  bool TakePlaceOf(const fs::path& target) {
    const QFileInfo there(QtPath(target));
    if (there.exists() && !there.isWritable()) return false;  // the user protects it
    if (!file.isOpen() || !Finish(file, kind_.waitsForDisk)) return false;
    std::error_code failed;
    fs::rename(path_, target, failed);
    return !failed;
  }

  QFile file;

 private:
  const Kind kind_;
  fs::path path_;
  std::optional<InUse> inUse_;
};

template <class Fill>
bool Replace(const fs::path& target, const Kind& kind, Fill fill) {
  if (target.empty()) return false;
  FileBeside beside(target.parent_path(), kind);
  return beside.file.isOpen() && fill(beside.file) && beside.TakePlaceOf(target);
}

bool Write(TextView path, std::string_view content, const Kind& kind) {
  return Replace(NativePath(path), kind, [&](QFile& file) {
    return file.write(content.data(), qint64(content.size())) == qint64(content.size());
  });
}

std::vector<Text> List(TextView folder, bool folders) {
  std::vector<Text> names;
  std::error_code failed;
  for (fs::directory_iterator entry(NativePath(folder), failed), end; !failed && entry != end;
       entry.increment(failed)) {
    std::error_code unknown;
    Text name = PathText(entry->path().filename());
    if (entry->is_directory(unknown) == folders && !name.starts_with(kUnfinished))
      names.push_back(std::move(name));
  }
  std::sort(names.begin(), names.end());
  return names;
}

bool FitsIntoNames(char32_t c) {
  switch (QChar::category(c)) {
    case QChar::Other_Control:
    case QChar::Other_Format:  // these turn the direction or can't be seen
    case QChar::Other_Surrogate:
    case QChar::Separator_Line:
    case QChar::Separator_Paragraph: return false;
    default: return std::u32string_view(U"\\/:*?\"<>|").find(c) == std::u32string_view::npos;
  }
}

bool IsDotOrBlank(char32_t c) { return c == U'.' || QChar::isSpace(c); }

// In the units of the system that allows least: 255 bytes of UTF-8, less what is put behind
// a name later (an ending, the number of a free name).
constexpr size_t kLongestName = 230;

// A name that is cut keeps its ending.
void Shorten(std::u32string& name) {
  const size_t dot = name.rfind(U'.');
  std::u32string ending;
  if (dot != name.npos && name.size() - dot <= 6) ending = name.substr(dot);
  name.resize(std::min(name.size() - ending.size(), kLongestName));
  while (size_t(QString::fromStdU32String(name).toUtf8().size()) > kLongestName) name.pop_back();
  name += ending;
}

}  // namespace

fs::path NativePath(TextView path) {
  QString native = QtText(path);
  if (native.contains(QChar(0))) return {};  // the system would end the path there
#ifndef Q_OS_WIN
  native.replace(u'\\', u'/');
  if (native == u"~" || native.startsWith(u"~/")) native.replace(0, 1, QDir::homePath());
  // A path with a drive letter names nothing here; taken as it stands, it would be a folder
  // "D:" wherever the program was started.
  if (native.size() >= 2 && native[1] == u':' && native[0].isLetter()) return {};
  // So would an address be, also one that was put behind a path: "~/图片smb://nas/photo".
  if (native.contains(u"://")) return PathOfAddress(native);
#endif
  return fs::path(native.toStdU16String());
}

Text PathText(const fs::path& path) { return TextOfQt(QtPath(path)); }

Text ShownPath(TextView path) {
  const fs::path native = NativePath(path);
  return native.empty() ? Text(path) : PathText(native.lexically_normal());
}

Text FileUrl(TextView path) {
  std::error_code failed;
  const fs::path native = NativePath(path);
  if (native.empty()) return {};
  // In markup a quote would end it, and "&lt;" would be "<".
  return QUrl::fromLocalFile(QtPath(fs::absolute(native, failed)))
      .toEncoded(QUrl::FullyEncoded)
      .replace("'", "%27")
      .replace("&", "%26")
      .toStdString();
}

bool FileExists(TextView path) {
  std::error_code failed;
  return fs::exists(NativePath(path), failed);
}

bool FolderExists(TextView path) {
  std::error_code failed;
  return fs::is_directory(NativePath(path), failed);
}

bool IsSymbolicLink(TextView path) {
  std::error_code failed;
  return fs::is_symlink(NativePath(path), failed);
}

int64_t FileSize(TextView path) {
  std::error_code failed;
  const auto size = fs::file_size(NativePath(path), failed);
  return failed ? 0 : int64_t(size);
}

bool CreateFolder(TextView path) {
  std::error_code failed;
  fs::create_directories(NativePath(path), failed);
  return FolderExists(path);
}

Bytes ReadFile(TextView path, size_t most) {
  const fs::path native = NativePath(path);
  std::error_code failed;
  const auto size = fs::file_size(native, failed);  // fails for what is no file
  if (failed || size > most) return {};
  std::ifstream file(native, std::ios::binary);
  std::string content(size, '\0');
  file.read(content.data(), std::streamsize(size));
  content.resize(size_t(file.gcount()));
  return Bytes(std::move(content));
}

bool WriteFile(TextView path, const Bytes& content) {
  return Write(path, content.raw(), kDownload);
}

bool WriteFile(TextView path, TextView text) { return Write(path, text, kText); }

bool WritePrivateFile(TextView path, const Bytes& content) {
  return Write(path, content.raw(), kPrivate);
}

bool WriteFileInPieces(TextView path, const std::function<bool(const WritePiece&)>& fill) {
  return Replace(NativePath(path), kInPieces, [&](QFile& file) {
    std::mutex mutex;
    return fill([&](int64_t at, std::string_view piece) {
      std::lock_guard lock(mutex);
      return file.seek(at) &&
             file.write(piece.data(), qint64(piece.size())) == qint64(piece.size());
    });
  });
}

bool AppendToPrivateFile(TextView path, TextView text) {
  // One at a time, so that taking back a part that was cut short takes nobody else's.
  static std::mutex appending;
  std::lock_guard lock(appending);
  const fs::path native = NativePath(path);
  if (native.empty()) return false;
  QFile file(QtPath(native));
  if (!file.open(QIODevice::Append | QIODevice::Unbuffered, kOwner)) return false;
  const qint64 before = file.size();
  if (file.write(text.data(), qint64(text.size())) == qint64(text.size())) return true;
  file.resize(before);
  return false;
}

struct UnfinishedFile::State : FileBeside {
  using FileBeside::FileBeside;
  int64_t size = 0;
};

UnfinishedFile::UnfinishedFile(TextView folder)
    : state_(std::make_unique<State>(NativePath(folder), kDownload)) {}

UnfinishedFile::~UnfinishedFile() = default;

bool UnfinishedFile::Append(std::string_view piece) {
  QFile& file = state_->file;
  if (!file.isOpen()) return false;
  state_->size += int64_t(piece.size());
  return file.write(piece.data(), qint64(piece.size())) == qint64(piece.size());
}

int64_t UnfinishedFile::size() const { return state_->size; }

std::string UnfinishedFile::Read(int64_t at, size_t most) {
  ThrowIfStopped();
  QFile& file = state_->file;
  return file.isOpen() && file.seek(at) ? file.read(qint64(most)).toStdString() : std::string();
}

bool UnfinishedFile::IsSameAs(TextView path) {
  QFile other(QtPath(NativePath(path)));
  if (FileSize(path) != size() || !other.open(QIODevice::ReadOnly)) return false;
  constexpr int64_t kPart = 1 << 20;
  for (int64_t at = 0; at < size(); at += kPart) {
    if (Read(at, kPart) != other.read(kPart).toStdString()) return false;
  }
  return true;
}

bool UnfinishedFile::Name(TextView path) { return state_->TakePlaceOf(NativePath(path)); }

FileLock::FileLock([[maybe_unused]] TextView path, [[maybe_unused]] Wait wait) {
#ifndef Q_OS_WIN
  handle_ = open(NativePath(path).c_str(), O_RDWR | O_CREAT | O_CLOEXEC | O_NOFOLLOW, 0600);
  held_ = handle_ < 0 || Lock(handle_, wait == kNever ? LOCK_NB : 0);
#endif
}

FileLock::~FileLock() {
#ifndef Q_OS_WIN
  if (handle_ >= 0) close(handle_);
#endif
}

void RemoveUnfinishedFiles(TextView folder) {
  const fs::path::string_type front = fs::path(kUnfinished).native();
  std::error_code failed, stays;
  for (fs::directory_iterator entry(NativePath(folder), failed), end; !failed && entry != end;
       entry.increment(failed)) {
    const fs::path& path = entry->path();
    if (!path.filename().native().starts_with(front) || !entry->is_regular_file(stays)) continue;
    if (const InUse mark(path); mark.isOurs()) fs::remove(path, stays);
  }
}

bool RemoveFile(TextView path) {
  std::error_code failed;
  const fs::path native = NativePath(path);
  return !fs::is_directory(fs::symlink_status(native, failed)) && fs::remove(native, failed);
}

void RemoveEmptyFolders(TextView folder) {
  std::error_code notEmpty;
  const fs::path native = NativePath(folder);
  if (!fs::is_directory(fs::symlink_status(native, notEmpty))) return;
  for (const Text& name : ListFolders(folder)) RemoveEmptyFolders(Text(folder) + "\\" + name);
  fs::remove(native, notEmpty);
}

bool CopyFileTo(TextView from, TextView to) {
  QFile source(QtPath(NativePath(from)));
  if (!source.open(QIODevice::ReadOnly | QIODevice::Unbuffered)) return false;
  return Replace(NativePath(to), kDownload, [&](QFile& copy) {
    std::string part(1 << 20, '\0');
    for (;;) {
      const qint64 read = source.read(part.data(), qint64(part.size()));
      if (read <= 0) return read == 0;
      if (copy.write(part.data(), read) != read) return false;
    }
  });
}

std::vector<Text> ListFiles(TextView folder) { return List(folder, false); }

std::vector<Text> ListFolders(TextView folder) { return List(folder, true); }

Text Md5Hex(const Bytes& bytes) {
  const QByteArrayView view(bytes.data(), qsizetype(bytes.size()));
  return QCryptographicHash::hash(view, QCryptographicHash::Md5).toHex().toStdString();
}

Text SafeName(TextView outside) {
  std::u32string name = QtText(outside).toStdU32String();
  std::ranges::replace(name, U'*', U'X');
  std::erase_if(name, [](char32_t c) { return !FitsIntoNames(c); });
  Shorten(name);
  while (!name.empty() && IsDotOrBlank(name.back())) name.pop_back();
  name.erase(name.begin(), std::find_if_not(name.begin(), name.end(), IsDotOrBlank));
  const Text result = TextOfQt(QString::fromStdU32String(name));
  return IsDeviceName(result) ? Text() : result;
}

}  // namespace vantorel

#include "platform/settings.h"

#include <algorithm>
#include <filesystem>
#include <unordered_map>

#include "platform/disk.h"
#include "toolkit/search.h"

namespace vantorel {
namespace {

using FileTime = std::filesystem::file_time_type;

TextView WithoutBlanks(TextView text) {
  const size_t begin = text.find_first_not_of(" \t\r");
  if (begin == text.npos) return {};
  return text.substr(begin, text.find_last_not_of(" \t\r") + 1 - begin);
}

bool IsQuoted(TextView value) {
  return value.size() > 1 && (value[0] == '"' || value[0] == '\'') && value.back() == value[0];
}

struct Line {
  enum Kind { kOther, kSection, kKey } kind = kOther;
  TextView name, value;
  size_t begin, end;  // without the line break
  size_t next;
};

std::vector<Line> LinesOf(TextView content) {
  std::vector<Line> lines;
  for (size_t begin = 0; begin < content.size(); begin = lines.back().next) {
    size_t end = std::min(content.find('\n', begin), content.size());
    const size_t next = std::min(end + 1, content.size());
    if (end > begin && content[end - 1] == '\r') --end;
    Line line{.begin = begin, .end = end, .next = next};
    const TextView text = WithoutBlanks(content.substr(begin, end - begin));
    const size_t equals = text.find('=');
    if (text.starts_with('[')) {
      line.kind = Line::kSection;
      line.name = WithoutBlanks(text.substr(1, Find(text, "]") - 1));
    } else if (equals != text.npos && !text.starts_with(';')) {
      line.kind = Line::kKey;
      line.name = WithoutBlanks(text.substr(0, equals));
      line.value = WithoutBlanks(text.substr(equals + 1));
    }
    lines.push_back(line);
  }
  return lines;
}

Text Address(TextView section, TextView key) { return LowerCase(Text(section) + "\n" + Text(key)); }

// What the file said when it was last read. Pictures ask for some twenty keys each.
struct Values {
  std::mutex mutex;
  std::filesystem::path file;
  FileTime time;
  uintmax_t size = 0;
  bool settled = false;
  std::unordered_map<Text, Text> byAddress;
};
Values& LastRead() {
  static auto* const values = new Values;  // workers may still ask when the program ends
  return *values;
}

// Two writes within one step of the file system's clock can't be told apart.
constexpr std::chrono::milliseconds kClockStep{50};

void ReadAgainIfChanged(Values& values, TextView path) {
  const std::filesystem::path file = NativePath(path);
  std::error_code failed;
  const FileTime time = std::filesystem::last_write_time(file, failed);
  const uintmax_t size = std::filesystem::file_size(file, failed);
  if (values.settled && !failed && values.file == file && values.time == time &&
      values.size == size)
    return;
  values.file = file;
  values.time = time;
  values.size = size;
  values.settled = !failed && FileTime::clock::now() - time > kClockStep;
  values.byAddress.clear();
  const Bytes content = ReadFile(path);
  TextView section;
  for (const Line& line : LinesOf(content.raw())) {
    if (line.kind == Line::kSection) section = line.name;
    if (line.kind != Line::kKey) continue;
    const TextView value = line.value;
    values.byAddress.emplace(Address(section, line.name),
                             IsQuoted(value) ? value.substr(1, value.size() - 2) : value);
  }
}

// A reader drops blanks at the ends and one pair of quotes, so what has them gets another.
Text Stored(TextView value) {
  Text stored;
  for (const char c : value) {
    if (c == '\n') stored += ' ';  // one line is all that a value has
    if (c != '\n' && c != '\r' && c != '\0') stored += c;
  }
  if (IsQuoted(stored) || WithoutBlanks(stored).size() < stored.size()) {
    stored = "\"" + stored + "\"";
  }
  return stored;
}

// Changes the key where it stands, else adds it to its section.
void Put(std::string& content, TextView section, TextView key, TextView value) {
  const std::string setting = Text(key) + "=" + Stored(value);
  bool inSection = false;
  size_t behind = kNotFound;  // the last line of the section
  for (const Line& line : LinesOf(content)) {
    if (line.kind == Line::kSection) inSection = SameText(line.name, section);
    if (!inSection) continue;
    if (line.kind == Line::kKey && SameText(line.name, key)) {
      content.replace(line.begin, line.end - line.begin, setting);
      return;
    }
    if (line.end > line.begin) behind = line.next;
  }
  std::string added = setting + "\r\n";
  if (behind == kNotFound) {
    added = "[" + Text(section) + "]\r\n" + added;
    behind = content.size();
  }
  if (behind > 0 && content[behind - 1] != '\n') added = "\r\n" + added;
  content.insert(behind, added);
}

}  // namespace

Text ReadSetting(TextView file, TextView section, TextView key, TextView missing) {
  Values& values = LastRead();
  std::lock_guard lock(values.mutex);
  ReadAgainIfChanged(values, file);
  const auto found = values.byAddress.find(Address(section, key));
  return found == values.byAddress.end() ? Text(missing) : found->second;
}

std::vector<SettingValue> ChangedSince(const std::vector<SettingValue>& opened,
                                       std::vector<SettingValue> now) {
  std::erase_if(now, [&](const SettingValue& value) {
    return std::ranges::find(opened, value) != opened.end();
  });
  return now;
}

bool WriteSettings(TextView file, TextView section, const std::vector<SettingValue>& values) {
  if (file.empty()) return false;
  static std::mutex writing;
  std::lock_guard lock(writing);
  const FileLock turn(file + Text(".lock"));  // another program may run on the same file
  const std::string before(ReadFile(file).raw());
  std::error_code failed;
  const uintmax_t size = std::filesystem::file_size(NativePath(file), failed);
  if (!failed && size != before.size()) return false;  // never replace what can't be read

  std::string content = before;
  for (const auto& [key, value] : values) Put(content, section, key, value);
  return content == before || WritePrivateFile(file, Bytes(std::move(content)));
}

}  // namespace vantorel

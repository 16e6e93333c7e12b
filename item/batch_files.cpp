#include "item/batch_files.h"

#include <algorithm>

#include "platform/save_soon.h"

namespace vantorel {
namespace {

constexpr int kShareOfTime = 20;

}  // namespace

struct BatchFiles::File {
  Write write;
  Clock::time_point begun{};  // when it was last written, and how long that took
  Clock::duration took{};
  Clock::time_point changed{}, onDisk{};  // what came before `onDisk` is there
  bool isWhole() const { return changed <= onDisk; }
};

BatchFiles::BatchFiles() : files_(std::make_shared<Files>()) {}

bool BatchFiles::Update(const Text& path, Write write) {
  const auto now = Clock::now();
  const auto next = files_->Change([&](auto& files) {
    File& file = files[path];
    file.write = std::move(write);
    file.changed = Clock::now();
    return std::max(file.begun + kShareOfTime * file.took, now);
  });
  SaveSoon(
      path, [files = files_, path] { Save(*files, path); },
      std::chrono::ceil<std::chrono::milliseconds>(next - now));
  return next > now || IsWhole(path);
}

bool BatchFiles::AreOnDisk(const std::set<Text>& paths, Clock::time_point by) {
  return files_->Change([&](auto& files) {
    return std::ranges::all_of(paths, [&](const Text& path) {
      const File& file = files[path];
      return file.isWhole() || by <= file.onDisk;
    });
  });
}

std::vector<Text> BatchFiles::Finish() {
  std::vector<Text> paths;
  files_->Change([&](const auto& files) {
    for (const auto& [path, file] : files) paths.push_back(path);
  });
  std::erase_if(paths, [&](const Text& path) {
    if (IsWhole(path)) return true;
    Save(*files_, path);  // once more: somebody may have had it open
    return IsWhole(path);
  });
  return paths;
}

bool BatchFiles::IsWhole(const Text& path) {
  SaveNow(path);
  return files_->Change([&](auto& files) { return files[path].isWhole(); });
}

void BatchFiles::Save(Files& all, const Text& path) {
  const Write write = all.Change([&](auto& files) {
    File& file = files[path];
    file.begun = Clock::now();
    return file.write;
  });
  const bool written = write(path);
  all.Change([&](auto& files) {
    File& file = files[path];
    if (written) file.onDisk = file.begun;
    // After a failure the next item tries it at once, and is told.
    file.took = written ? Clock::now() - file.begun : Clock::duration::zero();
  });
}

}  // namespace vantorel

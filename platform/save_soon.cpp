#include "platform/save_soon.h"

#include <QCoreApplication>
#include <QTimer>
#include <map>
#include <mutex>
#include <system_error>

#include "platform/application.h"

namespace vantorel {
namespace {

constexpr std::chrono::milliseconds kSaveAfter{500};

// Not destroyed before the process ends: a late worker may still save.
struct Due {
  std::mutex mutex;
  std::map<Text, std::function<void()>> saves;

  std::mutex saving;  // taken before the other one: the last state is written last
};
Due& WhatIsDue() {
  static auto* const due = new Due;
  return *due;
}

void SaveOnWorker() {
  try {
    Worker::Start(SaveWhatIsDue);
  } catch (const std::system_error&) {  // the system gives no thread
    SaveWhatIsDue();
  }
}

}  // namespace

void SaveSoon(TextView name, std::function<void()> save) {
  Due& due = WhatIsDue();
  std::lock_guard lock(due.mutex);
  const bool isFirst = due.saves.empty();
  due.saves[Text(name)] = std::move(save);
  if (isFirst) {
    PostToWindowThread([] { QTimer::singleShot(kSaveAfter, qApp, SaveOnWorker); });
  }
}

void SaveWhatIsDue() {
  Due& due = WhatIsDue();
  std::lock_guard saving(due.saving);
  std::map<Text, std::function<void()>> saves;
  {
    std::lock_guard lock(due.mutex);
    saves.swap(due.saves);
  }
  for (const auto& [name, save] : saves) save();
}

}  // namespace vantorel

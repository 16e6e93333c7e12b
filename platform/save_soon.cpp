#include "platform/save_soon.h"

#include <QCoreApplication>
#include <QTimer>
#include <map>
#include <mutex>
#include <thread>
#include <vector>

#include "platform/application.h"

namespace vantorel {
namespace {

struct Save {
  std::function<void()> next;  // empty: nothing has changed since the last one began
  std::mutex running;          // taken before the other one: the last state is written last
};

// Not destroyed before the process ends: a late worker may still save.
struct Due {
  std::mutex mutex;
  std::map<Text, Save> saves;
};
Due& WhatIsDue() {
  static auto* const due = new Due;
  return *due;
}

}  // namespace

void SaveSoon(TextView name, std::function<void()> save, std::chrono::milliseconds after) {
  Due& due = WhatIsDue();
  std::lock_guard lock(due.mutex);
  if (std::exchange(due.saves[Text(name)].next, std::move(save))) return;
  PostToWindowThread([name = Text(name), after] {
    QTimer::singleShot(after, qApp, [name] { Worker::StartOrRun([name] { SaveNow(name); }); });
  });
}

void SaveNow(TextView name) {
  Due& due = WhatIsDue();
  std::unique_lock lock(due.mutex);
  Save& save = due.saves[Text(name)];
  lock.unlock();
  const std::lock_guard turn(save.running);
  lock.lock();
  const std::function<void()> write = std::exchange(save.next, nullptr);
  lock.unlock();
  if (write) write();
}

void SaveWhatIsDue() {
  Due& due = WhatIsDue();
  std::vector<Text> names;
  {
    std::lock_guard lock(due.mutex);
    for (const auto& [name, save] : due.saves) names.push_back(name);
  }
  // Side by side: one may lie on a file server that has gone.
  std::vector<std::jthread> all;
  for (const Text& name : names) all.emplace_back([name] { SaveNow(name); });
}

}  // namespace vantorel

#include "platform/window/mirror.h"

#include <QCoreApplication>
#include <QTimer>

#include "platform/application.h"

namespace vantorel {
namespace {

// A worker that reports without a pause is shown that often.
constexpr std::chrono::milliseconds kFrame{15};

}  // namespace

void Mirror::ShowNow() {
  unsigned what = 0;
  {
    std::lock_guard lock(mutex_);
    posted_ = false;
    std::swap(what, waiting_);
  }
  if (what) Show(what);
  shown_ = std::chrono::steady_clock::now();
}

void Mirror::Changed() {
  if (OnWindowThread() && showsAtOnce()) return ShowNow();
  {
    std::lock_guard lock(mutex_);
    if (std::exchange(posted_, true)) return;
  }
  PostToWindowThread([self = shared_from_this()] {
    const auto due = self->shown_ + kFrame - std::chrono::steady_clock::now();
    if (due.count() <= 0) return self->ShowNow();
    QTimer::singleShot(std::chrono::ceil<std::chrono::milliseconds>(due), qApp,
                       [self] { self->ShowNow(); });
  });
}

}  // namespace vantorel

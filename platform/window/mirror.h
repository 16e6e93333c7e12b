// What any thread may read and change of something that the window thread shows.
//
// A change is written down at once and shown by the window thread soon; what changes again
// before that is shown once. What the user does is taken over into the same fields.
#pragma once

#include <chrono>
#include <memory>
#include <mutex>
#include <utility>

namespace vantorel {

// True when that changed the field.
template <class T, class U>
bool Assign(T& field, U&& value) {
  if (field == value) return false;
  field = std::forward<U>(value);
  return true;
}

class Mirror : public std::enable_shared_from_this<Mirror> {
 public:
  virtual ~Mirror() = default;

  template <class F>
  auto Read(F read) const {
    std::lock_guard lock(mutex_);
    return read();
  }

  // From code. `what` are the bits that Show() gets; change() says whether it changed
  // anything. Nothing happens while the window is not open.
  template <class F>
  void Write(unsigned what, F change) {
    {
      std::lock_guard lock(mutex_);
      if (!alive() || !change()) return;
      waiting_ |= what;
    }
    Changed();
  }

  // From the user. What code has set meanwhile is still to be shown, and stays; merge() may
  // put the user's part into it.
  template <class F>
  void Take(unsigned what, F change) {
    Take(what, change, [] {});
  }
  template <class F, class G>
  void Take(unsigned what, F change, G merge) {
    std::lock_guard lock(mutex_);
    if (!alive()) return;
    if (waiting_ & what) {
      merge();
    } else {
      change();
    }
  }

  // Window thread: shows what is still waiting.
  void ShowNow();

 protected:
  // The window is gone: nothing is left to show.
  template <class F>
  void Forget(F reset) {
    std::lock_guard lock(mutex_);
    waiting_ = 0;
    reset();
  }

  // Called under the lock.
  virtual bool alive() const = 0;
  // Window thread, without the lock.
  virtual void Show(unsigned what) = 0;
  // Whether changes that the window thread makes are shown before it goes on.
  virtual bool showsAtOnce() const { return true; }

  mutable std::mutex mutex_;

 private:
  void Changed();

  unsigned waiting_ = 0;
  bool posted_ = false;
  std::chrono::steady_clock::time_point shown_;  // window thread
};

}  // namespace vantorel

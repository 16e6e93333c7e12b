// Shared<T>: a program-wide value that several threads use.
//
// It hands out copies and takes whole new values, so nobody ever holds a reference
// into it. SharedText is the usual one.
#pragma once

#include <mutex>
#include <utility>

#include "toolkit/text.h"

namespace vantorel {

template <class T>
class Shared {
 public:
  Shared() = default;
  Shared(T value) : value_(std::move(value)) {}
  Shared(const Shared&) = delete;
  Shared& operator=(const Shared&) = delete;

  T get() const {
    std::lock_guard lock(mutex_);
    return value_;
  }
  operator T() const { return get(); }
  Shared& operator=(T value) {
    std::lock_guard lock(mutex_);
    value_ = std::move(value);
    return *this;
  }
  // Reads and writes back in one step: change(T&) may return something.
  template <class F>
  decltype(auto) Change(F&& change) {
    std::lock_guard lock(mutex_);
    return std::forward<F>(change)(value_);
  }

 private:
  mutable std::mutex mutex_;
  T value_{};
};

using SharedText = Shared<Text>;

}  // namespace vantorel

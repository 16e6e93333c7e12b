#include <QTimer>

#include "platform/window/window_body.h"

namespace vantorel {

struct Timer::Body : Part {
  Body(Timer* timer, Window* window) : Part(window->body()->window()), timer(timer) {
    this->window->Add(this);
  }

  void Create() override {
    real = new QTimer(window->surface());
    QObject::connect(real, &QTimer::timeout, real, [this, self = shared_from_this()] {
      if (real && timer->onTick) timer->onTick();
    });
  }
  void Release() override {
    real->stop();
    real = nullptr;  // goes with the window
    Forget([this] { interval = 0; });
  }
  void Show(unsigned) override {
    const int wait = Read([this] { return interval; });
    if (wait > 0) {
      real->start(wait);
    } else {
      real->stop();
    }
  }

  Timer* const timer;
  QTimer* real = nullptr;
  int interval = 0;
};

Timer::Timer(Window* window) : body_(std::make_shared<Body>(this, window)) {}
Timer::~Timer() { body_->window->Remove(body_.get()); }

int Timer::interval() const {
  return body_->Read([this] { return body_->interval; });
}
void Timer::SetInterval(int milliseconds) {
  body_->Write(1, [&] {
    body_->interval = std::max(0, milliseconds);
    return true;
  });
}

}  // namespace vantorel

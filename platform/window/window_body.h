// The real window behind a Window, and what its units and other parts share.
//
// A part is declared with the window and becomes real each time the window opens: Create()
// and Release() run on the window thread.
#pragma once

#include <QSize>
#include <QWidget>
#include <atomic>
#include <functional>
#include <memory>
#include <vector>

#include "platform/window.h"
#include "platform/window/mirror.h"

class QKeyEvent;

namespace vantorel {

class Frame;
class Part;
class WindowBody;

struct Container::Body {
  virtual ~Body() = default;
  virtual std::shared_ptr<WindowBody> window() = 0;
  virtual QWidget* surface() = 0;  // what units are put on; window thread
  virtual bool isPicture() const { return false; }
};

struct WindowState {
  Text caption;
  Place place;  // the width and height are those of the inside
  bool visible = true;
  Window::Display display = Window::Display::kCentred;
};

class WindowBody : public Container::Body, public Mirror {
 public:
  WindowBody(Window* window, WindowState described, Border border, WindowSize least);

  std::shared_ptr<WindowBody> window() override;
  QWidget* surface() override;
  Frame* frame() const { return frame_.get(); }
  // Its widgets stay until this is released, also when the window closes before.
  std::shared_ptr<void> HoldWidgets() const { return frame_; }
  bool isOpen() const { return open_; }
  int opening() const { return open_ ? openings_.load() : 0; }
  // It is open, and this thread is no job of an earlier opening.
  bool takesChanges() const;

  // Known as long as their handles live; no others come while the window is open.
  void Add(Part* part) { parts_.push_back(part); }
  void Remove(Part* part);
  const std::vector<Part*>& parts() const { return parts_; }

  // Window thread.
  void Open(WindowBody* owner, bool modal);
  void Close();
  void CloseSilently();  // raises no event: the handles are going away
  void CallWhenClosed(std::function<void()> step) { whenClosed_.push_back(std::move(step)); }
  bool IsAccelerator(const QKeyEvent& event) const;

  // What the user did, told by the frame.
  void AskToClose();
  void Resized();
  void Moved();
  void StateChanged();

  Worker StartJob(std::function<void()> job);
  bool OthersWork() const;

  enum Change { kCaption = 1, kPlace = 2, kVisible = 4, kDisplay = 8 };
  Window* const handle;
  const WindowState described;
  const Border border;
  const WindowSize least;  // of the inside, when it can be resized
  WindowState now;

 protected:
  bool alive() const override { return takesChanges(); }
  void Show(unsigned what) override;

 private:
  void Raise();
  void ShowDisplay(Window::Display display);
  void Centre();
  void GrowParts();

  std::atomic<bool> open_ = false;
  std::atomic<int> openings_ = 0;
  bool closing_ = false;
  QSize toldSize_;  // the last that onResize was raised for
  std::shared_ptr<Frame> frame_;
  WindowBody* owner_ = nullptr;
  std::vector<Part*> parts_;
  std::vector<std::function<void()>> whenClosed_;
  std::vector<Worker> jobs_;  // under the lock
};

// What a window declares. Qt's objects go a moment after the window has closed, or after its
// handles have gone, so what they call back holds the part itself (shared_from_this()).
class Part : public Mirror {
 public:
  explicit Part(std::shared_ptr<WindowBody> window) : window(std::move(window)) {}

  virtual void Create() = 0;
  virtual void Release() = 0;  // back to what was described
  virtual void LookChanged() {}
  virtual void WindowGrew(const QSize& /*beyondDescribed*/) {}

  const std::shared_ptr<WindowBody> window;

 protected:
  bool alive() const override { return window->takesChanges(); }
  void Show(unsigned) override {}
};

void CloseAllWindows();
void TellThatLookChanged();
void EndLoop();  // Application::Run() returns; in application.cpp

}  // namespace vantorel

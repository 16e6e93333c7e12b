#include "platform/application.h"

#include <QApplication>
#include <QEventLoop>
#include <QThread>
#include <QTimer>
#include <cstdlib>
#include <iostream>

namespace vantorel {
namespace {

constexpr std::chrono::seconds kEndLimit{5};

// Not destroyed before the process ends: a late worker may still post.
struct Loop {
  std::mutex mutex;
  QApplication* application = nullptr;  // null: nothing is taken any more
};
Loop& TheLoop() {
  static auto* const loop = new Loop;
  return *loop;
}

bool HasDisplay() {
#ifdef Q_OS_LINUX
  return std::getenv("QT_QPA_PLATFORM") || std::getenv("DISPLAY") || std::getenv("WAYLAND_DISPLAY");
#else
  return true;
#endif
}

}  // namespace

Application::Application(int& argc, char** argv) {
  if (!HasDisplay()) {
    std::cerr << "Vantorel opens windows and found no display to open them on.\n";
    std::exit(1);
  }
  QCoreApplication::setAttribute(Qt::AA_ShareOpenGLContexts);  // the embedded browser needs it
  auto* const application = new QApplication(argc, argv);
  std::lock_guard lock(TheLoop().mutex);
  TheLoop().application = application;
}

Application::~Application() {
  StopAllWorkers(kEndLimit);
  QApplication* application = nullptr;
  {
    std::lock_guard lock(TheLoop().mutex);
    std::swap(application, TheLoop().application);
  }
  delete application;
}

int Application::Run() { return QApplication::exec(); }

void EndProgram() {
  PostToWindowThread([] { QCoreApplication::quit(); });
}

bool OnWindowThread() {
  std::lock_guard lock(TheLoop().mutex);
  return TheLoop().application && QThread::currentThread() == TheLoop().application->thread();
}

void PostToWindowThread(std::function<void()> step) {
  std::lock_guard lock(TheLoop().mutex);
  if (!TheLoop().application) return;
  QMetaObject::invokeMethod(TheLoop().application, std::move(step), Qt::QueuedConnection);
}

void PauseHandlingEvents(std::chrono::milliseconds time) {
  if (!OnWindowThread()) return Pause(time);
  QEventLoop loop;
  QTimer::singleShot(time, &loop, &QEventLoop::quit);
  loop.exec();
}

}  // namespace vantorel

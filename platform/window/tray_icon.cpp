#include <QSystemTrayIcon>

#include "platform/application.h"
#include "platform/qt_text.h"
#include "platform/window/frame.h"

namespace vantorel {

struct TrayIcon::Body : Part {
  Body(TrayIcon* tray, Window* window) : Part(window->body()->window()), tray(tray) {
    this->window->Add(this);
  }

  void Create() override {
    icon = new QSystemTrayIcon(window->frame());
    const auto pressed = [this, self = shared_from_this()](auto reason) {
      if (!icon || !tray->onPress) return;
      if (reason == QSystemTrayIcon::Trigger) tray->onPress(kLeft);
      if (reason == QSystemTrayIcon::DoubleClick) tray->onPress(kLeftDouble);
      if (reason == QSystemTrayIcon::Context) tray->onPress(kRight);
    };
    QObject::connect(icon, &QSystemTrayIcon::activated, icon, pressed);
  }
  void Release() override {
    icon->hide();
    icon = nullptr;  // goes with the window
    Forget([this] { shown = false; });
  }
  void Show(unsigned) override {
    const auto [on, text] = Read([this] { return std::pair(shown, tip); });
    icon->setIcon(window->frame()->windowIcon());
    icon->setToolTip(QtText(text));
    icon->setVisible(on);
  }

  TrayIcon* const tray;
  QSystemTrayIcon* icon = nullptr;
  bool shown = false;
  Text tip;
};

TrayIcon::TrayIcon(Window* window) : body_(std::make_shared<Body>(this, window)) {}
TrayIcon::~TrayIcon() { body_->window->Remove(body_.get()); }

void TrayIcon::Show(TextView tip) {
  body_->Write(1, [&] {
    body_->tip = tip;
    return body_->shown = true;
  });
}
void TrayIcon::Hide() {
  body_->Write(1, [&] { return Assign(body_->shown, false); });
}

}  // namespace vantorel

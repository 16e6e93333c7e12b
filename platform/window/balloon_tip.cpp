#include <QCursor>
#include <QLabel>
#include <QTimer>

#include "platform/application.h"
#include "platform/qt_text.h"
#include "platform/window/frame.h"

namespace vantorel {
namespace {

// Long enough to read the text, and gone before it is in the way.
int ReadingTime(const QString& text) { return qBound(3000, 1000 + int(text.size()) * 120, 12000); }

}  // namespace

struct BalloonTip::Body : Part {
  explicit Body(Window* window) : Part(window->body()->window()) {
    this->window->Add(this);
  }

  void Create() override {
    label = new QLabel(window->frame(), Qt::ToolTip);
    label->setObjectName(QStringLiteral("balloon"));
    label->setTextFormat(Qt::PlainText);
    label->setMargin(8);
    over = new QTimer(label);
    over->setSingleShot(true);
    QObject::connect(over, &QTimer::timeout, label, [this] {
      if (!label) return;
      label->hide();
      Take(1, [this] { text.clear(); });
    });
  }
  void Release() override {
    label->hide();
    label = nullptr;  // goes with the window
    Forget([this] { text.clear(); });
  }
  void Show(unsigned) override {
    const auto [content, at] = Read([this] { return std::pair(text, place); });
    if (content.empty()) return label->hide();
    const QString shown = QtText(content).remove(u'\r');
    label->setText(shown);
    label->adjustSize();
    label->move(at ? *at : QCursor::pos() + QPoint(12, 18));
    label->show();
    label->raise();
    over->start(ReadingTime(shown));
  }

  QLabel* label = nullptr;
  QTimer* over = nullptr;
  Text text;
  std::optional<QPoint> place;  // on the screen; at the mouse when there is none
};

BalloonTip::BalloonTip(Window* window) : body_(std::make_shared<Body>(window)) {}
BalloonTip::~BalloonTip() { body_->window->Remove(body_.get()); }

void BalloonTip::ShowAtMouse(TextView text) {
  body_->Write(1, [&] {
    body_->text = text;
    body_->place.reset();
    return true;
  });
}
void BalloonTip::ShowAt(int left, int top, TextView text) {
  body_->Write(1, [&] {
    body_->text = text;
    body_->place = QPoint(left, top);
    return true;
  });
}
void BalloonTip::Hide() {
  body_->Write(1, [&] { return Assign(body_->text, Text()); });
}
Text BalloonTip::text() const {
  return body_->Read([this] { return body_->text; });
}

}  // namespace vantorel

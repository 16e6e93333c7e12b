#include <QApplication>
#include <QCursor>
#include <QLabel>
#include <QScreen>
#include <QStyleOption>
#include <QStylePainter>
#include <QTimer>
#include <QWindow>

#include "platform/application.h"
#include "platform/qt_text.h"
#include "platform/window/frame.h"

namespace vantorel {
namespace {

// Long enough to read the text, and gone before it is in the way.
int ReadingTime(const QString& text) { return qBound(3000, 1000 + int(text.size()) * 120, 12000); }

constexpr int kMargin = 8, kWidest = 380;

class Tip : public QLabel {
 public:
  explicit Tip(QWidget* window) : QLabel(window, Qt::ToolTip), over(new QTimer(this)) {
    setTextFormat(Qt::PlainText);
    setMargin(kMargin);
    setWordWrap(true);
    over->setSingleShot(true);
  }

  QTimer* const over;

 protected:
  // Who moves there wants what lies under it.
  void enterEvent(QEnterEvent*) override { over->start(0); }
  void paintEvent(QPaintEvent* event) override {
    QStyleOptionFrame option;
    option.initFrom(this);
    QStylePainter(this).drawPrimitive(QStyle::PE_PanelTipLabel, option);
    QLabel::paintEvent(event);
  }
};

// The user's, where he has several.
QRect ScreenUnder(QPoint mouse) {
  const QScreen* const screen = QGuiApplication::screenAt(mouse);
  return (screen ? screen : QGuiApplication::primaryScreen())->availableGeometry();
}

// Whole on the screen, and not under the mouse.
void PutBeside(QLabel* label, QPoint at) {
  const QRect screen = ScreenUnder(at);
  const int left = qMax(screen.left(), qMin(at.x() + 12, screen.right() - label->width()));
  const bool fitsBelow = at.y() + 18 + label->height() < screen.bottom();
  label->move(left, fitsBelow ? at.y() + 18 : at.y() - 8 - label->height());
}

}  // namespace

struct BalloonTip::Body : Part {
  explicit Body(Window* window) : Part(window->body()->window()) { this->window->Add(this); }

  void Create() override {
    label = new Tip(window->frame());
    const auto self = shared_from_this();
    QObject::connect(label->over, &QTimer::timeout, label, [this, self] { GoAway(); });
    // It speaks of its own window and would cover another one.
    QObject::connect(qApp, &QGuiApplication::focusWindowChanged, label, [this, self](QWindow* now) {
      if (label && now != window->frame()->windowHandle()) GoAway();
    });
  }
  void Release() override {
    label->hide();
    label = nullptr;  // goes with the window
    Forget([this] { text.clear(); });
  }
  void Show(unsigned) override {
    const auto [content, middle] = Read([this] { return std::pair(text, inMiddle); });
    if (content.empty()) return label->hide();
    const QString shown = QtText(content).remove(u'\r');
    label->setText(shown);
    const QSize lines = label->fontMetrics().size(0, shown);
    label->setFixedWidth(qMin(lines.width() + 2 * kMargin + 2, kWidest));
    label->adjustSize();
    if (middle) {
      label->move(ScreenUnder(QCursor::pos()).center() - QPoint(50, 0));
    } else {
      PutBeside(label, QCursor::pos());
    }
    label->show();
    label->raise();
    label->over->start(ReadingTime(shown));
  }
  void GoAway() {
    if (!label) return;
    label->hide();
    Take(1, [this] { text.clear(); });
  }

  Tip* label = nullptr;
  Text text;
  bool inMiddle = false;
};

BalloonTip::BalloonTip(Window* window) : body_(std::make_shared<Body>(window)) {}
BalloonTip::~BalloonTip() { body_->window->Remove(body_.get()); }

void BalloonTip::ShowAtMouse(TextView text) {
  body_->Write(1, [&] {
    body_->text = text;
    body_->inMiddle = false;
    return true;
  });
}
void BalloonTip::ShowInMiddle(TextView text) {
  body_->Write(1, [&] {
    body_->text = text;
    body_->inMiddle = true;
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

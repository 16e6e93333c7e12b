// Group boxes, picture boxes and colour boxes.
#include <QColorDialog>
#include <QGroupBox>
#include <QPainter>
#include <QPointer>

#include "platform/picture_data.h"
#include "platform/qt_font.h"
#include "platform/qt_text.h"
#include "platform/window/unit_body.h"

namespace vantorel {
namespace {

// A unit that carries others.
template <class Widget, class State = UnitState>
struct ContainerBody : UnitOf<Widget, State>, Container::Body {
  using UnitOf<Widget, State>::UnitOf;
  std::shared_ptr<WindowBody> window() override { return Part::window; }
  QWidget* surface() override { return this->widget; }
};

struct GroupBody : ContainerBody<QGroupBox> {
  GroupBody(Container* on, const UnitState& described, GroupBox::Ground ground)
      : ContainerBody(on, described), ground(ground) {}
  QWidget* Make(QWidget* parent) override {
    auto* const group = new Heard<QGroupBox>(this, parent);
    group->setAutoFillBackground(ground == GroupBox::kOpaque);
    return group;
  }
  void Show(unsigned what) override {
    if (what & kText) real()->setTitle(QtText(Read([this] { return now.text; })));
    Unit::Body::Show(what);
  }

  const GroupBox::Ground ground;
};

class PictureWidget : public QWidget {
 public:
  PictureWidget(QWidget* parent, Fit fit) : QWidget(parent), fit_(fit) {}

  void SetImage(const QImage& image) {
    image_ = image;
    update();
  }

 protected:
  void paintEvent(QPaintEvent*) override {
    QPainter painter(this);
    if (fit_ == Fit::kStretch) {
      painter.setRenderHint(QPainter::SmoothPixmapTransform);
      painter.drawImage(rect(), image_);
    } else {
      const QPoint middle((width() - image_.width()) / 2, (height() - image_.height()) / 2);
      painter.drawImage(fit_ == Fit::kCentre ? middle : QPoint(), image_);
    }
  }

 private:
  const Fit fit_;
  QImage image_;
};

struct PictureState : UnitState {
  Picture picture;
};

struct PictureBody : ContainerBody<PictureWidget, PictureState> {
  enum { kPicture = kOwn };

  PictureBody(Container* on, const Place& place, Fit fit)
      : ContainerBody(on, {{.place = place}}), fit(fit) {}
  QWidget* Make(QWidget* parent) override { return new Heard<PictureWidget>(this, parent, fit); }
  bool isPicture() const override { return true; }
  void Show(unsigned what) override {
    if (what & kPicture) real()->SetImage(ImageOfPicture(Read([this] { return now.picture; })));
    Unit::Body::Show(what);
  }

  const Fit fit;
};

class ColorWidget : public QWidget {
 public:
  explicit ColorWidget(QWidget* parent) : QWidget(parent) { setFocusPolicy(Qt::StrongFocus); }

  QColor color;
  std::function<void()> choose;

 protected:
  void keyPressEvent(QKeyEvent* event) override {
    if (event->key() == Qt::Key_Space) return choose();
    QWidget::keyPressEvent(event);
  }
  void paintEvent(QPaintEvent*) override {
    QPainter painter(this);
    painter.setPen(palette().color(hasFocus() ? QPalette::Link : QPalette::Mid));
    painter.setBrush(color);
    painter.drawRect(rect().adjusted(0, 0, -1, -1));
  }
};

struct ColorState : UnitState {
  Color chosen = kBlack;
};

struct ColorBody : UnitOf<ColorWidget, ColorState> {
  enum { kChosen = kOwn };

  using UnitOf::UnitOf;
  QWidget* Make(QWidget* parent) override {
    auto* const box = new Heard<ColorWidget>(this, parent);
    box->choose = [this] { LetChoose(); };
    return box;
  }
  void Show(unsigned what) override {
    if (what & kChosen) {
      real()->color = QtColor(Read([this] { return now.chosen; }));
      real()->update();
    }
    Body::Show(what);
  }
  bool Pressed(QMouseEvent* event) override {
    if (event->button() != Qt::LeftButton) return Body::Pressed(event);
    LetChoose();
    return true;
  }
  void LetChoose() {
    // It goes with the window, which may close meanwhile.
    const QPointer<QColorDialog> box = new QColorDialog(real()->color, widget->window());
    box->setWindowTitle(QtText("选择颜色"));
    const bool accepted = box->exec() == QDialog::Accepted;
    if (!box) return;
    const QColor chosen = box->selectedColor();
    delete box;
    if (!accepted) return;
    static_cast<ColorBox*>(unit)->SetColor(ColorOfQt(chosen));
    if (const auto& handler = static_cast<ColorBox*>(unit)->onChange) handler();
  }
};

}  // namespace

GroupBox::GroupBox(Container* on, Place place, TextView caption, Ground ground)
    : Unit(std::make_shared<GroupBody>(on, UnitState{.text = caption, .place = place}, ground)),
      Container(std::static_pointer_cast<GroupBody>(Unit::body_)) {}

PictureBox::PictureBox(Container* on, Place place, Fit fit)
    : Unit(std::make_shared<PictureBody>(on, place, fit)),
      Container(std::static_pointer_cast<PictureBody>(Unit::body_)) {}
void PictureBox::SetPicture(const Picture& picture) {
  auto& body = BodyOf<PictureBody>(this);
  body.Write(PictureBody::kPicture, [&] { return Assign(body.now.picture.data, picture.data); });
}
Picture PictureBox::picture() const {
  const auto& body = BodyOf<PictureBody>(this);
  return body.Read([&] { return body.now.picture; });
}

ColorBox::ColorBox(Container* on, Place place, Color color)
    : Unit(std::make_shared<ColorBody>(on, ColorState{{.place = place}, color})) {}
Color ColorBox::color() const {
  const auto& body = BodyOf<ColorBody>(this);
  return body.Read([&] { return body.now.chosen; });
}
void ColorBox::SetColor(Color color) {
  auto& body = BodyOf<ColorBody>(this);
  body.Write(ColorBody::kChosen, [&] { return Assign(body.now.chosen, color); });
}

}  // namespace vantorel

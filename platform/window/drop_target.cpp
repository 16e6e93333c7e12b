#include <QDropEvent>
#include <QMimeData>
#include <QUrl>

#include "platform/disk.h"
#include "platform/file_address.h"
#include "platform/qt_text.h"
#include "platform/window/unit_body.h"
#include "toolkit/elements.h"

namespace vantorel {

std::vector<Text> FilesIn(const QMimeData& data) {
  // As they were written: QUrl changes the letter case of a server's name.
  QString addresses = QString::fromUtf8(data.data(QStringLiteral("text/uri-list")));
  if (addresses.isEmpty()) addresses = data.text().section(u'\n', 0, 0);
  std::vector<Text> files;
  for (const QString& address : addresses.split(u'\n')) {
    const std::filesystem::path path = PathOfAddress(address.trimmed());
    if (!path.empty()) files.push_back(PathText(path));
  }
  return files;
}

namespace {

// A browser drags a link by its address, and a part of a page with the addresses in its markup.
Text TextIn(const QMimeData& data) {
  Text addresses;
  for (const QUrl& url : data.urls()) {
    addresses += TextOfUser(url.toString(QUrl::FullyEncoded)) + "\r\n";
  }
  if (addresses.empty() && !data.text().contains(QLatin1String("://"))) {
    for (const Text& link : ElementsWith(TextOfUser(data.html()), "<a")) {
      addresses += AttributeOf(link, "href") + "\r\n";
    }
  }
  return addresses.empty() ? TextOfUser(data.text()) : addresses;
}

// Takes what is dropped before the widget does; an edit box would put it where the mouse is.
class DropFilter : public QObject {
 public:
  // `target` answers null once the widget has gone.
  DropFilter(QObject* parent, std::function<DropTarget*()> target)
      : QObject(parent), target_(std::move(target)) {}

 protected:
  bool eventFilter(QObject*, QEvent* event) override {
    switch (event->type()) {
      case QEvent::DragEnter:
      case QEvent::DragMove:
      case QEvent::Drop: break;
      default: return false;
    }
    DropTarget* const target = target_();
    if (!target) return false;
    auto* const drop = static_cast<QDropEvent*>(event);
    const QMimeData& data = *drop->mimeData();
    // Which files they are is looked up once, when he lets go.
    const bool isDrop = event->type() == QEvent::Drop;
    const std::vector<Text> files = isDrop ? FilesIn(data) : std::vector<Text>();
    const bool isFiles = isDrop ? !files.empty() : data.hasUrls();
    // What the user moves within the box stays its own affair.
    if (isFiles ? !target->onFiles : !target->onText || drop->source()) return false;
    drop->setDropAction(Qt::CopyAction);  // a moved text is cut out of its editor
    drop->accept();
    if (!isDrop) return true;
    isFiles ? target->onFiles(files) : target->onText(TextIn(data));
    return true;
  }

 private:
  const std::function<DropTarget*()> target_;
};

}  // namespace

struct DropTarget::Body : Part {
  Body(DropTarget* target, Unit* unit)
      : Part(unit->body()->window), target(target), unit(unit->body()) {
    window->Add(this);
  }

  void Create() override {
    QWidget* const widget = unit->widget;
    auto* const filter = new DropFilter(widget, [this, self = shared_from_this(), widget] {
      return unit->widget == widget ? target : nullptr;
    });
    // A scrolling widget gets its drops on the surface inside.
    QList<QWidget*> parts = widget->findChildren<QWidget*>();
    parts << widget;
    for (QWidget* const part : std::as_const(parts)) {
      part->setAcceptDrops(true);
      part->installEventFilter(filter);
    }
  }
  void Release() override {}

  DropTarget* const target;
  const std::shared_ptr<Unit::Body> unit;
};

DropTarget::DropTarget(Unit* unit) : body_(std::make_shared<Body>(this, unit)) {}
DropTarget::~DropTarget() { body_->window->Remove(body_.get()); }

}  // namespace vantorel

#include <QDropEvent>
#include <QMimeData>
#include <QUrl>

#include "platform/disk.h"
#include "platform/qt_text.h"
#include "platform/window/unit_body.h"
#include "toolkit/elements.h"

namespace vantorel {

std::vector<Text> FilesIn(const QMimeData& data) {
  QList<QUrl> addresses = data.urls();
  if (addresses.isEmpty()) addresses << QUrl(data.text().section(u'\n', 0, 0).trimmed());
  std::vector<Text> files;
  for (const QUrl& url : addresses) {
    if (!url.isLocalFile()) continue;
    files.push_back(PathText(std::filesystem::path(url.toLocalFile().toStdU16String())));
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
    const std::vector<Text> files = FilesIn(data);
    const bool isFiles = !files.empty();
    // What the user moves within the box stays its own affair.
    if (isFiles ? !target->onFiles : !target->onText || drop->source()) return false;
    drop->setDropAction(Qt::CopyAction);  // a moved text is cut out of its editor
    drop->accept();
    if (event->type() != QEvent::Drop) return true;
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

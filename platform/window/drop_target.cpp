#include <QDropEvent>
#include <QMimeData>
#include <QUrl>

#include "platform/disk.h"
#include "platform/window/unit_body.h"

namespace vantorel {
namespace {

// Takes files before the widget does; an edit box would paste their addresses.
class FileFilter : public QObject {
 public:
  FileFilter(QObject* parent, std::function<void(std::vector<Text>)> take)
      : QObject(parent), take_(std::move(take)) {}

 protected:
  bool eventFilter(QObject*, QEvent* event) override {
    switch (event->type()) {
      case QEvent::DragEnter:
      case QEvent::DragMove:
      case QEvent::Drop: break;
      default: return false;
    }
    auto* const drop = static_cast<QDropEvent*>(event);
    std::vector<Text> files;
    for (const QUrl& url : drop->mimeData()->urls()) {
      if (!url.isLocalFile()) continue;
      files.push_back(PathText(std::filesystem::path(url.toLocalFile().toStdU16String())));
    }
    if (files.empty()) return false;
    drop->acceptProposedAction();
    if (event->type() == QEvent::Drop) take_(std::move(files));
    return true;
  }

 private:
  const std::function<void(std::vector<Text>)> take_;
};

}  // namespace

struct DropTarget::Body : Part {
  Body(DropTarget* target, Unit* unit)
      : Part(unit->body()->window), target(target), unit(unit->body()) {
    window->Add(this);
  }

  void Create() override {
    QWidget* const widget = unit->widget;
    const auto take = [this, self = shared_from_this(), widget](std::vector<Text> files) {
      if (unit->widget == widget && target->onFiles) target->onFiles(files);
    };
    auto* const filter = new FileFilter(widget, take);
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

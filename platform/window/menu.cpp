#include <QCursor>

#include "platform/application.h"
#include "platform/qt_text.h"
#include "platform/window/frame.h"
#include "platform/window/menu_body.h"

namespace vantorel {

MenuEntry::Body::Body(MenuEntry* entry, Window* window, Description described)
    : Part(window->body()->window()),
      entry(entry),
      described(std::move(described)),
      checked(this->described.checked) {
  this->window->Add(this);
}

// The nearest entry before this one that stands a level higher.
MenuEntry::Body* MenuEntry::Body::above() const {
  Body* above = nullptr;
  for (Part* part : window->parts()) {
    if (part == this) break;
    auto* const other = dynamic_cast<Body*>(part);
    if (other && other->described.level < described.level) above = other;
  }
  return above;
}

QMenu* MenuEntry::Body::Below() {
  if (!menu) {
    menu = new QMenu(window->frame());
    if (!described.popup) action->setMenu(menu);
  }
  return menu;
}

void MenuEntry::Body::Create() {
  Frame* const frame = window->frame();
  action = new QAction(frame);
  Show(1);
  if (described.popup) return;
  if (described.caption == "-") {
    action->setSeparator(true);
  } else {
    action->setText(QtText(described.caption));
  }
  if (Body* const parent = above()) {
    parent->Below()->addAction(action);
  } else {
    frame->menuBar()->addAction(action);
  }
  if (!described.shortcut.empty()) {
    action->setShortcut(QKeySequence(QtText(described.shortcut)));
    frame->addAction(action);  // also when it stands on no bar
  }
  QObject::connect(action, &QAction::triggered, action, [this, self = shared_from_this()] {
    if (!action) return;
    Show(1);  // Qt has turned the tick of an entry that carries one; that is the handler's
    if (entry->onChoose) entry->onChoose();
  });
}

void MenuEntry::Body::Release() {
  action = nullptr;
  menu = nullptr;
  Forget([this] {
    checked = described.checked;
    enabled = true;
  });
}

void MenuEntry::Body::Show(unsigned) {
  const auto [tick, on] = Read([this] { return std::pair(checked, enabled); });
  action->setCheckable(tick || action->isCheckable());
  action->setChecked(tick);
  action->setEnabled(on);
}

MenuEntry::MenuEntry(Window* window, int level, TextView caption, TextView shortcut, Flag flag)
    : body_(std::make_shared<Body>(
          this, window, Body::Description{level, caption, shortcut, flag == kChecked, false})) {}
MenuEntry::MenuEntry(Window* window, TextView caption)
    : body_(std::make_shared<Body>(this, window,
                                   Body::Description{.caption = caption, .popup = true})) {}
MenuEntry::~MenuEntry() { body_->window->Remove(body_.get()); }

Text MenuEntry::caption() const { return body_->described.caption; }
bool MenuEntry::checked() const {
  return body_->Read([this] { return body_->checked; });
}
void MenuEntry::SetChecked(bool checked) {
  body_->Write(1, [&] { return Assign(body_->checked, checked); });
}
bool MenuEntry::enabled() const {
  return body_->Read([this] { return body_->enabled; });
}
void MenuEntry::SetEnabled(bool enabled) {
  body_->Write(1, [&] { return Assign(body_->enabled, enabled); });
}

void MenuEntry::PopUp() {
  PostToWindowThread([body = body_] {
    if (body->menu) body->menu->popup(QCursor::pos());
  });
}

}  // namespace vantorel

#include <QAction>
#include <QCursor>
#include <QMenu>

#include "platform/application.h"
#include "platform/qt_text.h"
#include "platform/window/frame.h"

namespace vantorel {

struct MenuEntry::Body : Part {
  Body(MenuEntry* entry, Window* window, int level, TextView caption, TextView shortcut,
       bool checked, bool popup)
      : Part(window->body()->window()),
        entry(entry), level(level), caption(caption), shortcut(shortcut), startsChecked(checked),
        popup(popup), checked(checked) {
    this->window->Add(this);
  }

  void Create() override;
  void Release() override {
    action = nullptr;  // goes with the window
    menu = nullptr;
    Forget([this] {
      checked = startsChecked;
      enabled = true;
    });
  }
  void Show(unsigned) override {
    const auto [tick, on] = Read([this] { return std::pair(checked, enabled); });
    action->setCheckable(tick || action->isCheckable());
    action->setChecked(tick);
    action->setEnabled(on);
  }
  Body* Parent() const;
  QMenu* Below();

  MenuEntry* const entry;
  const int level;
  const Text caption, shortcut;
  const bool startsChecked, popup;
  QAction* action = nullptr;  // window thread
  QMenu* menu = nullptr;      // what opens below it, when it has entries
  bool checked = false, enabled = true;
};

// The nearest entry before this one that stands a level higher.
MenuEntry::Body* MenuEntry::Body::Parent() const {
  Body* parent = nullptr;
  for (Part* part : window->parts()) {
    if (part == this) break;
    auto* const other = dynamic_cast<Body*>(part);
    if (other && other->level < level) parent = other;
  }
  return parent;
}

QMenu* MenuEntry::Body::Below() {
  if (!menu) {
    menu = new QMenu(window->frame());
    if (!popup) action->setMenu(menu);
  }
  return menu;
}

void MenuEntry::Body::Create() {
  Frame* const frame = window->frame();
  action = new QAction(QtText(caption), frame);
  Show(~0u);
  if (popup) return;
  if (caption == "-") action->setSeparator(true);
  Body* const parent = Parent();
  if (parent) {
    parent->Below()->addAction(action);
  } else {
    frame->menuBar()->addAction(action);
  }
  if (!shortcut.empty()) {
    action->setShortcut(QKeySequence(QtText(shortcut)));
    frame->addAction(action);  // also when it stands in no bar
  }
  QObject::connect(action, &QAction::triggered, action, [this] {
    if (!action) return;
    ShowNow();
    Show(~0u);  // Qt has turned the tick of an entry that carries one; that is the handler's
    if (entry->onChoose) entry->onChoose();
  });
}

MenuEntry::MenuEntry(Window* window, int level, TextView caption, TextView shortcut, Flag flag)
    : body_(std::make_shared<Body>(this, window, level, caption, shortcut, flag == kChecked, false)) {}
MenuEntry::MenuEntry(Window* window, TextView caption)
    : body_(std::make_shared<Body>(this, window, 0, caption, TextView(), false, true)) {}
MenuEntry::~MenuEntry() { body_->window->Remove(body_.get()); }

Text MenuEntry::caption() const { return body_->caption; }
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

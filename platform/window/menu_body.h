// An entry of a menu bar or of a popup menu.
#pragma once

#include <QAction>
#include <QMenu>

#include "platform/window/window_body.h"

namespace vantorel {

struct MenuEntry::Body : Part {
  struct Description {
    int level = 0;
    Text caption, shortcut;
    bool checked = false;
    bool popup = false;  // stands on no bar; only what is below it is ever seen
  };
  Body(MenuEntry* entry, Window* window, Description described);

  void Create() override;
  void Release() override;
  void Show(unsigned) override;
  Body* above() const;  // the entry that this one opens below; null on the bar

  MenuEntry* const entry;
  const Description described;
  QAction* action = nullptr;  // both on the window thread; they go with the window
  QMenu* menu = nullptr;      // what opens below it, when it has entries
  bool checked = false, enabled = true;

 private:
  QMenu* Below();
};

}  // namespace vantorel

// What the edit boxes have in common, whatever widget shows their text.
//
// The text that threads see is the truth. The widget follows, and only while it can be seen:
// some windows keep whole pages in boxes that nobody ever looks at.
#pragma once

#include "platform/window/unit_body.h"

namespace vantorel {

struct EditState : UnitState {
  Text selected;
  bool readOnly = false;
  int maxBytes = 0;  // 0: no limit
};

struct EditBoxBody : UnitOf<QWidget, EditState> {
  enum { kReadOnly = kOwn, kEnd = kOwn * 2 };  // kEnd: the end comes into view

  EditBoxBody(Container* on, const Place& place, TextView content);

  void Show(unsigned what) override;
  // The user typed: what the box holds now.
  void Typed(QString content);
  void Selected(const QString& text);

  virtual void Fill(const QString& content) = 0;
  virtual void SetReadOnly(bool readOnly) = 0;
  virtual void SelectAll() = 0;
  virtual void ShowEnd() = 0;

 private:
  EditBox* edit() const { return static_cast<EditBox*>(unit); }

  bool stale_ = false;
  QString shown_;  // what the widget holds
};

}  // namespace vantorel

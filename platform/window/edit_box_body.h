// What the edit boxes have in common, whatever widget shows their text.
//
// The text that threads see is the truth. The widget follows, and only while it can be seen:
// some windows keep whole pages in boxes that nobody ever looks at.
#pragma once

#include "platform/window/unit_body.h"

namespace vantorel {

struct EditState : UnitState {
  Text selected;
  Text appended;  // the end of the text that the widget has not been given yet
  bool readOnly = false;
  int maxBytes = 0;  // 0: no limit
};

struct EditBoxBody : UnitOf<QWidget, EditState> {
  enum { kReadOnly = kOwn, kAppended = kOwn * 2 };

  EditBoxBody(Container* on, const Place& place, TextView content);

  void Show(unsigned what) override;
  // The user typed: what the box holds now.
  void Typed(QString content);
  void Selected(const QString& text);

  virtual void Fill(const QString& content) = 0;
  // `content` is what the widget holds and `end` behind it.
  virtual void Extend(const QString& content, const QString& /*end*/) { Fill(content); }
  virtual void SetReadOnly(bool readOnly) = 0;
  virtual void SelectAll() = 0;
  virtual void Empty() { SetText({}); }
  virtual bool CanUndo() const { return false; }
  virtual void ShowEnd() = 0;
  virtual void PutCursorAtEnd() {}  // from the start, where nobody has put it

 private:
  EditBox* edit() const { return static_cast<EditBox*>(unit); }

  bool stale_ = false;
  QString shown_;  // what the widget holds
};

}  // namespace vantorel

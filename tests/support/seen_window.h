// A window used by what stands in it, for tests that don't know its units by name. What is
// hidden can't be found. On the window thread.
//
// A box is named by a part of the label in front of it or above it ("店铺地址"), or by its number
// in reading order ("#2").
#pragma once

#include <QPointer>
#include <QWidget>
#include <optional>
#include <vector>

#include "toolkit/text.h"

namespace vantorel {

class SeenWindow {
 public:
  static std::vector<SeenWindow> All();  // the program's windows that are on the screen
  friend bool operator==(const SeenWindow&, const SeenWindow&) = default;

  bool isOpen() const { return frame_ && frame_->isVisible(); }
  Text caption() const;

  // False when there is no such thing, or when it is disabled.
  bool ChooseEntry(TextView caption);
  bool Press(TextView caption);  // a button, a check or radio box, a label
  bool TypeAnew(TextView box, TextView text);
  bool ChooseItem(TextView item);  // in the drop list that has it
  bool TickRow(TextView row);      // by its number from 1 ("#2") or by the text of a cell
  void AskToClose();

  std::optional<Text> Content(TextView box) const;
  Text Rows() const;  // a line each, with " | " between the cells that hold something
  Text AllTexts() const;

 private:
  explicit SeenWindow(QWidget* frame) : frame_(frame) {}
  template <class Widget>
  std::vector<Widget*> Seen() const;  // in reading order
  QWidget* Box(TextView name) const;

  QPointer<QWidget> frame_;
};

}  // namespace vantorel

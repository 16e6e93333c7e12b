// The units that stand on windows. window.h says how a window is described, which thread may
// do what, and when events are raised.
#pragma once

#include <functional>
#include <memory>
#include <vector>

#include "platform/picture.h"
#include "toolkit/dates.h"
#include "toolkit/text.h"

namespace vantorel {

struct Key {
  int code = 0;  // as the keyboard event has it: 13 Enter, 27 Escape, 65 "A", 112 F1
  bool ctrl = false, shift = false, alt = false;
};

// What units stand on: a window, a group box, a picture box.
class Container {
 public:
  Container(const Container&) = delete;
  Container& operator=(const Container&) = delete;

  struct Body;  // platform/ only
  const std::shared_ptr<Body>& body() const { return body_; }

 protected:
  explicit Container(std::shared_ptr<Body> body) : body_(std::move(body)) {}
  ~Container() = default;
  std::shared_ptr<Body> body_;
};

// How a unit follows when its window is made larger or smaller than described: the percent of
// that difference that is added to each number of its place. The right one of two boxes that
// share the width has {.left = 50, .width = 50}.
struct Growth {
  int left = 0, top = 0, width = 0, height = 0;
  friend bool operator==(const Growth&, const Growth&) = default;
  friend constexpr Growth operator|(const Growth& a, const Growth& b) {
    return {a.left + b.left, a.top + b.top, a.width + b.width, a.height + b.height};
  }
};
inline constexpr Growth kMovesRight{.left = 100}, kMovesDown{.top = 100};
inline constexpr Growth kWidens{.width = 100}, kHeightens{.height = 100};

class Unit {
 public:
  Unit(const Unit&) = delete;
  Unit& operator=(const Unit&) = delete;

  // The caption, or the content of an edit box; lines are separated by CR LF.
  Text text() const;
  void SetText(TextView text);
  bool visible() const;
  void SetVisible(bool visible);
  bool enabled() const;
  void SetEnabled(bool enabled);
  Place place() const;  // inside its container
  void SetPlace(const Place& place);
  void MoveTo(int left, int top);
  void Resize(int width, int height);
  void SetFont(const Font& font);
  void SetTextColor(Color color);
  void SetBackColor(Color color);  // of an edit box, the same in every look
  // Shown while the mouse rests on the unit; the wheel scrolls through one of many lines.
  Text tip() const;
  void SetTip(TextView tip);
  void Focus();
  void LeaveOutOfTabs();  // only a click brings the keyboard there
  // The user moves the unit inside its container until the mouse button is released. Called
  // from onMouseDown.
  void DragWithMouse(std::function<void()> released);

  std::function<void()> onClick;  // a button or box was clicked, anything else pressed
  std::function<void()> onDoubleClick;
  std::function<void()> onMouseDown;  // left button
  std::function<void()> onRightDown;
  std::function<void()> onMouseMove;
  std::function<void()> onFocus;
  std::function<void()> onLeave;              // lost the focus
  std::function<bool(const Key&)> onKeyDown;  // false swallows the key

  struct Body;  // platform/ only
  const std::shared_ptr<Body>& body() const { return body_; }

 protected:
  explicit Unit(std::shared_ptr<Body> body);
  ~Unit();
  std::shared_ptr<Body> body_;
};

enum class Align { kLeft, kCentre, kRight };

// What a label does with a text that is longer than its place: it grows, or it ends in "…" and
// has the whole text as its tip.
enum class Overflow { kGrows, kElided };

// One with onClick looks like a link.
class Label : public Unit {
 public:
  Label(Container* on, Place place, TextView text = {}, Align align = Align::kLeft);
  Label(Container* on, Place place, TextView text, Overflow overflow);
};

enum class Look { kNormal, kFlat };

// A large one, at least 44 pixels high, looks like the window's main action.
class Button : public Unit {
 public:
  Button(Container* on, Place place, TextView caption, Look look = Look::kNormal);
};

// kMany: long lines scroll sideways. kPath: one line for the path of a file or folder; what is
// copied or dragged from a file manager takes the place of what the box holds.
enum class Lines { kOne, kMany, kWrapped, kPath };

class EditBox : public Unit {
 public:
  EditBox(Container* on, Place place, TextView content = {});
  EditBox(Container* on, Place place, Lines lines, TextView content = {});

  // Reads and writes back in one step on the window thread, so that nothing that the user
  // types meanwhile is lost. Returns when it is done; the cursor stays where it was.
  void Change(std::function<Text(const Text&)> change);
  void Append(TextView text);  // at the end, which comes into view
  void SelectAll();
  void Empty();  // as if the user did it: Ctrl+Z brings the text back
  void PutCursorAtEnd();
  Text selectedText() const;
  void SetReadOnly(bool readOnly);
  void SetMaxBytes(int bytes);  // what the user may type, in GBK bytes

  std::function<void()> onChange;

 protected:
  explicit EditBox(std::shared_ptr<Body> body) : Unit(std::move(body)) {}
};

// An edit box in which only digits can be typed, nine at most.
class NumberBox : public EditBox {
 public:
  NumberBox(Container* on, Place place, int number);
  int number() const;  // 0 when it is empty
  void SetNumber(int number);
};

// An edit box for texts to read, in which addresses can be clicked.
class RichEditBox : public EditBox {
 public:
  RichEditBox(Container* on, Place place, TextView content = {});
};

class CheckBox : public Unit {
 public:
  CheckBox(Container* on, Place place, TextView caption, bool checked = false);
  bool checked() const;
  void SetChecked(bool checked);
};

// The radio boxes of one container exclude each other.
class RadioBox : public Unit {
 public:
  RadioBox(Container* on, Place place, TextView caption, bool checked = false);
  bool checked() const;
  void SetChecked(bool checked);
};

// text() is the chosen item.
class DropList : public Unit {
 public:
  DropList(Container* on, Place place, std::vector<Text> items, int chosen = -1);
  std::vector<Text> items() const;
  void SetItems(std::vector<Text> items);  // none is chosen then
  int chosen() const;                      // -1: none
  void Choose(int index);
  void ChooseText(TextView item);  // stays as it is when no item has that text

  std::function<void()> onChoose;
};

struct Range {
  int least = 0, most = 100;
  int line = 1, page = 10;  // steps of the keys and of a click beside the handle
  int tick = 0;             // distance of the marks; 0: none
};

class Slider : public Unit {
 public:
  Slider(Container* on, Place place, const Range& range = {}, int position = 0);
  int position() const;
  void SetPosition(int position);  // kept within the range

  std::function<void()> onMove;

 protected:
  Slider(Container* on, Place place, const Range& range, bool bar, bool upright);
};

class ScrollBar : public Slider {
 public:
  enum Direction { kHorizontal, kVertical };
  ScrollBar(Container* on, Place place, Direction direction, const Range& range = {});
  void SetRange(const Range& range);
};

class ProgressBar : public Unit {
 public:
  ProgressBar(Container* on, Place place, int most = 100);
  int position() const;
  void SetPosition(int position);  // kept between 0 and the maximum
  void Advance(int steps = 1);
  int maximum() const;
  void SetMaximum(int most);  // at least 1
};

// A day, typed or picked from a calendar. It shows today whenever its window opens.
class DatePicker : public Unit {
 public:
  DatePicker(Container* on, Place place);
  DateTime date() const;  // at midnight
  // Months and days that lie outside their range count on: month 0 is last year's December.
  void SetDate(const DateTime& date);
};

struct StatusPart {
  Text text;
  int width = 0;  // 0: the rest
};

// Takes the lowest kHeight pixels of its window, whatever size that has. text() and SetText()
// mean the first part.
class StatusBar : public Unit {
 public:
  static constexpr int kHeight = 26;
  StatusBar(Container* window, std::vector<StatusPart> parts);
  Text part(int index) const;
  void SetPart(int index, TextView text);
};

class GroupBox : public Unit, public Container {
 public:
  enum Ground { kClear, kOpaque };  // kOpaque: for one that pops up over other units
  GroupBox(Container* on, Place place, TextView caption = {}, Ground ground = kClear);
  using Unit::body;
};

enum class Fit { kStretch, kCentre, kTopLeft };

class PictureBox : public Unit, public Container {
 public:
  PictureBox(Container* on, Place place, Fit fit = Fit::kStretch);
  using Unit::body;
  void SetPicture(const Picture& picture);
  Picture picture() const;
};

class ColorBox : public Unit {
 public:
  ColorBox(Container* on, Place place, Color color = kBlack);
  Color color() const;
  void SetColor(Color color);

  std::function<void()> onChange;
};

struct Column {
  Text title;
  int width = 100;  // 0: hidden
  Align align = Align::kLeft;
  bool grows = false;  // takes the room that the others leave; where none does, the last one
};

// Rows and columns are counted from 0.
class ListView : public Unit {
 public:
  enum Style { kPlain, kWithTicks, kWithPictures, kWithTicksAndPictures };
  ListView(Container* on, Place place, std::vector<Column> columns, Style style = kPlain);

  int rowCount() const;
  int columnCount() const;
  Text columnTitle(int column) const;
  void SetColumnTitle(int column, TextView title);
  int AddRow(std::vector<Text> cells);  // its index
  void InsertRow(int row, std::vector<Text> cells);
  void RemoveRow(int row);
  void Clear();
  Text cell(int row, int column) const;
  void SetCell(int row, int column, TextView text);
  std::vector<Text> row(int row) const;
  bool ticked(int row) const;
  void SetTicked(int row, bool ticked);
  void SetAllTicked(bool ticked);
  void SetRowPicture(int row, const Picture& picture);
  void ShowRow(int row);              // scrolls as far as needed
  int current() const;                // the first selected row; -1: none
  void SetCurrent(int row);           // selects only this one and shows it
  std::vector<int> selected() const;  // ascending
  void SetSelected(int row, bool selected);
  void SelectAll();

  std::function<void()> onSelect;
  std::function<void(int row)> onTick;
  std::function<void(int row)> onRowClick;  // with the left button, anywhere but on its tick box
  std::function<void(int column)> onTitleClick;
};

}  // namespace vantorel

// Windows and their units.
//
// A window is a struct whose members are its units, in the order in which they are laid
// out; kind, place, caption and role of a unit stand on one line:
//
//   struct ClosePromptWindow : Window {
//     ClosePromptWindow() : Window("关闭提示：", {320, 180}) {}
//     RadioBox 单选框1{this, {70, 50, 200, 20}, "等待下载完成再退出"};
//     Button   按钮1{this, {70, 120, 80, 28}, "确定"};
//   };
//
// The struct is only the description and the handles: TheWindow<W>() makes it once and it
// lives until the program ends, while the real window exists between Open() and its
// closing. Each opening begins with the units as they are described.
//
// Threads: every member function may be called from any thread at any time. A setter is
// carried out by the window thread soon, a getter answers from a copy that holds what was
// set last or what the user did since; both do nothing (and answer with the described
// value) while the window is not open. Events are functions that are set before the window
// opens, in its constructor or by the code that binds it; they run on the window thread.
//
// Events are raised by the user. From code only EditBox::onChange is raised (when SetText
// changes the content) and the window events that opening, closing, moving and resizing
// cause.
#pragma once

#include <chrono>
#include <functional>
#include <memory>
#include <vector>

#include "platform/picture.h"
#include "platform/worker.h"
#include "toolkit/text.h"

namespace vantorel {

class Window;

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
  void Focus();
  // The user moves the unit inside its container until the mouse button is released. Called
  // from onMouseDown.
  void DragWithMouse(std::function<void()> released);

  std::function<void()> onClick;        // a button or box was clicked, anything else pressed
  std::function<void()> onDoubleClick;
  std::function<void()> onMouseDown;    // left button
  std::function<void()> onRightDown;
  std::function<void()> onMouseMove;
  std::function<void()> onFocus;
  std::function<void()> onLeave;        // lost the focus
  std::function<bool(const Key&)> onKeyDown;  // false swallows the key

  struct Body;  // platform/ only
  const std::shared_ptr<Body>& body() const { return body_; }

 protected:
  explicit Unit(std::shared_ptr<Body> body);
  ~Unit();
  std::shared_ptr<Body> body_;
};

enum class Align { kLeft, kCentre, kRight };

class Label : public Unit {
 public:
  Label(Container* on, Place place, TextView text = {}, Align align = Align::kLeft);
};

enum class Look { kNormal, kFlat };

class Button : public Unit {
 public:
  Button(Container* on, Place place, TextView caption, Look look = Look::kNormal);
};

enum class Lines { kOne, kMany, kWrapped };  // kMany: long lines scroll sideways

class EditBox : public Unit {
 public:
  EditBox(Container* on, Place place, TextView content = {});
  EditBox(Container* on, Place place, Lines lines, TextView content = {});

  // Reads and writes back in one step on the window thread, so that nothing that the user
  // types meanwhile is lost. Returns when it is done; the cursor stays where it was.
  void Change(std::function<Text(const Text&)> change);
  void Append(TextView text);  // at the end, which comes into view
  void SelectAll();
  Text selectedText() const;
  void SetReadOnly(bool readOnly);
  void SetMaxBytes(int bytes);  // what the user may type, in GBK bytes

  std::function<void()> onChange;

 protected:
  explicit EditBox(std::shared_ptr<Body> body) : Unit(std::move(body)) {}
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
  void ChooseText(TextView item);          // stays as it is when no item has that text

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
  void SetPosition(int position);
};

class GroupBox : public Unit, public Container {
 public:
  GroupBox(Container* on, Place place, TextView caption = {});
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
};

// Rows and columns are counted from 0.
class ListView : public Unit {
 public:
  enum Style { kPlain, kWithTicks, kWithPictures, kWithTicksAndPictures };
  ListView(Container* on, Place place, std::vector<Column> columns,
           Style style = kPlain);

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
  void ShowRow(int row);  // scrolls as far as needed
  int current() const;    // the first selected row; -1: none
  void SetCurrent(int row);  // selects only this one and shows it
  std::vector<int> selected() const;  // ascending
  void SetSelected(int row, bool selected);
  void SelectAll();
  void SortBy(int column, bool descending);

  std::function<void()> onSelect;
  std::function<void(int row)> onTick;
  std::function<void(int column)> onTitleClick;
};

class Timer {
 public:
  explicit Timer(Window* window);
  ~Timer();
  Timer(const Timer&) = delete;
  Timer& operator=(const Timer&) = delete;
  int interval() const;           // 0: stopped
  void SetInterval(int milliseconds);  // also begins the wait anew

  std::function<void()> onTick;

  struct Body;  // platform/ only

 private:
  std::shared_ptr<Body> body_;
};

// A menu bar is made of the entries that a window declares with a level, in their order: 0
// stands on the bar, 1 opens below the last 0, 2 below the last 1. "-" is a separator.
// Accelerators ("Ctrl+F2") work whenever the window has the focus.
class MenuEntry {
 public:
  enum Flag { kNone, kChecked };
  MenuEntry(Window* window, int level, TextView caption, TextView shortcut = {},
            Flag flag = kNone);
  ~MenuEntry();
  MenuEntry(const MenuEntry&) = delete;
  MenuEntry& operator=(const MenuEntry&) = delete;
  bool checked() const;
  void SetChecked(bool checked);
  bool enabled() const;
  void SetEnabled(bool enabled);
  Text caption() const;
  void PopUp();  // the entries below this one, at the mouse

  std::function<void()> onChoose;

  struct Body;  // platform/ only
  const std::shared_ptr<Body>& body() const { return body_; }

 protected:
  MenuEntry(Window* window, TextView caption);  // a PopupMenu
  std::shared_ptr<Body> body_;
};

// A level-0 entry that stands on no bar; the entries that follow it are its own.
class PopupMenu : public MenuEntry {
 public:
  explicit PopupMenu(Window* window, TextView name = {}) : MenuEntry(window, name) {}
};

class TrayIcon {
 public:
  explicit TrayIcon(Window* window);
  ~TrayIcon();
  TrayIcon(const TrayIcon&) = delete;
  TrayIcon& operator=(const TrayIcon&) = delete;
  void Show(TextView tip);  // with the program's icon
  void Hide();

  enum Press { kLeft = 1, kLeftDouble = 2, kRight = 3 };
  std::function<void(Press)> onPress;

 private:
  struct Body;
  std::shared_ptr<Body> body_;
};

class BalloonTip {
 public:
  explicit BalloonTip(Window* window);
  ~BalloonTip();
  BalloonTip(const BalloonTip&) = delete;
  BalloonTip& operator=(const BalloonTip&) = delete;
  void ShowAtMouse(TextView text);
  void ShowAt(int left, int top, TextView text);  // on the screen
  void Hide();
  Text text() const;  // what is shown, else empty

 private:
  struct Body;
  std::shared_ptr<Body> body_;
};

// Files dropped on a unit, as paths.
class DropTarget {
 public:
  explicit DropTarget(Unit* unit);
  ~DropTarget();
  DropTarget(const DropTarget&) = delete;
  DropTarget& operator=(const DropTarget&) = delete;

  std::function<void(const std::vector<Text>& files)> onFiles;

 private:
  struct Body;
  std::shared_ptr<Body> body_;
};

struct WindowSize {
  int width = 0, height = 0;
};
enum class Border { kFixed, kResizable };

class Window : public Container {
 public:
  Window(TextView caption, WindowSize size, Border border = Border::kFixed);

  // Opens it, or brings it to the front when it is open. With an owner it stays above the
  // owner and closes with it.
  void Open(Window* owner = nullptr);
  // The other windows are disabled meanwhile; returns when this one is closed.
  void OpenModal(Window* owner = nullptr);
  void Close();  // without asking onMayClose
  bool isOpen() const;

  Text caption() const;
  void SetCaption(TextView caption);
  bool visible() const;
  void SetVisible(bool visible);
  Place place() const;  // on the screen; the size is that of the inside
  void SetPlace(const Place& place);
  enum class Display { kNormal, kCentred, kMinimised, kMaximised };
  Display display() const;
  void SetDisplay(Display display);

  // A worker that is asked to end when the window closes.
  Worker StartJob(std::function<void()> job);

  std::function<void()> onCreated;       // before it is shown
  std::function<void()> onResize;        // also once while it opens
  std::function<void()> onMove;          // also when minimised, maximised or restored
  std::function<bool()> onMayClose;      // false: it stays open
  std::function<void()> onDestroy;       // the units still answer
  std::function<void()> onRightDown;     // on its own surface
  std::function<bool(const Key&)> onKeyDown;

 protected:
  ~Window();  // on the window thread, or after the program's end
};

// The program's one window of that kind, made when it is first asked for.
template <class W>
W& TheWindow() {
  static W* const window = new W;  // workers may still ask when the program ends
  return *window;
}

// 1 to 6: the looks that every window of the program can have; takes effect at once.
void UseLook(int number);

// The program's icon, square, on a transparent ground.
Picture ProgramIcon(int size);

}  // namespace vantorel

#include <QClipboard>
#include <QGuiApplication>
#include <QLineEdit>
#include <QMenu>
#include <QMimeData>
#include <QPlainTextEdit>
#include <QScrollBar>
#include <QTextBlock>
#include <QValidator>
#include <algorithm>

#include "platform/application.h"
#include "platform/qt_text.h"
#include "platform/window/edit_box_body.h"
#include "toolkit/links.h"
#include "toolkit/search.h"

namespace vantorel {
namespace {

// Lines of Qt end with a single line feed.
QString QtLines(TextView text) { return QtText(text).remove(u'\r'); }

// Where two texts begin and stop to differ.
struct Difference {
  Difference(const QString& old, const QString& now) {
    const qsizetype most = qMin(old.size(), now.size());
    while (begin < most && old[begin] == now[begin]) ++begin;
    while (tail < most - begin && old[old.size() - 1 - tail] == now[now.size() - 1 - tail]) ++tail;
  }
  qsizetype begin = 0, tail = 0;
};

// What the user changed in a text that had been set anew before he saw it: his part goes into
// the new one, at the place that he meant.
QString Merged(const QString& shown, const QString& typed, const QString& set) {
  const Difference user(shown, typed), code(shown, set);
  const QString added = typed.mid(user.begin, typed.size() - user.tail - user.begin);
  const qsizetype removed = shown.size() - user.tail - user.begin;
  QString merged = set;
  if (user.begin + removed <= code.begin) return merged.replace(user.begin, removed, added);
  if (user.tail + removed <= code.tail) {
    return merged.replace(set.size() - user.tail - removed, removed, added);
  }
  return merged.insert(qMin(user.begin, set.size()), added);
}

// An address that was copied from a table or a chat ends with a line break.
class OnOneLine : public QValidator {
 public:
  using QValidator::QValidator;
  State validate(QString& text, int& cursor) const override {
    cursor -= int(text.first(cursor).count(u'\n'));
    text.remove(u'\n');
    return Acceptable;
  }
};

struct LineBody : EditBoxBody {
  using EditBoxBody::EditBoxBody;

  QLineEdit* box() const { return static_cast<QLineEdit*>(widget); }
  virtual QLineEdit* NewBox(QWidget* parent) { return new Heard<QLineEdit>(this, parent); }
  QWidget* Make(QWidget* parent) override {
    QLineEdit* const box = NewBox(parent);
    box->setValidator(new OnOneLine(box));
    QObject::connect(box, &QLineEdit::textChanged, box, [this](const QString& now) { Typed(now); });
    QObject::connect(box, &QLineEdit::selectionChanged, box,
                     [this, box] { Selected(box->selectedText()); });
    return box;
  }
  void Fill(const QString& content) override {
    const int cursor = box()->hasFocus() ? box()->cursorPosition() : 0;
    box()->setText(content);
    box()->setCursorPosition(cursor);
  }
  void SetReadOnly(bool readOnly) override { box()->setReadOnly(readOnly); }
  void SelectAll() override { box()->selectAll(); }
  void Empty() override {
    box()->selectAll();
    box()->del();
  }
  bool CanUndo() const override { return box()->isUndoAvailable(); }
  void ShowEnd() override { box()->end(false); }
};

struct NumberBody : LineBody {
  using LineBody::LineBody;

  QWidget* Make(QWidget* parent) override {
    auto* const box = static_cast<QLineEdit*>(LineBody::Make(parent));
    const QRegularExpression digits(QStringLiteral("[0-9]{0,9}"));
    box->setValidator(new QRegularExpressionValidator(digits, box));
    box->setAlignment(Qt::AlignCenter);
    return box;
  }
};

class PathLine : public QLineEdit {
 public:
  using QLineEdit::QLineEdit;

  std::function<void(const Text& path)> hold;

 protected:
  void dragEnterEvent(QDragEnterEvent* event) override {
    event->mimeData()->hasUrls() ? event->acceptProposedAction() : QLineEdit::dragEnterEvent(event);
  }
  void dragMoveEvent(QDragMoveEvent* event) override {
    event->mimeData()->hasUrls() ? event->acceptProposedAction() : QLineEdit::dragMoveEvent(event);
  }
  void dropEvent(QDropEvent* event) override {
    if (!TakesFile(event->mimeData())) return QLineEdit::dropEvent(event);
    event->acceptProposedAction();
  }
  void keyPressEvent(QKeyEvent* event) override {
    event->matches(QKeySequence::Paste) ? Paste() : QLineEdit::keyPressEvent(event);
  }
  void contextMenuEvent(QContextMenuEvent* event) override {
    QMenu* const menu = createStandardContextMenu();
    menu->setAttribute(Qt::WA_DeleteOnClose);
    const QString key = QKeySequence(QKeySequence::Paste).toString(QKeySequence::NativeText);
    for (QAction* const action : menu->actions()) {
      if (!action->text().endsWith(u'\t' + key)) continue;
      action->disconnect(this);
      connect(action, &QAction::triggered, this, &PathLine::Paste);
    }
    menu->popup(event->globalPos());
  }

 private:
  void Paste() {
    if (!TakesFile(QGuiApplication::clipboard()->mimeData())) paste();
  }
  bool TakesFile(const QMimeData* data) {
    if (!data) return false;
    const std::vector<Text> files = FilesIn(*data);
    const Text line = TextOfUser(data->text().section(u'\n', 0, 0).trimmed());
    // The address of a share that isn't open yet stands alone too.
    if (files.empty() && !Contains(line, "://")) return false;
    hold(files.empty() ? line : files.front());
    return true;
  }
};

struct PathBody : LineBody {
  using LineBody::LineBody;

  QLineEdit* NewBox(QWidget* parent) override {
    auto* const box = new Heard<PathLine>(this, parent);
    box->hold = [this](const Text& path) {
      if (!widget) return;
      unit->SetText(path);
      unit->Focus();
      ShowEnd();
    };
    return box;
  }
};

class LinesWidget : public Heard<QPlainTextEdit> {
 public:
  using Heard::Heard;

 protected:
  // A link that is pasted or dropped onto another one gets a line of its own, or both were lost.
  void insertFromMimeData(const QMimeData* source) override {
    // Some file managers copy only addresses: "file:///packs/1.csv".
    const auto files = FilesIn(*source);
    const QString text =
        source->hasUrls() && !files.empty() ? QtLines(Join(files, "\r\n")) : source->text();
    if (text.isEmpty()) return;
    // Qt crashes where nothing has been copied, or where the program that it was copied from has
    // ended, be it since the text was read.
    QMimeData copy;
    copy.setText(text);
    const QLatin1String mark("://");
    // "https://", "item.htm?id=1" and "1.csv" are only parts of one.
    const auto isLink = [mark](const QString& text) {
      if (text.contains(mark)) return !text.endsWith(mark);
      return std::ranges::any_of(LinkLines(TextOfUser(text)), [](const Text& line) {
        return BeginsAddress(UpTo(line, "?")) || (line.starts_with('/') && IsPackPath(line));
      });
    };
    QTextCursor cursor = textCursor();
    // Without a scheme it may also be meant for what is selected, or for the scheme in front.
    const QString front = cursor.block().text().first(cursor.positionInBlock());
    const bool addsLink =
        isLink(text) && (text.contains(mark) || (!cursor.hasSelection() && !front.endsWith(mark)));
    cursor.beginEditBlock();
    // A word is often selected by a double click that wasn't meant for it.
    if (addsLink && !isLink(cursor.selectedText()) && !cursor.atBlockStart() &&
        isLink(cursor.block().text())) {
      cursor.movePosition(QTextCursor::EndOfBlock);
      const bool hasEmptyLine = cursor.block().next().length() == 1;
      hasEmptyLine ? void(cursor.movePosition(QTextCursor::NextBlock)) : cursor.insertBlock();
      setTextCursor(cursor);
    }
    Heard::insertFromMimeData(&copy);
    const QString behind = cursor.block().text().mid(cursor.positionInBlock());
    if (addsLink && !cursor.atBlockStart() && isLink(behind)) cursor.insertBlock();
    cursor.endEditBlock();
  }
  // What a button has emptied comes back also where the user can't type.
  void keyPressEvent(QKeyEvent* event) override {
    isReadOnly() && event->matches(QKeySequence::Undo) ? undo() : Heard::keyPressEvent(event);
  }
};

struct LinesBody : EditBoxBody {
  LinesBody(Container* on, const Place& place, TextView content, bool wrapped)
      : EditBoxBody(on, place, content), wrapped(wrapped) {}

  QPlainTextEdit* box() const { return static_cast<QPlainTextEdit*>(widget); }
  QWidget* Make(QWidget* parent) override {
    auto* const box = new LinesWidget(this, parent);
    box->setTabChangesFocus(true);  // or the keyboard would never get out
    box->setLineWrapMode(wrapped ? QPlainTextEdit::WidgetWidth : QPlainTextEdit::NoWrap);
    QObject::connect(box, &QPlainTextEdit::textChanged, box, [this, box] {
      emptied_ = false;
      Typed(box->toPlainText());
    });
    QObject::connect(box, &QPlainTextEdit::selectionChanged, box, [this, box] {
      Selected(box->textCursor().selectedText().replace(QChar::ParagraphSeparator, u'\n'));
    });
    return box;
  }
  // Changes only what differs, so that the cursor, the selection and the view stay.
  void Fill(const QString& content) override {
    const QString old = box()->document()->toPlainText();
    const Difference changed(old, content);
    Exchange(int(changed.begin), int(old.size() - changed.tail),
             content.mid(changed.begin, content.size() - changed.tail - changed.begin));
  }
  void Extend(const QString&, const QString& end) override {
    emptied_ = false;
    const int last = box()->document()->characterCount() - 1;
    Exchange(last, last, end);
  }
  void Exchange(int begin, int end, const QString& text) {
    QTextDocument* const document = box()->document();
    const int at = box()->textCursor().position();
    QTextCursor cursor(document);
    cursor.setPosition(begin);
    cursor.setPosition(end, QTextCursor::KeepAnchor);
    emptied_ ? cursor.joinPreviousEditBlock() : cursor.beginEditBlock();
    cursor.insertText(text);
    cursor.endEditBlock();
    if (at <= begin && box()->textCursor().position() != at) {
      // What comes in right at the cursor has pushed it along.
      QTextCursor back = box()->textCursor();
      back.setPosition(at);
      box()->setTextCursor(back);
    }
    // The user takes back only what he did himself, as he left it.
    if (!emptied_) document->clearUndoRedoStacks();
  }
  void SetReadOnly(bool readOnly) override { box()->setReadOnly(readOnly); }
  void SelectAll() override { box()->selectAll(); }
  void Empty() override {
    QTextCursor everything(box()->document());
    everything.select(QTextCursor::Document);
    everything.removeSelectedText();
    emptied_ = true;
  }
  bool CanUndo() const override { return box()->document()->isUndoAvailable(); }
  void ShowEnd() override {
    box()->verticalScrollBar()->setValue(box()->verticalScrollBar()->maximum());
  }
  // Where the user has put it himself, it stays. So does the view: the click that has brought him
  // here is still to find its place.
  void PutCursorAtEnd() override {
    if (!box()->textCursor().atStart() || box()->textCursor().hasSelection()) return;
    QScrollBar* const bars[] = {box()->horizontalScrollBar(), box()->verticalScrollBar()};
    const int shown[] = {bars[0]->value(), bars[1]->value()};
    box()->moveCursor(QTextCursor::End);
    for (int i = 0; i < 2; ++i) bars[i]->setValue(shown[i]);
  }

  const bool wrapped;

 private:
  // The last that the user can take back is that it was emptied, with what code has put there
  // since: other links, or the hint that an empty box gets when he looks at another window.
  bool emptied_ = false;
};

std::shared_ptr<Unit::Body> MakeBody(Container* on, const Place& place, Lines lines,
                                     TextView content) {
  if (lines == Lines::kOne) return std::make_shared<LineBody>(on, place, content);
  if (lines == Lines::kPath) return std::make_shared<PathBody>(on, place, content);
  return std::make_shared<LinesBody>(on, place, content, lines == Lines::kWrapped);
}

}  // namespace

EditBoxBody::EditBoxBody(Container* on, const Place& place, TextView content)
    : UnitOf(on, {{.text = content, .place = place}}) {}

void EditBoxBody::Show(unsigned what) {
  const auto [seen, readOnly] = Read([this] {
    return std::pair(now.visible && now.place.width > 0 && now.place.height > 0, now.readOnly);
  });
  stale_ |= bool(what & kText);
  stale_ |= what & kAppended && !seen;
  // A log or a list of links grows by its end alone, at a cost that doesn't grow with it.
  const bool whole = stale_ && seen;
  Text fresh;
  Take(0, [&] {
    fresh = std::exchange(now.appended, {});
    if (whole) fresh = now.text;
  });
  if (whole) {
    const QSignalBlocker quiet(widget);
    shown_ = QtLines(fresh);
    Fill(shown_);
    stale_ = false;
  } else if (!fresh.empty() && seen) {
    const QSignalBlocker quiet(widget);
    const QString end = QtLines(fresh);
    shown_ += end;
    Extend(shown_, end);
  }
  if (what & kReadOnly) SetReadOnly(readOnly);
  if (what & kAppended && what != kEverything) ShowEnd();
  Body::Show(what);
  if (what & (unsigned{kText} | kAppended) && what != kEverything && edit()->onChange)
    edit()->onChange();
}

void EditBoxBody::Typed(QString content) {
  if (!widget) return;
  Text typed = TextOfUser(content);
  const auto most = size_t(Read([this] { return now.maxBytes; }));
  if (most > 0 && typed.size() > most) {
    // Only as much of the new part goes in as there is room for.
    const Difference added(shown_, content);
    qsizetype end = content.size() - added.tail;
    while (end > added.begin && typed.size() > most) {
      content.remove(--end, 1);
      typed = TextOfUser(content);
    }
    const QSignalBlocker quiet(widget);
    Fill(content);
  }
  Take(
      unsigned{kText} | kAppended, [&] { now.text = typed; },
      [&] { now.text = TextOfUser(Merged(shown_, content, QtLines(now.text))); });
  shown_ = content;
  if (edit()->onChange) edit()->onChange();
}

void EditBoxBody::Selected(const QString& text) {
  Take(0, [&] { now.selected = TextOfUser(text); });
}

EditBox::EditBox(Container* on, Place place, TextView content)
    : EditBox(on, place, Lines::kOne, content) {}
EditBox::EditBox(Container* on, Place place, Lines lines, TextView content)
    : Unit(MakeBody(on, place, lines, content)) {}

NumberBox::NumberBox(Container* on, Place place, int number)
    : EditBox(std::make_shared<NumberBody>(on, place, Text(std::to_string(number)))) {}
int NumberBox::number() const { return QtText(text()).toInt(); }
void NumberBox::SetNumber(int number) { SetText(Text(std::to_string(number))); }

void EditBox::Change(std::function<Text(const Text&)> change) {
  auto& body = BodyOf<EditBoxBody>(this);
  CallOnWindowThread([&] {
    // Another worker may set the text meanwhile; then once more with that one.
    for (bool done = false; body.widget && !done;) {
      const Text before = text();
      const Text after = change(before);
      body.Write(Body::kText, [&] {
        done = body.now.text == before;
        return done && Assign(body.now.text, after);
      });
    }
  });
}

void EditBox::Append(TextView text) {
  auto& body = BodyOf<EditBoxBody>(this);
  body.Write(EditBoxBody::kAppended, [&] {
    body.now.text += text;
    body.now.appended += text;
    return !text.empty();
  });
}

void EditBox::SelectAll() {
  auto& body = BodyOf<EditBoxBody>(this);
  body.Do([&body] { body.SelectAll(); });
}

void EditBox::Empty() {
  auto& body = BodyOf<EditBoxBody>(this);
  body.Do([this, &body] {
    if (!text().empty()) body.Empty();
    if (body.CanUndo()) body.widget->setFocus();  // where Ctrl+Z is heard
  });
}

void EditBox::PutCursorAtEnd() {
  auto& body = BodyOf<EditBoxBody>(this);
  body.Do([&body] { body.PutCursorAtEnd(); });
}

Text EditBox::selectedText() const {
  const auto& body = BodyOf<EditBoxBody>(this);
  return body.Read([&] { return body.now.selected; });
}

void EditBox::SetReadOnly(bool readOnly) {
  auto& body = BodyOf<EditBoxBody>(this);
  body.Write(EditBoxBody::kReadOnly, [&] { return Assign(body.now.readOnly, readOnly); });
}

void EditBox::SetMaxBytes(int bytes) {
  auto& body = BodyOf<EditBoxBody>(this);
  body.Write(0, [&] { return Assign(body.now.maxBytes, bytes); });
}

}  // namespace vantorel

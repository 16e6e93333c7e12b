#include <QApplication>
#include <QRegularExpression>
#include <QScrollBar>
#include <QTextBrowser>

#include "platform/qt_text.h"
#include "platform/system.h"
#include "platform/window/edit_box_body.h"

namespace vantorel {
namespace {

struct RichBody : EditBoxBody {
  using EditBoxBody::EditBoxBody;

  QTextBrowser* box() const { return static_cast<QTextBrowser*>(widget); }
  QWidget* Make(QWidget* parent) override {
    auto* const box = new Heard<QTextBrowser>(this, parent);
    box->setTabChangesFocus(true);
    box->setOpenLinks(false);
    QObject::connect(box, &QTextBrowser::anchorClicked, box,
                     [](const QUrl& address) { OpenAddress(TextOfQt(address.toString())); });
    QObject::connect(box, &QTextBrowser::textChanged, box,
                     [this, box] { Typed(box->toPlainText()); });
    QObject::connect(box, &QTextBrowser::selectionChanged, box, [this, box] {
      Selected(box->textCursor().selectedText().replace(QChar::ParagraphSeparator, u'\n'));
    });
    return box;
  }
  void Fill(const QString& content) override {
    static const QRegularExpression kAddress(
        QStringLiteral("https?://[\\x21-\\x7e]+|www\\.[\\x21-\\x7e]+"));
    box()->clear();
    QTextCursor cursor(box()->document());
    qsizetype done = 0;
    for (const auto& match : kAddress.globalMatch(content)) {
      cursor.insertText(content.mid(done, match.capturedStart() - done), QTextCharFormat());
      QTextCharFormat link;
      link.setAnchor(true);
      link.setAnchorHref(match.captured());
      link.setForeground(QApplication::palette().link());
      cursor.insertText(match.captured(), link);
      done = match.capturedEnd();
    }
    cursor.insertText(content.mid(done), QTextCharFormat());
    box()->moveCursor(QTextCursor::Start);  // where the view goes when it gets the focus
  }
  void LookChanged() override {
    EditBoxBody::LookChanged();
    const QSignalBlocker quiet(box());
    Fill(box()->toPlainText());  // links have the colour of the look
  }
  void SetReadOnly(bool readOnly) override { box()->setReadOnly(readOnly); }
  void SelectAll() override { box()->selectAll(); }
  void ShowEnd() override {
    box()->verticalScrollBar()->setValue(box()->verticalScrollBar()->maximum());
  }
};

}  // namespace

RichEditBox::RichEditBox(Container* on, Place place, TextView content)
    : EditBox(std::make_shared<RichBody>(on, place, content)) {}

}  // namespace vantorel

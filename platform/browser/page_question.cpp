/*
 * Builds a modest dialog wholly in its constructor: the kind decides whether there is a button to
 * refuse and a line to type in, and the buttons end it as accepted or rejected. What was typed or
 * ticked is read from the two member widgets.
 */
#include "platform/browser/page_question.h"

#include <QDialogButtonBox>
#include <QLabel>
#include <QVBoxLayout>

#include "platform/qt_text.h"

namespace vantorel {
namespace {

// As much as fits on every screen.
QString Shortened(const QString& text) {
  constexpr qsizetype kMostLines = 15, kMostCharacters = 600;
  const QString shown = text.left(kMostCharacters).section(u'\n', 0, kMostLines - 1);
  return shown.size() < text.size() ? shown + u'…' : shown;
}

}  // namespace

PageQuestion::PageQuestion(Kind kind, const QString& host, const QString& text, QWidget* above)
    : QDialog(above), silence_(QtText("不再显示这个网页的消息")) {
  constexpr qsizetype kMostOfHost = 50;  // its end tells whose it is
  setWindowTitle(QtText("网页 ") + host.right(kMostOfHost) + QtText(" 的消息"));
  auto* const message = new QLabel(Shortened(text));
  // Left to guess, a QLabel would render tags in the page's text as formatting.
  message->setTextFormat(Qt::PlainText);
  message->setWordWrap(true);
  // Room for the whole title beside the buttons of its bar.
  message->setFixedWidth(fontMetrics().horizontalAdvance(windowTitle()) + 200);
  auto* const buttons = new QDialogButtonBox;
  buttons->addButton(QtText("确定"), QDialogButtonBox::AcceptRole);
  if (kind != kTells) buttons->addButton(QtText("取消"), QDialogButtonBox::RejectRole);

  auto* const rows = new QVBoxLayout(this);
  // Lets the window grow when OfferSilence() shows its box later.
  rows->setSizeConstraint(QLayout::SetFixedSize);
  // The layout makes the dialog the parent of both members too. They are destroyed before the base
  // class deletes its children, so neither is deleted twice.
  for (QWidget* const row : std::initializer_list<QWidget*>{message, &box_, &silence_, buttons}) {
    rows->addWidget(row);
  }
  box_.setVisible(kind == kWantsText);
  silence_.hide();

  connect(buttons, &QDialogButtonBox::accepted, this, &QDialog::accept);
  connect(buttons, &QDialogButtonBox::rejected, this, &QDialog::reject);
}

}  // namespace vantorel

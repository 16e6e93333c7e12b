// The box in which a script of a page tells or asks the user something. Window thread only.
#pragma once

#include <QCheckBox>
#include <QDialog>
#include <QLineEdit>

namespace vantorel {

class PageQuestion : public QDialog {
 public:
  enum Kind { kTells, kAsks, kWantsText };
  PageQuestion(Kind kind, const QString& host, const QString& text, QWidget* above);

  void OfferSilence() { silence_.show(); }
  void Suggest(const QString& typed) { box_.setText(typed); }

  QString typed() const { return box_.text(); }
  bool wantsSilence() const { return silence_.isChecked(); }  // no more questions of that page

 private:
  QLineEdit box_;
  QCheckBox silence_;
};

}  // namespace vantorel

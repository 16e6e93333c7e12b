#include <QCalendarWidget>
#include <QDateEdit>

#include "platform/window/unit_body.h"

namespace vantorel {
namespace {

struct DateState : UnitState {
  std::optional<QDate> chosen;

  QDate date() const { return chosen.value_or(QDate::currentDate()); }
};

struct DateBody : UnitOf<QDateEdit, DateState> {
  enum { kDate = kOwn };

  using UnitOf::UnitOf;
  QWidget* Make(QWidget* parent) override {
    auto* const picker = new Heard<Unscrolled<QDateEdit>>(this, parent);
    picker->setLocale(QLocale(QLocale::Chinese, QLocale::China));
    picker->setDisplayFormat(QStringLiteral("yyyy-MM-dd"));
    picker->setCalendarPopup(true);
    picker->calendarWidget()->setLocale(picker->locale());
    Take(0, [this] { now.chosen = now.date(); });  // stays when the window is open over midnight
    QObject::connect(picker, &QDateEdit::dateChanged, picker, [this](QDate date) {
      if (widget) Take(kDate, [&] { now.chosen = date; });
    });
    return picker;
  }
  void Show(unsigned what) override {
    const QSignalBlocker quiet(widget);
    if (what & kDate) real()->setDate(Read([this] { return now.date(); }));
    Body::Show(what);
  }
};

}  // namespace

DatePicker::DatePicker(Container* on, Place place)
    : Unit(std::make_shared<DateBody>(on, DateState{{.place = place}})) {}

DateTime DatePicker::date() const {
  const auto& body = BodyOf<DateBody>(this);
  const QDate date = body.Read([&] { return body.now.date(); });
  return {date.year(), date.month(), date.day()};
}

void DatePicker::SetDate(const DateTime& date) {
  auto& body = BodyOf<DateBody>(this);
  const QDate day = QDate(date.year, 1, 1).addMonths(date.month - 1).addDays(date.day - 1);
  body.Write(DateBody::kDate, [&] { return day.isValid() && Assign(body.now.chosen, day); });
}

}  // namespace vantorel

#include <QComboBox>
#include <algorithm>

#include "platform/qt_text.h"
#include "platform/window/unit_body.h"

namespace vantorel {
namespace {

struct DropListState : UnitState {
  std::vector<Text> items;
  int chosen = -1;

  // Keeps the text that every unit has in step.
  bool Choose(int index) {
    text = index >= 0 && index < int(items.size()) ? items[size_t(index)] : Text();
    return Assign(chosen, index >= 0 && index < int(items.size()) ? index : -1);
  }
};

struct DropListBody : UnitOf<QComboBox, DropListState> {
  enum { kItems = kOwn, kChosen = kOwn * 2 };

  using UnitOf::UnitOf;

  QWidget* Make(QWidget* parent) override {
    auto* const list = new Heard<Unscrolled<QComboBox>>(this, parent);
    list->setMaxVisibleItems(20);
    QObject::connect(list, &QComboBox::activated, list, [this](int index) {
      if (!widget) return;
      Take(kChosen, [&] { now.Choose(index); });
      if (const auto& handler = static_cast<DropList*>(unit)->onChoose) handler();
    });
    return list;
  }
  void SetText(TextView text) override {
    Write(kChosen, [&] {
      const auto item = std::find(now.items.begin(), now.items.end(), text);
      return item != now.items.end() && now.Choose(int(item - now.items.begin()));
    });
  }
  void Show(unsigned what) override {
    const DropListState state = Read([this] { return now; });
    const QSignalBlocker quiet(widget);
    if (what & kItems) {
      QStringList items;
      for (const Text& item : state.items) items << QtText(item);
      real()->clear();
      real()->addItems(items);
    }
    if (what & (kItems | kChosen)) real()->setCurrentIndex(state.chosen);
    Body::Show(what);
  }
};

DropListState Described(const Place& place, std::vector<Text> items, int chosen) {
  DropListState state{{.place = place}, std::move(items)};
  state.Choose(chosen);
  return state;
}

}  // namespace

DropList::DropList(Container* on, Place place, std::vector<Text> items, int chosen)
    : Unit(std::make_shared<DropListBody>(on, Described(place, std::move(items), chosen))) {}

std::vector<Text> DropList::items() const {
  const auto& body = BodyOf<DropListBody>(this);
  return body.Read([&] { return body.now.items; });
}
void DropList::SetItems(std::vector<Text> items) {
  auto& body = BodyOf<DropListBody>(this);
  body.Write(DropListBody::kItems, [&] {
    body.now.items = std::move(items);
    body.now.Choose(-1);
    return true;
  });
}
int DropList::chosen() const {
  const auto& body = BodyOf<DropListBody>(this);
  return body.Read([&] { return body.now.chosen; });
}
void DropList::Choose(int index) {
  auto& body = BodyOf<DropListBody>(this);
  body.Write(DropListBody::kChosen, [&] { return body.now.Choose(index); });
}
void DropList::ChooseText(TextView item) { SetText(item); }

}  // namespace vantorel

/*
 * Shows a list in a QTreeView and carries changes between the program and the user. A call on
 * ListView changes the state in now inside Write and names the kind of change by a flag; Show
 * later turns the flags into work on the model and the view. What the user does goes the other
 * way, through Take into the same state and then to the program's handlers. Because rows can
 * change before the view has followed, a row is passed between the two sides as a pointer and its
 * index is looked up anew. The flag showing tells selections made by Show from those of the user.
 */
#include <QHeaderView>
#include <QTreeView>
#include <algorithm>

#include "platform/window/list_model.h"

namespace vantorel {
namespace {

struct ListBody : UnitOf<QTreeView, ListState> {
  // Each value is twice the one before, so that several kinds of change fit into one mask for
  // Show.
  enum {
    kRows = kOwn,
    kCells = kOwn * 2,
    kSelection = kOwn * 4,
    kTitles = kOwn * 8,
    kView = kOwn * 16
  };

  ListBody(Container* on, const Place& place, std::vector<Column> columns, ListView::Style style)
      : UnitOf(on, {{.place = place}, std::move(columns)}), style(style) {}

  QWidget* Make(QWidget* parent) override;
  void Release() override {
    UnitOf::Release();
    // The model is a child of the view, so it is not deleted here; only the pointer is forgotten.
    model = nullptr;
  }
  void Show(unsigned what) override;
  bool showsAtOnce() const override { return false; }  // rows often come by the thousand

  ListView* list() const { return static_cast<ListView*>(unit); }
  void ShowSelection();
  void SelectionTaken(const QItemSelection& selected, const QItemSelection& deselected);

  // The row gets exactly as many cells as there are columns: with three columns, one given cell is
  // followed by two empty ones, and a fourth would be dropped. ListModel::data and cell index the
  // cells by column and rely on this.
  std::shared_ptr<ListRow> NewRow(std::vector<Text> cells) const {
    auto row = std::make_shared<ListRow>();
    row->cells = std::move(cells);
    row->cells.resize(described.columns.size());
    return row;
  }

  const ListView::Style style;
  ListModel* model = nullptr;
  bool showing = false;  // the selection changes, but not by the user
  // Qt reports the press first, then the tick, then the click. The press clears this and a tick
  // sets it, so a click on the box does not count as a click on the row too.
  bool tickedByPress = false;
};

QWidget* ListBody::Make(QWidget* parent) {
  auto* const view = new Heard<QTreeView>(this, parent);
  model = new ListModel(this, &now, style, view);
  model->onTick = [this](ListRow* row, bool ticked) {
    if (!widget) return;
    tickedByPress = true;
    Take(0, [&] { row->ticked = ticked; });
    // The model's index may be out of date when a worker has changed the rows since the last Show.
    // The handler gets the place in now, and is not called for a row that is gone.
    const int index = Read([&] { return now.indexOf(row); });
    if (list()->onTick && index >= 0) list()->onTick(index);
  };
  view->setModel(model);
  view->setRootIsDecorated(false);
  // Spares the view from measuring thousands of rows. It needs the same height hint for each row,
  // which the model gives.
  view->setUniformRowHeights(true);
  view->setAllColumnsShowFocus(true);
  view->setSelectionMode(QAbstractItemView::ExtendedSelection);
  view->setEditTriggers(QAbstractItemView::NoEditTriggers);
  view->header()->setMinimumSectionSize(16);  // or narrow columns would be wider than described
  int width = 0;
  bool oneGrows = false;
  for (size_t column = 0; column < described.columns.size(); ++column) {
    width += described.columns[column].width;
    view->setColumnWidth(int(column), described.columns[column].width);
    // A width of zero or less hides the column but keeps its number, so the indexes of the others
    // do not shift.
    view->setColumnHidden(int(column), described.columns[column].width <= 0);
    if (!described.columns[column].grows) continue;
    oneGrows = true;
    view->header()->setSectionResizeMode(int(column), QHeaderView::Stretch);
  }
  // A tree view stretches its last column by default. That stays when no column grows and the
  // widths fit: 100 and 150 in a place of 300 leave 50 to fill. At 400 in all the columns keep
  // their widths and the view scrolls.
  view->header()->setStretchLastSection(!oneGrows && width <= described.place.width);
  QObject::connect(view, &QTreeView::pressed, view, [this] { tickedByPress = false; });
  QObject::connect(view, &QTreeView::clicked, view, [this](const QModelIndex& index) {
    if (!widget || tickedByPress || !list()->onRowClick) return;
    const int row = Read([&] { return now.indexOf(model->row(index.row()).get()); });
    if (row >= 0) list()->onRowClick(row);
  });
  view->header()->setSectionsClickable(true);
  QObject::connect(view->header(), &QHeaderView::sectionClicked, view, [this](int column) {
    if (widget && list()->onTitleClick) list()->onTitleClick(column);
  });
  // Has to come after setModel, which gives the view a new selection model.
  QObject::connect(view->selectionModel(), &QItemSelectionModel::selectionChanged, view,
                   [this](const auto& selected, const auto& deselected) {
                     SelectionTaken(selected, deselected);
                   });
  return view;
}

void ListBody::SelectionTaken(const QItemSelection& selected, const QItemSelection& deselected) {
  if (!widget || showing) return;
  Take(kSelection, [&] {
    // The ranges hold indexes of the model, so the rows are taken from there and not from now,
    // whose order may already differ. Both ends belong to a range: 2 to 4 marks three rows.
    const auto mark = [this](const QItemSelection& ranges, bool value) {
      for (const QItemSelectionRange& range : ranges) {
        for (int row = range.top(); row <= range.bottom(); ++row) model->row(row)->selected = value;
      }
    };
    mark(deselected, false);
    mark(selected, true);
  });
  if (list()->onSelect) list()->onSelect();
}

// Builds the view's selection from the marks on the rows. Neighbours are joined, so that rows 1,
// 2, 3 and 7 become the ranges 1 to 3 and 7 to 7 and a long selection stays cheap.
void ListBody::ShowSelection() {
  const auto [selected, current] = Read([this] {
    QItemSelection selected;
    for (int row = 0; row < model->rowCount(); ++row) {
      if (!model->row(row)->selected) continue;
      const int first = row;
      while (row + 1 < model->rowCount() && model->row(row + 1)->selected) ++row;
      selected.select(model->index(first, 0), model->index(row, model->columnCount() - 1));
    }
    return std::pair(selected, now.current());
  });
  QItemSelectionModel* const selection = real()->selectionModel();
  selection->select(selected, QItemSelectionModel::ClearAndSelect);
  // NoUpdate moves the current row without touching the selection just made. With nothing selected
  // the index is invalid, and there is no current row.
  selection->setCurrentIndex(model->index(current, 0), QItemSelectionModel::NoUpdate);
}

// Rows come first, as cells, selection and scrolling work on the rows that the model has by then.
void ListBody::Show(unsigned what) {
  // Set before SetRows and not just for ShowSelection: taking out selected rows makes Qt report
  // them as deselected, which must not reach SelectionTaken as the user's doing.
  showing = true;
  const bool moved = what & kRows && model->SetRows(Read([this] { return now.rows; }));
  if (what & kCells) model->CellsChanged();
  // The view remembers the one row height it measured, so a taller picture needs a new layout.
  if (what & (kRows | kCells) && model->MakeRoomForPictures()) real()->doItemsLayout();
  if (moved || what & kSelection) ShowSelection();
  showing = false;
  // Titles are read from the state while the header paints, so painting again is enough.
  if (what & kTitles) real()->header()->viewport()->update();
  // The row was kept as a pointer, so rows put in above it since ShowRow do not lead to the wrong
  // place. If it has been removed, nothing scrolls.
  const int row = what & kView ? Read([this] { return now.indexOf(now.toShow.get()); }) : -1;
  if (row >= 0) real()->scrollTo(model->index(row, 0));
  Body::Show(what);
}

}  // namespace

ListView::ListView(Container* on, Place place, std::vector<Column> columns, Style style)
    : Unit(std::make_shared<ListBody>(on, place, std::move(columns), style)) {}

int ListView::rowCount() const {
  const auto& body = BodyOf<ListBody>(this);
  return body.Read([&] { return int(body.now.rows.size()); });
}
int ListView::columnCount() const { return int(BodyOf<ListBody>(this).described.columns.size()); }
Text ListView::columnTitle(int column) const {
  const auto& body = BodyOf<ListBody>(this);
  return body.Read(
      [&] { return body.now.hasColumn(column) ? body.now.columns[size_t(column)].title : Text(); });
}
void ListView::SetColumnTitle(int column, TextView title) {
  auto& body = BodyOf<ListBody>(this);
  body.Write(ListBody::kTitles, [&] {
    return body.now.hasColumn(column) &&
           Assign(body.now.columns[size_t(column)].title, Text(title));
  });
}

int ListView::AddRow(std::vector<Text> cells) {
  auto& body = BodyOf<ListBody>(this);
  int index = -1;
  body.Write(ListBody::kRows, [&] {
    // Taken under the same lock as the push, so two threads that add at once get different
    // indexes.
    index = int(body.now.rows.size());
    body.now.rows.push_back(body.NewRow(std::move(cells)));
    return true;
  });
  return index;
}

void ListView::InsertRow(int row, std::vector<Text> cells) {
  auto& body = BodyOf<ListBody>(this);
  body.Write(ListBody::kRows, [&] {
    ListRows& rows = body.now.rows;
    // A row outside the list is moved to its nearer end: with five rows, -1 inserts at 0 and 99 at
    // 5.
    rows.insert(rows.begin() + std::clamp(row, 0, int(rows.size())), body.NewRow(std::move(cells)));
    return true;
  });
}

void ListView::RemoveRow(int row) {
  auto& body = BodyOf<ListBody>(this);
  body.Write(ListBody::kRows, [&] {
    if (!body.now.has(row)) return false;
    body.now.rows.erase(body.now.rows.begin() + row);
    return true;
  });
}

void ListView::Clear() {
  auto& body = BodyOf<ListBody>(this);
  // The exchange empties the list and tells in one step whether it held something, so clearing an
  // empty list answers false.
  body.Write(ListBody::kRows, [&] { return !std::exchange(body.now.rows, {}).empty(); });
}

std::vector<Text> ListView::row(int row) const {
  const auto& body = BodyOf<ListBody>(this);
  return body.Read(
      [&] { return body.now.has(row) ? body.now.rows[size_t(row)]->cells : std::vector<Text>(); });
}

Text ListView::cell(int row, int column) const {
  const auto& body = BodyOf<ListBody>(this);
  return body.Read([&] {
    const bool there = body.now.has(row) && body.now.hasColumn(column);
    // The column is checked against the columns and not against the cells, which suffices as
    // NewRow makes both counts equal.
    return there ? body.now.rows[size_t(row)]->cells[size_t(column)] : Text();
  });
}

void ListView::SetCell(int row, int column, TextView text) {
  auto& body = BodyOf<ListBody>(this);
  body.Write(ListBody::kCells, [&] {
    return body.now.has(row) && body.now.hasColumn(column) &&
           Assign(body.now.rows[size_t(row)]->cells[size_t(column)], Text(text));
  });
}

bool ListView::ticked(int row) const {
  const auto& body = BodyOf<ListBody>(this);
  return body.Read([&] { return body.now.has(row) && body.now.rows[size_t(row)]->ticked; });
}
void ListView::SetTicked(int row, bool ticked) {
  auto& body = BodyOf<ListBody>(this);
  body.Write(ListBody::kCells, [&] {
    return body.now.has(row) && Assign(body.now.rows[size_t(row)]->ticked, ticked);
  });
}
void ListView::SetAllTicked(bool ticked) {
  auto& body = BodyOf<ListBody>(this);
  body.Write(ListBody::kCells, [&] {
    for (const auto& row : body.now.rows) row->ticked = ticked;
    return true;
  });
}

void ListView::SetRowPicture(int row, const Picture& picture) {
  auto& body = BodyOf<ListBody>(this);
  body.Write(ListBody::kCells, [&] {
    return body.now.has(row) && Assign(body.now.rows[size_t(row)]->picture.data, picture.data);
  });
}

void ListView::ShowRow(int row) {
  auto& body = BodyOf<ListBody>(this);
  body.Write(ListBody::kView, [&] {
    // A row that is not there leaves the earlier wish in place and answers false.
    if (body.now.has(row)) body.now.toShow = body.now.rows[size_t(row)];
    return body.now.has(row);
  });
}

int ListView::current() const {
  const auto& body = BodyOf<ListBody>(this);
  return body.Read([&] { return body.now.current(); });
}
// The old selection is dropped first, so a row that is not there, such as -1, leaves nothing
// selected, and ShowRow then does nothing.
void ListView::SetCurrent(int row) {
  auto& body = BodyOf<ListBody>(this);
  body.Write(ListBody::kSelection, [&] {
    for (const auto& other : body.now.rows) other->selected = false;
    if (body.now.has(row)) body.now.rows[size_t(row)]->selected = true;
    return true;
  });
  ShowRow(row);
}

std::vector<int> ListView::selected() const {
  const auto& body = BodyOf<ListBody>(this);
  return body.Read([&] {
    std::vector<int> selected;
    for (size_t row = 0; row < body.now.rows.size(); ++row) {
      if (body.now.rows[row]->selected) selected.push_back(int(row));
    }
    return selected;
  });
}
// Changes this one row and leaves the rest of the selection, unlike SetCurrent.
void ListView::SetSelected(int row, bool selected) {
  auto& body = BodyOf<ListBody>(this);
  body.Write(ListBody::kSelection, [&] {
    return body.now.has(row) && Assign(body.now.rows[size_t(row)]->selected, selected);
  });
}
void ListView::SelectAll() {
  auto& body = BodyOf<ListBody>(this);
  body.Write(ListBody::kSelection, [&] {
    for (const auto& row : body.now.rows) row->selected = true;
    return true;
  });
}

}  // namespace vantorel

/*
 * Feeds the rows of a list to a Qt view and finds rows in the state that threads share. The model
 * keeps its own list of row pointers, which SetRows brings up to date with as little removing and
 * inserting as it can, while the row objects themselves are shared with ListState. So the order of
 * rows changes when SetRows is called, but cells, ticks and pictures are looked up under the
 * mirror's lock at the moment Qt asks. A tick goes the other way, from setData through onTick to
 * the owner.
 */
#include "platform/window/list_model.h"

#include <QTextDocument>
#include <algorithm>

#include "platform/picture_data.h"
#include "platform/qt_text.h"

namespace vantorel {

// Compares addresses and not cells, so two rows with the same text stay apart. A null pointer
// gives -1, as no row is null.
int ListState::indexOf(const ListRow* row) const {
  const auto found =
      std::find_if(rows.begin(), rows.end(), [&](const auto& other) { return other.get() == row; });
  return found == rows.end() ? -1 : int(found - rows.begin());
}

// The first selected row counts as the current one: with rows 2 and 5 selected it is 2, with none
// -1.
int ListState::current() const {
  const auto found =
      std::find_if(rows.begin(), rows.end(), [](const auto& row) { return row->selected; });
  return found == rows.end() ? -1 : int(found - rows.begin());
}

ListModel::ListModel(const Mirror* mirror, const ListState* state, ListView::Style style,
                     QObject* parent)
    : QAbstractTableModel(parent),
      mirror_(mirror),
      state_(state),
      columns_(int(mirror->Read([&] { return state->columns.size(); }))),
      ticks_(style == ListView::kWithTicks || style == ListView::kWithTicksAndPictures),
      pictures_(style == ListView::kWithPictures || style == ListView::kWithTicksAndPictures) {}

// Rows are compared as pointers, so one whose cells changed counts as the same and needs
// CellsChanged. From A B C D to A X D, begin is 1, end is 3 and newEnd is 2: rows 1 to 2 go, then
// row 1 comes in.
bool ListModel::SetRows(ListRows rows) {
  // Only the part that differs is taken out and put in, so that the view stays where it is.
  const auto [old, now] = std::mismatch(rows_.begin(), rows_.end(), rows.begin(), rows.end());
  const auto begin = old - rows_.begin();
  // The search from the back stops where the one from the front ended, or a row could count for
  // both the shared head and the shared tail.
  const auto [oldEnd, nowEnd] = std::mismatch(rows_.rbegin(), std::make_reverse_iterator(old),
                                              rows.rbegin(), std::make_reverse_iterator(now));
  const auto end = oldEnd.base() - rows_.begin();
  const auto newEnd = nowEnd.base() - rows.begin();
  if (begin < end) {
    beginRemoveRows({}, int(begin), int(end) - 1);
    rows_.erase(rows_.begin() + begin, rows_.begin() + end);
    endRemoveRows();
  }
  if (begin < newEnd) {
    beginInsertRows({}, int(begin), int(newEnd) - 1);
    // The whole vector may be replaced here, as outside the announced range it holds the same
    // pointers. Without an insertion the erase has already made both equal.
    rows_ = std::move(rows);
    endInsertRows();
  }
  return begin < end;
}

void ListModel::CellsChanged() {
  // Without rows the last index would be invalid.
  if (!rows_.empty()) dataChanged(index(0, 0), index(rowCount() - 1, columnCount() - 1));
}

bool ListModel::MakeRoomForPictures() {
  if (!pictures_) return false;
  const int before = pictureHeight_;
  mirror_->Read([&] {
    // The height grows but does not shrink, even when the row with the tallest picture is gone.
    for (const auto& row : rows_) pictureHeight_ = std::max(pictureHeight_, row->picture.height());
  });
  return pictureHeight_ > before;
}

int ListModel::rowCount(const QModelIndex& parent) const {
  return parent.isValid() ? 0 : int(rows_.size());
}

int ListModel::columnCount(const QModelIndex& parent) const {
  return parent.isValid() ? 0 : columns_;
}

QVariant ListModel::data(const QModelIndex& index, int role) const {
  if (!index.isValid()) return {};  // Qt asks also for the current row where there is none
  const ListRow& row = *rows_[size_t(index.row())];
  const auto column = size_t(index.column());
  switch (role) {
    case Qt::DisplayRole: return QtText(mirror_->Read([&] { return row.cells[column]; }));
    case Qt::ToolTipRole: {
      // A title of a page may look like HTML, and a tip would take it for that.
      const QString text = data(index, Qt::DisplayRole).toString();
      return text.isEmpty() ? text : Qt::convertFromPlainText(text, Qt::WhiteSpaceNormal);
    }
    case Qt::TextAlignmentRole: return headerData(index.column(), Qt::Horizontal, role);
    case Qt::CheckStateRole:
      if (!ticks_ || column > 0) return {};
      return mirror_->Read([&] { return row.ticked; }) ? Qt::Checked : Qt::Unchecked;
    case Qt::DecorationRole:
      if (!pictures_ || column > 0) return {};
      return ImageOfPicture(mirror_->Read([&] { return row.picture; }));
    case Qt::SizeHintRole:
      if (pictureHeight_ == 0 || column > 0) return {};
      // The answer is the same for each row, which the view relies on as it measures one row for
      // all.
      return QSize(0, pictureHeight_ + 4);
  }
  return {};
}

QVariant ListModel::headerData(int section, Qt::Orientation direction, int role) const {
  // A screen reader may ask for any section.
  if (direction != Qt::Horizontal || section < 0 || section >= columns_) return {};
  // The copy lets title and alignment be used after the lock is given back.
  const Column column = mirror_->Read([&] { return state_->columns[size_t(section)]; });
  if (role == Qt::DisplayRole) return QtText(column.title);
  if (role != Qt::TextAlignmentRole) return {};
  return int(Qt::AlignVCenter | (column.align == Align::kLeft     ? Qt::AlignLeft
                                 : column.align == Align::kCentre ? Qt::AlignHCenter
                                                                  : Qt::AlignRight));
}

Qt::ItemFlags ListModel::flags(const QModelIndex& index) const {
  const Qt::ItemFlags flags = QAbstractTableModel::flags(index);
  return ticks_ && index.column() == 0 ? flags | Qt::ItemIsUserCheckable : flags;
}

bool ListModel::setData(const QModelIndex& index, const QVariant& value, int role) {
  if (role != Qt::CheckStateRole || !index.isValid()) return false;
  // This copy keeps the row alive while onTick runs, since a handler of the program may remove it
  // from the list.
  const std::shared_ptr<ListRow> row = rows_[size_t(index.row())];
  onTick(row.get(), value.toInt() == Qt::Checked);
  dataChanged(index, index);
  return true;
}

}  // namespace vantorel

// The rows of a list view, as threads see them and as the view shows them.
#pragma once

#include <QAbstractTableModel>
#include <memory>
#include <vector>

#include "platform/window/unit_body.h"

namespace vantorel {

// Belong to the list's mirror and are only used under its lock. The view shows the same
// objects, so what the user ticks or selects stays with its row while workers add others.
struct ListRow {
  std::vector<Text> cells;
  bool ticked = false, selected = false;
  Picture picture;
};
using ListRows = std::vector<std::shared_ptr<ListRow>>;

struct ListState : UnitState {
  std::vector<Column> columns;
  ListRows rows;
  std::shared_ptr<ListRow> toShow;  // is scrolled into view

  bool has(int row) const { return row >= 0 && row < int(rows.size()); }
  bool hasColumn(int column) const { return column >= 0 && column < int(columns.size()); }
  int indexOf(const ListRow* row) const;  // -1: it is gone
  int current() const;
};

class ListModel : public QAbstractTableModel {
 public:
  ListModel(const Mirror* mirror, const ListState* state, ListView::Style style, QObject* parent);

  std::function<void(ListRow* row, bool ticked)> onTick;

  const std::shared_ptr<ListRow>& row(int index) const { return rows_[size_t(index)]; }
  // True when rows went away or moved, so that the selection must be shown anew.
  bool SetRows(ListRows rows);
  void CellsChanged();
  // The height that a row needs for the largest picture so far; true when it grew.
  bool MakeRoomForPictures();

  int rowCount(const QModelIndex& parent = {}) const override;
  int columnCount(const QModelIndex& parent = {}) const override;
  QVariant data(const QModelIndex& index, int role) const override;
  QVariant headerData(int section, Qt::Orientation direction, int role) const override;
  Qt::ItemFlags flags(const QModelIndex& index) const override;
  bool setData(const QModelIndex& index, const QVariant& value, int role) override;

 private:
  const Mirror* const mirror_;
  const ListState* const state_;
  const int columns_;
  const bool ticks_, pictures_;
  ListRows rows_;
  int pictureHeight_ = 0;
};

}  // namespace vantorel

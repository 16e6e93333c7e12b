// The rows of a list view, as threads see them and as the view shows them.
#pragma once

#include <QAbstractTableModel>
#include <memory>
#include <vector>

#include "platform/window/unit_body.h"

namespace vantorel {

// Belongs to the list's mirror and is only used under its lock. The view shows the same
// objects, so what the user ticks or selects stays with its row while workers add others.
struct ListRow {
  std::vector<Text> cells;
  bool ticked = false, selected = false;
  Picture picture;
};
using ListRows = std::vector<std::shared_ptr<ListRow>>;

class ListModel : public QAbstractTableModel {
 public:
  ListModel(const Mirror* mirror, const std::vector<Column>* columns, ListView::Style style,
            QObject* parent);

  std::function<void(ListRow* row, bool ticked)> onTick;

  const std::shared_ptr<ListRow>& row(int index) const { return rows_[size_t(index)]; }
  // True when rows went away or moved, so that the selection must be shown anew.
  bool SetRows(ListRows rows);
  void CellsChanged();

  int rowCount(const QModelIndex& parent = {}) const override;
  int columnCount(const QModelIndex& parent = {}) const override;
  QVariant data(const QModelIndex& index, int role) const override;
  QVariant headerData(int section, Qt::Orientation direction, int role) const override;
  Qt::ItemFlags flags(const QModelIndex& index) const override;
  bool setData(const QModelIndex& index, const QVariant& value, int role) override;

 private:
  const Mirror* const mirror_;
  const std::vector<Column>* const columns_;
  const bool ticks_, pictures_;
  ListRows rows_;
};

}  // namespace vantorel

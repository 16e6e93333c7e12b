#include "shell/exports.h"

#include "platform/dialogs.h"
#include "platform/disk.h"
#include "platform/system.h"
#include "platform/table_file.h"
#include "toolkit/search.h"

namespace vantorel {
namespace {

// A cell of a list as a field between tabs, on one line.
Text Field(TextView cell) { return Trim(Remove(Remove(Replace(cell, "\t", " "), "\r"), "\n")); }

Text FieldsOf(std::vector<Text> cells) {
  for (Text& cell : cells) cell = TableCell(Field(cell));
  return Join(cells, "\t");
}

void SayNotWritten(Window* owner) {
  ShowMessage("导出失败，所选的文件无法写入！", "Halvecor提醒您：", owner);
}

}  // namespace

void ExportListRows(ListView& list, BalloonTip& tip, TextView suggestedName, Window* owner) {
  const std::vector<int> rows = list.selected();
  if (rows.empty()) {
    ShowMessage("请先选择要导出的内容！", "Halvecor提醒您：", owner);
    return;
  }
  std::vector<Text> titles;
  for (int column = 1; column < list.columnCount() - 1; ++column) {
    titles.push_back(list.columnTitle(column));
  }
  std::vector<Text> lines{FieldsOf(titles)};
  for (const int row : rows) {
    const std::vector<Text> cells = list.row(row);
    if (cells.size() > 2) lines.push_back(FieldsOf({cells.begin() + 1, cells.end() - 1}));
  }

  const Text file = ChooseFileToSave({.title = "选择导出的文件名",
                                      .filter = "EXCEL表格|*.xls",
                                      .name = suggestedName,
                                      .extension = ".xls"},
                                     owner);
  if (file.empty()) return;
  if (!WriteTable(file, Join(lines, "\r\n"))) {
    SayNotWritten(owner);
    return;
  }
  tip.ShowInMiddle("所选择的" + NumberText(rows.size()) +
                   "个记录已经导出表格了！\r\n\r\n请用EXCEL打开即可。");
  OpenFile(file);
}

void ExportCategoryTree(const ListView& list, Window* owner) {
  std::vector<Text> lines;
  for (int row = 0; row < list.rowCount(); ++row) {
    if (list.ticked(row))
      lines.push_back(Field(list.cell(row, 2)) + "\t" + Field(list.cell(row, 1)));
  }
  if (lines.empty()) {
    ShowMessage("请先勾选要导出的分类！", "Halvecor提醒您：", owner);
    return;
  }
  const Text file = ChooseFileToSave({.filter = "文本文档|*.txt", .extension = "txt"}, owner);
  if (file.empty()) return;
  if (WriteFile(file, Join(lines, "\r\n"))) {
    ShowMessage("导出分类成功！", "恭喜", owner);
  } else {
    SayNotWritten(owner);
  }
}

}  // namespace vantorel

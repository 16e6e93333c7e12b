// The picture list of the stitching window.
#include <algorithm>
#include <ranges>

#include "pictures/picture_files.h"
#include "pictures/stitch_picture_window.h"
#include "pictures/stitch_window.h"
#include "pictures/typed_number.h"
#include "platform/dialogs.h"
#include "platform/disk.h"
#include "platform/picture_facts.h"

namespace vantorel {

// The cells of a new picture.
std::vector<Text> ImageStitchWindow::RowOf(TextView path) const {
  const PictureSize size = GetImageSize(path);
  int64_t width = size.width, height = size.height;
  if (选择框1.checked() && width > 0) {
    width = TypedNumber(编辑框1.text());
    height = width * size.height / size.width;
  }
  return {
      Text(path), PathText(NativePath(path).filename()), NumberText(width), NumberText(height), "0",
      "0"};
}

void ImageStitchWindow::AddStitchPictures() {
  const std::vector<Text> paths =
      ChooseFilesToOpen({.title = "请选择要拼接的图片（图片过大可能会导入失败）",
                         .filter = kPictureFiles,
                         .folder = lastFolder_},
                        this);
  if (paths.empty()) return;
  for (const Text& path : paths) 超级列表框1.AddRow(RowOf(path));
  lastFolder_ = PathText(NativePath(paths.front()).parent_path());
  StitchImages();
}

void ImageStitchWindow::RemoveStitchRows() {
  for (const int row : 超级列表框1.selected() | std::views::reverse) 超级列表框1.RemoveRow(row);
  StitchImages();
}

void ImageStitchWindow::MoveStitchRow(int by) {
  const int from = 超级列表框1.current(), to = from + by;
  if (from < 0 || to < 0 || to >= 超级列表框1.rowCount()) return;
  const std::vector<Text> moved = 超级列表框1.row(from);
  超级列表框1.RemoveRow(from);
  超级列表框1.InsertRow(to, moved);
  超级列表框1.SetCurrent(to);
  StitchImages();
}

void ImageStitchWindow::ReplaceStitchPicture() {
  const int row = 超级列表框1.current();
  if (row < 0) {
    ShowMessage("未选择要替换的图片！", "Halvecor提醒您：", this);
    return;
  }
  const Text path = ChooseFileToOpen(
      {.title = "选择要替换的图片", .filter = kPictureFiles, .folder = lastFolder_}, this);
  if (path.empty()) return;
  const std::vector<Text> cells = RowOf(path);
  for (int column = 0; column < 超级列表框1.columnCount(); ++column) {
    超级列表框1.SetCell(row, column, cells[column]);
  }
  StitchImages();
}

void ImageStitchWindow::OpenStitchPicture() {
  if (超级列表框1.current() < 0) {
    AddStitchPictures();
    return;
  }
  TheWindow<StitchPictureSettingsWindow>().OpenModal(this);
  StitchImages();
}

}  // namespace vantorel

/*
 * Edits the four numbers of the row that is current in the stitching window's list. Opening copies
 * its cells into the boxes through kFields, and confirming writes the boxes back through the same
 * table. The row is looked up anew on each access, so what is written goes to the row that is
 * current at that moment.
 */
#include "pictures/stitch_picture_window.h"

#include "pictures/stitch_window.h"

namespace vantorel {
namespace {

using W = StitchPictureSettingsWindow;

struct {
  EditBox W::*box;
  int column;
} constexpr kFields[] = {
    {&W::编辑框1, ImageStitchWindow::kWidth},
    {&W::编辑框2, ImageStitchWindow::kHeight},
    {&W::编辑框3, ImageStitchWindow::kLeft},
    {&W::编辑框4, ImageStitchWindow::kTop},
};

ListView& Pictures() { return TheWindow<ImageStitchWindow>().超级列表框1; }

}  // namespace

StitchPictureSettingsWindow::StitchPictureSettingsWindow()
    : Window("设置单张待拼接的图片", {858, 576}) {
  closesOnEscape = true;
  onCreated = [this] { LoadSinglePictureSettings(); };
  按钮1.onClick = [this] { ApplySinglePictureSettings(); };
  按钮2.onClick = [this] { PreviewSinglePicture(); };
}

void StitchPictureSettingsWindow::LoadSinglePictureSettings() {
  const std::vector<Text> row = Pictures().row(Pictures().current());
  for (const auto& [box, column] : kFields) (this->*box).SetText(row[column]);
  SetCaption("设置单张待拼接的图片 （" + row[ImageStitchWindow::kPath] + "）");
  PreviewSinglePicture();
  // Read on a job, so that a large file doesn't hold up the window; `path` is copied, as `row`
  // ends here.
  StartJob([this, path = row[ImageStitchWindow::kPath]] { 画板1.SetPicture(Picture::Read(path)); });
}

void StitchPictureSettingsWindow::PreviewSinglePicture() {
  const double scale = NumberOf(组合框1.text()) / 100;
  const auto scaled = [scale](const EditBox& box) {
    // The fraction goes after scaling: 333 at 50% is 166.5 and becomes 166.
    return static_cast<int>(NumberOf(box.text()) * scale);
  };
  画板1.SetPlace({scaled(编辑框3), scaled(编辑框4), scaled(编辑框1), scaled(编辑框2)});
}

void StitchPictureSettingsWindow::ApplySinglePictureSettings() {
  for (const auto& [box, column] : kFields) {
    Pictures().SetCell(Pictures().current(), column, (this->*box).text());
  }
  Close();
}

}  // namespace vantorel

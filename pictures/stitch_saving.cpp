// The third step of the stitching window: the long picture goes to disk.
#include <algorithm>

#include "pictures/stitch_window.h"
#include "platform/dialogs.h"
#include "platform/disk.h"
#include "platform/system.h"
#include "toolkit/dates.h"
#include "toolkit/search.h"

namespace vantorel {
namespace {

// 20240305080709
Text Moment() {
  const DateTime now = Now();
  Text text = NumberText(now.year);
  for (const int part : {now.month, now.day, now.hour, now.minute, now.second}) {
    text += PadLeftWithZeros(NumberText(part), 2);
  }
  return text;
}

}  // namespace

void ImageStitchWindow::ChooseStitchFolder() {
  const Text folder = BrowseForFolder(编辑框3.text(), "下图保存位置", this);
  if (!folder.empty()) 编辑框3.SetText(folder);
}

void ImageStitchWindow::EnableSaving(bool enabled) {
  for (Unit* unit :
       std::initializer_list<Unit*>{&按钮5, &单选框3, &单选框4, &编辑框4, &编辑框5, &编辑框6}) {
    unit->SetEnabled(enabled);
  }
  if (enabled) ToggleCutHeightControls();
}

// None for one picture in one piece. Random bounds that can't be are corrected in their boxes.
std::vector<int> ImageStitchWindow::SliceHeights(int whole) {
  if (单选框3.checked()) {
    const int64_t slice = IntegerOf(编辑框4.text());
    return slice < 1 || slice >= whole ? std::vector<int>() : EqualSlices(whole, slice);
  }
  const int most = std::clamp<int64_t>(IntegerOf(编辑框6.text()), 1, std::max(1, whole));
  const int least = std::clamp<int64_t>(IntegerOf(编辑框5.text()), 1, most);
  编辑框5.SetText(NumberText(least));
  编辑框6.SetText(NumberText(most));
  return RandomSlices(whole, least, most);
}

void ImageStitchWindow::SaveStitchedImages() {
  const Text folder = 编辑框3.text();
  if (!FolderExists(folder)) {
    ShowMessage("保存的位置不存在！", {}, this);
    ChooseStitchFolder();
    return;
  }
  ApplyCanvasSize();  // typed sizes hold, whether they were confirmed or not
  const LongPicture picture = Stitched();
  if (picture.parts.empty()) return ShowMessage("请先添加要拼接的图片！", {}, this);
  const std::vector<int> heights = SliceHeights(picture.height);
  const LongPictureFiles files{
      .stem = (EndsWith(folder, "\\") ? folder : folder + "\\") + Moment() + "-" +
              NumberText(picture.parts.size()),
      .digits = 单选框3.checked() ? NumberText(heights.size()).size() + 1 : 5,
      .jpeg = {滑块条1.position(), 单选框1.checked(), 滑块条2.position()},
      .pageWidth = 编辑框1.text(),
      .pageHeight = 编辑框2.text()};

  EnableSaving(false);
  按钮5.SetText("正在保存");
  // Not a job of the window: what has begun is finished, also when the window closes.
  Worker::Start([=, this] {
    const LongPictureFaults faults = SaveLongPicture(picture, heights, files);
    if (faults.files > 0) {
      ShowMessage("有" + NumberText(faults.files) +
                      "个文件没有保存成功！请检查保存的位置和磁盘空间，太大的图片请切片保存。",
                  "Halvecor提醒您：", this);
    } else if (faults.parts > 0) {
      ShowMessage(
          "已保存，但有" + NumberText(faults.parts) + "张图片无法读取，它们的位置是空白的！",
          "Halvecor提醒您：", this);
    } else if (AskYesNo("保存成功！ 是否现在打开保存的位置？", "恭喜", this)) {
      OpenFolder(folder);
    }
    按钮5.SetText("保存图片");
    EnableSaving(true);
  });
}

}  // namespace vantorel

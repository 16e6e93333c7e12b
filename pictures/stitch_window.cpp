/*
 * Shows the list of pictures as one long picture and keeps boxes, canvas and scroll bars in step.
 * Stitched() turns the rows into a LongPicture, and StitchImages has a worker draw it and post the
 * result back to the window thread. Stitched() takes the size from the canvas unit, not from the
 * boxes, so typed sizes count only once ApplyCanvasSize has resized it. Settings are read on
 * creation and compared on destruction with opened_.
 */
#include "pictures/stitch_window.h"

#include <algorithm>
#include <utility>

#include "pictures/typed_number.h"
#include "platform/application.h"
#include "platform/dialogs.h"
#include "platform/disk.h"
#include "platform/settings.h"
#include "platform/system.h"
#include "toolkit/search.h"

namespace vantorel {
namespace {

using W = ImageStitchWindow;

constexpr TextView kSection = "长图设置";

struct {
  EditBox W::*box;
  TextView key, missing;
} constexpr kFields[] = {
    {&W::编辑框1, "w", "750"},  {&W::编辑框2, "h", "220"},   {&W::编辑框4, "高1", "500"},
    {&W::编辑框5, "高2", "50"}, {&W::编辑框6, "高3", "200"}, {&W::编辑框3, "saveurl", ""},
};

constexpr int kBar = 18;  // thickness of the scroll bars

int Number(const EditBox& box) { return TypedNumber(box.text()); }

// Keeps as much of the canvas in view as fits, and offers the rest on the bar. The result is
// where the canvas begins.
int Scroll(ScrollBar& bar, int canvas, int at, int room) {
  // A canvas of 1000 in a room of 600 hides 400: asked to begin at -500 it begins at -400, with
  // the bar at its end. One of 300 hides nothing and may begin anywhere from 0 to 300.
  const int hidden = std::max(0, canvas - room);
  const int begin = std::clamp(at, -hidden, std::max(0, room - canvas));
  bar.SetVisible(hidden > 0);
  bar.SetRange({0, hidden, 20, room});
  bar.SetPosition(-begin);
  return begin;
}

}  // namespace

ImageStitchWindow::ImageStitchWindow()
    : Window("图片拼接 / 快速切图", {1134, 615}, Border::kResizable) {
  onCreated = [this] { LoadLongImageSettings(); };
  onDestroy = [this] {
    StoreSettings(kSection, ChangedSince(opened_, Values()));
    // Closed while minimised, this window must bring back the main window that it had hidden.
    if (std::exchange(minimised_, false)) showMainWindow(true);
  };
  onMove = [this] {
    const bool minimised = display() == Display::kMinimised;
    // Goes on only when the state changes, not at each move. Without showMainWindow the test ends
    // before the exchange, so minimised_ stays false and onDestroy doesn't call an empty function.
    if (!showMainWindow || std::exchange(minimised_, minimised) == minimised) return;
    showMainWindow(!minimised);
    if (!minimised) Open();  // in front of it
  };
  onResize = [this] { LayoutStitchWindow(); };

  按钮1.onClick = [this] { ApplyCanvasSize(); };
  组合框1.onChoose = [this] { ApplyPresetSize(); };
  选择框2.onClick = [this] { 编辑框2.SetEnabled(!选择框2.checked()); };

  按钮2.onClick = [this] { AddStitchPictures(); };
  按钮3.onClick = [this] { RemoveStitchRows(); };
  按钮6.onClick = [this] { MoveStitchRow(-1); };
  按钮7.onClick = [this] { MoveStitchRow(1); };
  按钮8.onClick = [this] { ReplaceStitchPicture(); };
  超级列表框1.onDoubleClick = [this] { OpenStitchPicture(); };
  超级列表框1.onRightDown = [this] { StitchImages(); };

  按钮4.onClick = [this] { ChooseStitchFolder(); };
  按钮5.onClick = [this] { SaveStitchedImages(); };
  单选框3.onClick = 单选框4.onClick = [this] { ToggleCutHeightControls(); };
  编辑框4.onFocus = [this] {
    气球提示框1.ShowAtMouse(
        "可以将拼接好的长图切割成若干张图片，适用于网店中有限制长图最大高度的，如淘宝手机详情等。\r"
        "\n"
        "（建议拼接的最大长度不要超过10000像素）\r\n"
        "（淘宝手机详情图高度建议不要超过900像素/张）");
  };

  // The bar counts what is hidden, the canvas where it begins, hence the opposite signs.
  横向滚动条1.onMove = [this] { 画板1.MoveTo(-横向滚动条1.position(), 画板1.place().top); };
  纵向滚动条1.onMove = [this] { 画板1.MoveTo(画板1.place().left, -纵向滚动条1.position()); };
  画板1.onMouseDown = [this] { 画板1.DragWithMouse([this] { LayoutStitchScrollBars(); }); };
  图片框1.onRightDown = [this] {
    // A canvas 750 wide in a box of 800 begins at 25, one of 1000 at -100; the layout then sets
    // the bars to match.
    画板1.MoveTo((图片框1.place().width - 画板1.place().width) / 2, 0);
    LayoutStitchScrollBars();
  };
  图片框1.onDoubleClick = [this] {
    画板1.MoveTo(0, 0);
    LayoutStitchScrollBars();
  };
}

void ImageStitchWindow::LoadLongImageSettings() {
  图片框1.SetPicture(Canvas(1, 1, 0xDDDDDD).picture());  // so that the white canvas stands out
  lastFolder_ = pictureFolder ? pictureFolder() : Text();
  for (const auto& [box, key, missing] : kFields) {
    (this->*box).SetText(Setting(kSection, key, missing));
  }
  if (编辑框3.text().empty()) 编辑框3.SetText(ProgramFolder());
  选择框2.SetChecked(SettingIsOn(kSection, "x2"));
  编辑框2.SetEnabled(!选择框2.checked());
  组合框1.ChooseText(Setting(kSection, "s1"));
  选择框1.SetChecked(SettingIsOn(kSection, "x1", "是"));
  滑块条1.SetPosition(TypedNumber(Setting(kSection, "品质", "75")));
  滑块条2.SetPosition(TypedNumber(Setting(kSection, "柔化")));
  (Setting(kSection, "颜色") == "a" ? 单选框1 : 单选框2).SetChecked(true);
  (Setting(kSection, "切高", "a") == "a" ? 单选框3 : 单选框4).SetChecked(true);
  ToggleCutHeightControls();
  ApplyCanvasSize();
  // Last, so that defaults filled in above belong to what the window opened with.
  opened_ = Values();
}

std::vector<SettingValue> ImageStitchWindow::Values() const {
  std::vector<SettingValue> values = {{"x2", OnOff(选择框2.checked())},
                                      {"x1", OnOff(选择框1.checked())},
                                      {"s1", 组合框1.text()},
                                      {"品质", NumberText(滑块条1.position())},
                                      {"颜色", 单选框1.checked() ? "a" : "b"},
                                      {"柔化", NumberText(滑块条2.position())},
                                      {"切高", 单选框3.checked() ? "a" : "b"}};
  // The same table as in LoadLongImageSettings: a new box needs one row there to be both read and
  // stored.
  for (const auto& [box, key, missing] : kFields)
    values.push_back({Text(key), (this->*box).text()});
  return values;
}

void ImageStitchWindow::LayoutStitchWindow() {
  // Below 500 the console stops shrinking: 500 - 12 - 443 still leaves the list 45 high.
  const int width = place().width, height = std::max(place().height, 500);
  const int console = height - 12;
  分组框1.Resize(310, console);
  分组框3.Resize(294, console - 385);
  超级列表框1.Resize(274, console - 443);
  分组框4.MoveTo(8, console - 257);
  图片框1.Resize(width - 334, height - 16);
  LayoutStitchScrollBars();
}

void ImageStitchWindow::LayoutStitchScrollBars() {
  const Place box = 图片框1.place(), canvas = 画板1.place();
  // Each bar takes its thickness from the other direction. A canvas of 750 by 2000 in a box of 800
  // by 599 leaves a room of 782 by 599, so only the vertical bar shows.
  const int width = box.width - (canvas.height > box.height ? kBar : 0);
  const int height = box.height - (canvas.width > box.width ? kBar : 0);
  横向滚动条1.SetPlace({box.left, box.top + height, width, kBar});
  纵向滚动条1.SetPlace({box.left + width, box.top, kBar, height});
  画板1.MoveTo(Scroll(横向滚动条1, canvas.width, canvas.left, width),
               Scroll(纵向滚动条1, canvas.height, canvas.top, height));
}

void ImageStitchWindow::ApplyCanvasSize() {
  画板1.Resize(std::max(0, Number(编辑框1)), std::max(0, Number(编辑框2)));
  StitchImages();
}

void ImageStitchWindow::ApplyPresetSize() {
  const Text size = 组合框1.text();
  // The entry for a custom size has no "×" and leaves both boxes as they are.
  if (Contains(size, "×")) {
    编辑框1.SetText(UpTo(size, "×"));
    编辑框2.SetText(After(size, "×"));
  }
  // A fixed size and a height that follows the pictures exclude each other. The canvas itself
  // waits for ApplyCanvasSize.
  选择框2.SetChecked(false);
  编辑框2.SetEnabled(true);
}

void ImageStitchWindow::ToggleCutHeightControls() {
  const bool equal = 单选框3.checked();
  编辑框4.SetEnabled(equal);
  编辑框5.SetEnabled(!equal);
  编辑框6.SetEnabled(!equal);
}

LongPicture ImageStitchWindow::Stitched() const {
  LongPicture picture{画板1.place().width, 画板1.place().height, {}};
  int top = 0;
  for (int i = 0; i < 超级列表框1.rowCount(); ++i) {
    const std::vector<Text> row = 超级列表框1.row(i);
    // The top cell is a gap below the picture before, not a place on the canvas. Heights of 300
    // and 200 with gaps of 0 and 10 put the second picture at 310 and end at 510.
    top += TypedNumber(row[kTop]);
    const int width = TypedNumber(row[kWidth]), height = TypedNumber(row[kHeight]);
    picture.parts.push_back({row[kPath], {TypedNumber(row[kLeft]), top, width, height}});
    top += height;
  }
  // Negative gaps can take the sum below zero, which no canvas can have.
  if (选择框2.checked() && !picture.parts.empty()) picture.height = std::max(0, top);
  return picture;
}

// Draws the canvas anew, after the list or the canvas has changed.
void ImageStitchWindow::StitchImages() {
  LongPicture picture = Stitched();
  if (!picture.parts.empty()) {
    if (选择框2.checked()) 编辑框2.SetText(NumberText(picture.height));
    const int slice = Number(编辑框4);
    // A slice that doesn't fit becomes the whole height: at 2000 high, 500 stays, while 2500 turns
    // into 2000 and so means one piece.
    if (slice < 1 || slice > Number(编辑框2)) 编辑框4.SetText(编辑框2.text());
  }
  画板1.Resize(picture.width, picture.height);
  // After the resize, since the bars are reckoned from the canvas's new place.
  LayoutStitchScrollBars();

  // The older drawing gives up at the next part that it would draw.
  drawing_.RequestStop();
  drawing_ = StartJob([this, picture = std::move(picture)] {
    const Picture drawn = BandPainter(picture).Draw(0, picture.height);
    PostToWindowThread([this, drawn, stop = CurrentStop()] {
      // An older drawing may have finished before it was asked to stop, with its post still
      // waiting. Testing its stop token here, on the window thread, keeps it from covering a newer
      // picture.
      if (!stop.stop_requested()) 画板1.SetPicture(drawn);
    });
  });
}

}  // namespace vantorel

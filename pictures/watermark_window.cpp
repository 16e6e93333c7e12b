/*
 * Edits the watermark settings and shows their effect on a sample photograph. The tables below tie
 * controls to setting keys, and both LoadWatermarkSettings and Values() go through them. Shown()
 * wraps the present values and mark_ as WatermarkSettings, from which numbers are corrected and
 * the preview is drawn. Dragging a mark writes its distances into the boxes, which leads to the
 * preview again. Nothing is stored before SaveWatermarkSettings.
 */
#include "pictures/watermark_window.h"

#include <algorithm>
#include <utility>

#include "pictures/built_in_pictures.h"
#include "pictures/picture_edit.h"
#include "platform/application.h"
#include "platform/dialogs.h"
#include "platform/disk.h"
#include "platform/picture_facts.h"

namespace vantorel {
namespace {

using W = WatermarkSettingsWindow;

constexpr TextView kMissing = "\n";  // which no value holds

struct {
  CheckBox W::*box;
  TextView key;
} constexpr kTicks[] = {
    {&W::选择框1, "主图水印"},       {&W::选择框2, "属性图水印"},
    {&W::选择框3, "详情图水印"},     {&W::选择框4, "开启图片水印"},
    {&W::选择框5, "开启文字水印"},   {&W::选择框6, "文字主图水印"},
    {&W::选择框7, "文字属性图水印"}, {&W::选择框8, "文字详情图水印"},
    {&W::选择框9, "启动水印图过滤"},
};

struct {
  DropList W::*list;
  TextView key;
} constexpr kSides[] = {
    {&W::组合框2, "图片左右"},
    {&W::组合框3, "图片上下"},
    {&W::组合框4, "文字左右"},
    {&W::组合框5, "文字上下"},
};

// Rows without a third member get an empty default, and ShowNumbersInForce then fills the number
// boxes.
struct {
  EditBox W::*box;
  TextView key, missing;
} constexpr kFields[] = {
    {&W::编辑框1, "水印文件"},
    {&W::编辑框2, "水印宽度"},
    {&W::编辑框3, "水印高度"},
    {&W::编辑框4, "图片品质"},
    {&W::编辑框5, "左边"},
    {&W::编辑框6, "顶边"},
    {&W::编辑框7, "文字水印内容左"},
    {&W::编辑框8, "文字水印内容右"},
    {&W::编辑框9, "文字左边", "10"},
    {&W::编辑框10, "文字顶边", "60"},  // below the mark
    {&W::编辑框11, "字号"},
    {&W::编辑框12, "过滤水印宽", "500"},
    {&W::编辑框13, "过滤水印高", "50"},
};

// The sample is twice as large as the box that shows it.
constexpr int kSampleSize = 800, kShrunkBy = 2;

Place OnPreview(const Place& place) {
  return {place.left / kShrunkBy, place.top / kShrunkBy, place.width / kShrunkBy,
          place.height / kShrunkBy};
}

// Whatever is neither "a" nor "b", an unset key included, chooses the third button.
void ChooseLetter(TextView letter, RadioBox& a, RadioBox& b, RadioBox& c) {
  (letter == "a" ? a : letter == "b" ? b : c).SetChecked(true);
}
TextView Letter(const RadioBox& a, const RadioBox& b) {
  return a.checked() ? "a" : b.checked() ? "b" : "c";
}

}  // namespace

WatermarkSettingsWindow::WatermarkSettingsWindow() : Window("水印设置", {789, 474}) {
  closesOnEscape = true;
  onCreated = [this] { LoadWatermarkSettings(); };

  选择框5.onClick = [this] { ToggleTextWatermarkControls(); };
  选择框4.onClick = [this] { TogglePictureWatermarkControls(); };
  选择框9.onClick = [this] { ToggleSizeFilterControls(); };

  const auto showPreview = [this] { ShowPreview(); };
  for (RadioBox* box : {&单选框1, &单选框2, &单选框3, &单选框4, &单选框5, &单选框6}) {
    box->onClick = showPreview;
  }
  for (EditBox* box : {&编辑框2, &编辑框3, &编辑框5, &编辑框6, &编辑框7, &编辑框8, &编辑框9,
                       &编辑框10, &编辑框11}) {
    box->onChange = showPreview;
  }
  for (DropList* list : {&组合框1, &组合框2, &组合框3, &组合框4, &组合框5}) {
    list->onChoose = showPreview;
  }
  颜色选择器1.onChange = showPreview;
  for (EditBox* number : {&编辑框2, &编辑框3, &编辑框4, &编辑框5, &编辑框6, &编辑框9, &编辑框10,
                          &编辑框11, &编辑框12, &编辑框13}) {
    // Corrected on leaving and not on each change, or a box emptied for retyping would be filled
    // at once.
    number->onLeave = [this] { ShowNumbersInForce(); };
  }
  按钮1.onClick = [this] { ChooseWatermarkFile(); };

  滑块条1.onMove = [this] { 编辑框4.SetText(NumberText(滑块条1.position())); };
  编辑框4.onChange = [this] {
    // The slider follows the quality in force: an empty box puts it at 75, and 250 at 100.
    滑块条1.SetPosition(Shown().quality());
    ShowPreview();
  };

  const auto letDrag = [this](Unit& mark, const std::function<void()>& takeOverPlace) {
    mark.onMouseDown = [this, &mark] {
      // Set before the drag begins, since the moves during it are what onMouseMove waits for. A
      // mouse that merely passes over a mark must not change its place.
      isDragged_ = true;
      mark.DragWithMouse([this] { isDragged_ = false; });
    };
    // Captures by value: `takeOverPlace` refers to a temporary that is gone long before the mouse
    // moves.
    mark.onMouseMove = [=, this] {
      if (isDragged_) takeOverPlace();
    };
  };
  letDrag(透明标签8,
          [this] { TakeOverPlace(透明标签8.place(), 0, 组合框4, 编辑框9, 组合框5, 编辑框10); });
  letDrag(图片框2, [this] {
    const Place mark = 图片框2.place();
    TakeOverPlace(mark, mark.width * kShrunkBy, 组合框2, 编辑框5, 组合框3, 编辑框6);
  });
  按钮2.onClick = [this] { SaveWatermarkSettings(); };
}

void WatermarkSettingsWindow::LoadWatermarkSettings() {
  isDragged_ = false;
  组合框1.SetItems(InstalledFonts());
  // Stays chosen when none of the fonts below is installed.
  组合框1.Choose(0);
  // The last one that is installed.
  for (const Text& font : {Text("Noto Sans CJK SC"), Text("黑体"), WatermarkSetting("字体")}) {
    组合框1.ChooseText(font);
  }
  颜色选择器1.SetColor(WatermarkSettings().color());

  for (const auto& [box, key] : kTicks) (this->*box).SetChecked(WatermarkSetting(key) == "是");
  for (const auto& [list, key] : kSides) (this->*list).ChooseText(WatermarkSetting(key));
  for (const auto& [box, key, missing] : kFields) {
    (this->*box).SetText(WatermarkSetting(key, missing));
  }
  ChooseLetter(WatermarkSetting("文字水印内容中"), 单选框4, 单选框5, 单选框6);
  ChooseLetter(WatermarkSetting("水印模式"), 单选框1, 单选框2, 单选框3);

  if (!FileExists(编辑框1.text())) 编辑框1.SetText("");
  编辑框1.SetEnabled(false);  // its button chooses the file
  // Before ShowNumbersInForce, which takes missing sizes from mark_.
  mark_ = ReadMark(编辑框1.text());
  ShowNumbersInForce();
  ToggleTextWatermarkControls();
  TogglePictureWatermarkControls();
  ToggleSizeFilterControls();

  // Taken after the corrections, so it holds the numbers as shown, not as stored.
  opened_ = Values();
  // What is not stored so yet only begins to hold when it is. But a mark file that has gone may
  // come back with its disk.
  std::erase_if(opened_, [](const SettingValue& value) {
    // An entry that is erased counts as changed when saving. A key that is missing reads as
    // kMissing, which differs even from an empty box, so the first save writes it.
    return value.key != "水印文件" && WatermarkSetting(value.key, kMissing) != value.value;
  });
}

std::vector<SettingValue> WatermarkSettingsWindow::Values() const {
  std::vector<SettingValue> values;
  const auto add = [&values](TextView key, TextView value) {
    values.push_back({Text(key), Text(value)});
  };
  for (const auto& [box, key] : kTicks) add(key, OnOff((this->*box).checked()));
  for (const auto& [list, key] : kSides) add(key, (this->*list).text());
  for (const auto& [box, key, missing] : kFields) add(key, (this->*box).text());
  add("文字水印内容中", Letter(单选框4, 单选框5));
  add("水印模式", Letter(单选框1, 单选框2));
  add("字体", 组合框1.text());
  add("颜色", NumberText(颜色选择器1.color()));
  return values;
}

void WatermarkSettingsWindow::SaveWatermarkSettings() {
  // The numbers are put right once more, so that what is stored is what holds.
  ShowNumbersInForce();
  if (!StoreSettings(kWatermarkSection, ChangedSince(opened_, Values()))) {
    ShowMessage("保存设置失败！设置文件无法写入。", "Halvecor提醒您：", this);
    // The window stays open and opened_ as it was, so another press tries the same changes again.
    return;
  }
  Close();
}

void WatermarkSettingsWindow::ToggleTextWatermarkControls() {
  分组框1.SetEnabled(选择框5.checked());
  // The unit that the mouse takes hold of goes too, or a mark that isn't drawn could still be
  // dragged.
  透明标签8.SetVisible(选择框5.checked());
  ShowPreview();
}

void WatermarkSettingsWindow::TogglePictureWatermarkControls() {
  分组框2.SetEnabled(选择框4.checked());
  图片框2.SetVisible(选择框4.checked());
  ShowPreview();
}

void WatermarkSettingsWindow::ToggleSizeFilterControls() {
  编辑框12.SetEnabled(选择框9.checked());
  编辑框13.SetEnabled(选择框9.checked());
}

WatermarkSettings WatermarkSettingsWindow::Shown() const {
  // The values are copied into the function: what it returns stays the same while boxes change.
  const auto shown = [values = Values()](TextView key) {
    if (key == "启动水印图过滤") return Text();  // the sample stands for a picture that gets marks
    const auto value =
        std::ranges::find_if(values, [&](const SettingValue& one) { return one.key == key; });
    return value == values.end() ? Text() : value->value;
  };
  return {shown, mark_};
}

// Numbers that are missing or can't be give way to those that hold in their place.
void WatermarkSettingsWindow::ShowNumbersInForce() {
  const WatermarkSettings shown = Shown();
  const PictureSize mark = shown.sizeOf(shown.mark());
  // All numbers are reckoned from one snapshot before the first box is written. An empty width and
  // height become the mark's own size, or 100 by 50 for the built-in one.
  const std::pair<EditBox&, int> numbers[] = {{编辑框2, mark.width},
                                              {编辑框3, mark.height},
                                              {编辑框4, shown.quality()},
                                              {编辑框5, shown.number("左边")},
                                              {编辑框6, shown.number("顶边")},
                                              {编辑框9, shown.number("文字左边")},
                                              {编辑框10, shown.number("文字顶边")},
                                              {编辑框11, shown.fontSize()},
                                              {编辑框12, shown.number("过滤水印宽")},
                                              {编辑框13, shown.number("过滤水印高")}};
  for (const auto& [box, number] : numbers) box.SetText(NumberText(number));
}

// Once for all changes of the moment.
void WatermarkSettingsWindow::ShowPreview() {
  // The first call posts the drawing and later ones return until it runs. Loading calls this
  // several times and still draws once.
  if (std::exchange(previewIsDue_, true)) return;
  PostToWindowThread([this] {
    // Cleared before drawing, so that a change from here on asks for another preview.
    previewIsDue_ = false;
    // The window may have closed since the call was posted.
    if (isOpen()) DrawPreview();
  });
}

// What a picture of the sample's size will look like, shown smaller. The units in front of the
// marks can't be seen; the mouse takes hold of them.
void WatermarkSettingsWindow::DrawPreview() {
  PictureEdit edit(SamplePhotograph(), Shown());
  if (选择框5.checked()) {
    // AddText gives the place in the sample's pixels. OnPreview halves it, so 400 becomes 200 in
    // the box.
    透明标签8.SetPlace(OnPreview(edit.AddText(单选框5.checked() ? "X" : "Vantorel文字水印演示")));
  }
  if (选择框4.checked()) 图片框2.SetPlace(OnPreview(edit.AddMark()));
  const Bytes marked = edit.Result();
  图片框1.SetPicture(Picture::Decode(marked.empty() ? SamplePhotograph() : marked));
}

void WatermarkSettingsWindow::ChooseWatermarkFile() {
  const Text file = ChooseFileToOpen({.title = "选择水印文件", .filter = kPictureFiles}, this);
  if (file.empty()) return;
  编辑框1.SetText(file);
  mark_ = ReadMark(file);
  // The old sizes belong to the former file. Emptied, they give way to those of the mark just
  // read, so mark_ has to be set first.
  编辑框2.SetText("");
  编辑框3.SetText("");
  ShowNumbersInForce();
  ShowPreview();
}

// Where the user drags a mark of that width to.
void WatermarkSettingsWindow::TakeOverPlace(const Place& place, int width, DropList& side,
                                            EditBox& left, DropList& edge, EditBox& top) {
  // A dragged mark stands where it was dropped, so both lists go back to their first entry before
  // the distances are written.
  side.Choose(0);
  edge.Choose(0);
  // Back to the sample's pixels: a mark shown at 150 and 50 wide stands at 300, with 800 + 100 as
  // the second number. The text passes a width of 0.
  left.SetText(NumberText(MarkDistance(place.left * kShrunkBy, kSampleSize + width)));
  top.SetText(NumberText(MarkDistance(place.top * kShrunkBy, kSampleSize)));
  ShowPreview();
}

}  // namespace vantorel

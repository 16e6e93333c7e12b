#include "pictures/watermark_window.h"

#include "pictures/built_in_pictures.h"
#include "pictures/watermark_settings.h"
#include "platform/dialogs.h"
#include "platform/disk.h"

namespace vantorel {
namespace {

using W = WatermarkSettingsWindow;

constexpr int kPreviewSize = 400;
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

// What is shown in place of a missing text, or of a number below 1.
enum Kind { kText, kNumber };
struct {
  EditBox W::*box;
  TextView key;
  Kind kind;
  TextView missing;
} constexpr kFields[] = {
    {&W::编辑框1, "水印文件", kText, ""},
    {&W::编辑框2, "水印宽度", kNumber, ""},
    {&W::编辑框3, "水印高度", kNumber, ""},
    {&W::编辑框4, "图片品质", kNumber, "75"},
    {&W::编辑框5, "左边", kText, ""},
    {&W::编辑框6, "顶边", kText, ""},
    {&W::编辑框7, "文字水印内容左", kText, ""},
    {&W::编辑框8, "文字水印内容右", kText, ""},
    {&W::编辑框9, "文字左边", kText, "10"},
    {&W::编辑框10, "文字顶边", kText, ""},
    {&W::编辑框11, "字号", kNumber, "36"},
    {&W::编辑框12, "过滤水印宽", kNumber, "500"},
    {&W::编辑框13, "过滤水印高", kNumber, "50"},
};

int Number(const EditBox& box) { return TypedNumber(box.text()); }

// Where a unit of that size stands in the preview, measured from the side that is chosen.
int PlaceFrom(const DropList& side, const EditBox& distance, int size) {
  const bool near = side.chosen() == 0;
  return near ? Number(distance) : kPreviewSize - size - Number(distance);
}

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

  const auto updateText = [this] { UpdateTextWatermarkPreview(); };
  for (RadioBox* box : {&单选框4, &单选框5, &单选框6}) box->onClick = updateText;
  for (EditBox* box : {&编辑框7, &编辑框8, &编辑框9, &编辑框10, &编辑框11}) {
    box->onChange = updateText;
  }
  for (DropList* list : {&组合框1, &组合框4, &组合框5}) list->onChoose = updateText;
  颜色选择器1.onChange = updateText;

  const auto updateMark = [this] { UpdateMarkPreview(); };
  for (EditBox* box : {&编辑框2, &编辑框3, &编辑框5, &编辑框6}) box->onChange = updateMark;
  for (DropList* list : {&组合框2, &组合框3}) list->onChoose = updateMark;
  按钮1.onClick = [this] { ChooseWatermarkFile(); };

  滑块条1.onMove = [this] { 编辑框4.SetText(NumberText(滑块条1.position())); };
  编辑框4.onChange = [this] { 滑块条1.SetPosition(Number(编辑框4)); };

  透明标签8.onMouseDown = [this] {
    透明标签8.DragWithMouse(
        [this] { TakeOverPlace(透明标签8, 组合框4, 编辑框9, 组合框5, 编辑框10); });
  };
  图片框2.onMouseDown = [this] {
    图片框2.DragWithMouse([this] { TakeOverPlace(图片框2, 组合框2, 编辑框5, 组合框3, 编辑框6); });
  };
  按钮2.onClick = [this] { SaveWatermarkSettings(); };
}

void WatermarkSettingsWindow::LoadWatermarkSettings() {
  图片框1.SetPicture(SamplePhotograph());
  组合框1.SetItems(InstalledFonts());
  组合框1.Choose(0);
  // The last one that is installed.
  for (const Text& font : {Text("Noto Sans CJK SC"), Text("黑体"), WatermarkSetting("字体")}) {
    组合框1.ChooseText(font);
  }
  颜色选择器1.SetColor(WatermarkColor());

  for (const auto& [box, key] : kTicks) (this->*box).SetChecked(WatermarkSetting(key) == "是");
  for (const auto& [list, key] : kSides) (this->*list).ChooseText(WatermarkSetting(key));
  for (const auto& [box, key, kind, missing] : kFields) {
    const Text stored = WatermarkSetting(key, missing);
    (this->*box).SetText(kind == kNumber && IntegerOf(stored) < 1 ? Text(missing) : stored);
  }
  ChooseLetter(WatermarkSetting("文字水印内容中"), 单选框4, 单选框5, 单选框6);
  ChooseLetter(WatermarkSetting("水印模式"), 单选框1, 单选框2, 单选框3);

  if (!FileExists(编辑框1.text())) 编辑框1.SetText("");
  编辑框1.SetEnabled(false);  // its button chooses the file, and the preview follows
  ShowMark();
  if (编辑框10.text().empty()) {
    const Place mark = 图片框2.place();
    编辑框10.SetText(NumberText(mark.top + mark.height + 10));
  }
  ToggleTextWatermarkControls();
  TogglePictureWatermarkControls();
  ToggleSizeFilterControls();

  opened_ = Values();
  // What is not stored yet only begins to hold when it is.
  std::erase_if(opened_, [](const SettingValue& value) {
    return WatermarkSetting(value.key, kMissing) == kMissing;
  });
}

std::vector<SettingValue> WatermarkSettingsWindow::Values() const {
  std::vector<SettingValue> values;
  const auto add = [&values](TextView key, TextView value) {
    values.push_back({Text(key), Text(value)});
  };
  for (const auto& [box, key] : kTicks) add(key, OnOff((this->*box).checked()));
  for (const auto& [list, key] : kSides) add(key, (this->*list).text());
  for (const auto& [box, key, kind, missing] : kFields) add(key, (this->*box).text());
  add("文字水印内容中", Letter(单选框4, 单选框5));
  add("水印模式", Letter(单选框1, 单选框2));
  add("字体", 组合框1.text());
  add("颜色", NumberText(颜色选择器1.color()));
  return values;
}

void WatermarkSettingsWindow::SaveWatermarkSettings() {
  if (!StoreSettings(kWatermarkSection, ChangedSince(opened_, Values()))) {
    ShowMessage("保存设置失败！设置文件无法写入。", "Halvecor提醒您：", this);
    return;
  }
  Close();
}

void WatermarkSettingsWindow::ToggleTextWatermarkControls() {
  分组框1.SetEnabled(选择框5.checked());
  透明标签8.SetVisible(选择框5.checked());
  UpdateTextWatermarkPreview();
}

void WatermarkSettingsWindow::TogglePictureWatermarkControls() {
  分组框2.SetEnabled(选择框4.checked());
  图片框2.SetVisible(选择框4.checked());
}

void WatermarkSettingsWindow::ToggleSizeFilterControls() {
  编辑框12.SetEnabled(选择框9.checked());
  编辑框13.SetEnabled(选择框9.checked());
}

void WatermarkSettingsWindow::UpdateTextWatermarkPreview() {
  const int size = Number(编辑框11);
  const TextView middle = 单选框5.checked() ? "X" : 单选框4.checked() ? "Vantorel文字水印演示" : "";
  const Text text = 编辑框7.text() + Text(middle) + 编辑框8.text();
  // The room that the marks reckon with when they are placed from the right or the bottom.
  const int width = static_cast<int>(text.size() * size / 1.5);
  const int height = static_cast<int>(size * 1.3);
  透明标签8.SetFont({组合框1.text(), size});
  透明标签8.SetTextColor(颜色选择器1.color());
  透明标签8.SetText(text);
  透明标签8.SetPlace(
      {PlaceFrom(组合框4, 编辑框9, width), PlaceFrom(组合框5, 编辑框10, height), width, height});
}

void WatermarkSettingsWindow::UpdateMarkPreview() {
  const int width = Number(编辑框2), height = Number(编辑框3);
  图片框2.SetPlace(
      {PlaceFrom(组合框2, 编辑框5, width), PlaceFrom(组合框3, 编辑框6, height), width, height});
}

void WatermarkSettingsWindow::ChooseWatermarkFile() {
  const Text file =
      ChooseFileToOpen({.title = "选择水印文件",
                        .filter = "图片文件（*.jpg;*.bmp;*.png;*.gif）|*.jpg;*.bmp;*.png;*.gif"},
                       this);
  if (file.empty()) return;
  编辑框1.SetText(file);
  编辑框2.SetText("");
  编辑框3.SetText("");
  ShowMark();
}

// The chosen file, or the built-in mark, in the size that is set or else in its own.
void WatermarkSettingsWindow::ShowMark() {
  const Text file = 编辑框1.text();
  const Picture mark = FileExists(file) ? Picture::Read(file) : BuiltInMark();
  图片框2.SetPicture(mark);
  const bool own = !file.empty() && !mark.empty();
  if (Number(编辑框2) == 0) 编辑框2.SetText(NumberText(own ? mark.width() : 100));
  if (Number(编辑框3) == 0) 编辑框3.SetText(NumberText(own ? mark.height() : 50));
  UpdateMarkPreview();
}

// After the user has dragged a unit of the preview.
void WatermarkSettingsWindow::TakeOverPlace(const Unit& unit, DropList& side, EditBox& left,
                                            DropList& edge, EditBox& top) {
  const Place place = unit.place();  // before the boxes move the unit once more
  side.Choose(0);
  edge.Choose(0);
  left.SetText(NumberText(place.left));
  top.SetText(NumberText(place.top));
}

}  // namespace vantorel

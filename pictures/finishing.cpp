#include "pictures/finishing.h"

#include "pictures/picture_edit.h"
#include "toolkit/names.h"

namespace vantorel {
namespace {

bool IsOn(TextView key, TextView overall) {
  return !key.empty() && WatermarkSetting(key) == "是" && WatermarkSetting(overall) == "是";
}

bool AddsText(const Finishing& finishing) { return IsOn(finishing.textSwitch, "开启文字水印"); }
bool AddsMark(const Finishing& finishing) { return IsOn(finishing.markSwitch, "开启图片水印"); }

}  // namespace

// The title is written as an item's is, without what no file name may hold.
Finishing AlbumWatermarks(TextView title) {
  return {.textSwitch = "文字主图水印",
          .markSwitch = "主图水印",
          .title = CleanTitleForFileName(title)};
}

bool LacksOwnMark(const Finishing& finishing) {
  const Text file = AddsMark(finishing) ? WatermarkSetting("水印文件") : Text();
  return !file.empty() && Picture::Read(file).empty();
}

Text StepsOf(const Finishing& finishing) {
  return Text(AddsText(finishing) ? "text " : "") + (AddsMark(finishing) ? "mark " : "") +
         NumberText(finishing.widthLimit);
}

FinishedPicture FinishPicture(Bytes picture, const Finishing& finishing, int number) {
  PictureEdit edit(picture);
  const auto shrinkAt = [&](Finishing::Shrink now) {
    if (finishing.shrink != now || finishing.widthLimit < 1) return;
    if (MeasurePicture(picture).width > finishing.widthLimit) edit.ShrinkTo(finishing.widthLimit);
  };
  shrinkAt(Finishing::kBeforeMarks);
  if (AddsText(finishing)) {
    if (finishing.middleNumber != 0) number = finishing.middleNumber;
    const bool numbered = WatermarkSetting("文字水印内容中") == "b";
    edit.AddText(numbered ? NumberText(number) : finishing.title);
  }
  shrinkAt(Finishing::kBetweenMarks);
  if (AddsMark(finishing)) edit.AddMark();
  shrinkAt(Finishing::kAfterMarks);
  if (const LeftAlone why = edit.leftAlone(); why != LeftAlone::kNot) {
    return {std::move(picture), why};
  }
  Bytes changed = edit.Result();
  return {changed.empty() ? std::move(picture) : std::move(changed)};
}

TextView WordsFor(LeftAlone why) {
  switch (why) {
    case LeftAlone::kNot: break;
    case LeftAlone::kMoving: return "张动图保持原样，未加水印或缩小";
    case LeftAlone::kTooLarge: return "张图片太大，未能加水印或缩小";
    case LeftAlone::kUnreadable: return "张图片无法处理（如 HEIC、AVIF 格式），未加水印或缩小";
  }
  return {};
}

}  // namespace vantorel

// What is done to a downloaded picture before it gets its name: watermarks and a width limit. Any
// thread. The watermark settings are read for every picture, so a change holds from the next one.
#pragma once

#include "pictures/left_alone.h"
#include "toolkit/text.h"

namespace vantorel {

struct Finishing {
  // Keys of the watermark settings that switch the marks on for this kind of picture
  // ("文字主图水印", "主图水印"). Empty: never marked.
  TextView textSwitch, markSwitch;
  Text title;            // what "标题" stands for in the text watermark
  int middleNumber = 0;  // what "行号" stands for; 0: the number of the picture

  int widthLimit = 0;  // 0: none
  enum Shrink { kAfterMarks, kBeforeMarks, kBetweenMarks } shrink = kAfterMarks;
};

// "添加水印" of the album tools: the marks of main pictures.
Finishing AlbumWatermarks();

// Whether such pictures get another mark than the user's own, because its file has gone.
bool LacksOwnMark(const Finishing& finishing);

// A digest of all that decides how such pictures look, to compare with that of another run. Empty
// for pictures that stay as they came.
Text LookOf(const Finishing& finishing);
// The same whatever title and number the marks show: an album's pictures have a number each.
Text AlbumLookOf(Finishing finishing);

struct FinishedPicture {
  Bytes bytes;
  LeftAlone leftAlone = LeftAlone::kNot;  // else the bytes are as they came
};
FinishedPicture FinishPicture(Bytes picture, const Finishing& finishing, int number);

}  // namespace vantorel

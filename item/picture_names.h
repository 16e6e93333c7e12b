// Names of picture files as users choose them, for the sites that offer the choice: a title part,
// the running number beside it, and the kind's name in front where all kinds share a folder. Any
// thread; every call goes by the options as they stand then.
#pragma once

#include "item/picture_kinds.h"

namespace vantorel {

// What the title part may be made of.
struct PictureTitles {
  Text idOrDate;
  Text title;
  Text folder;  // empty unless the folder's name goes into file names as well
};

// Without "智能分类保存" pictures keep the names that their addresses end in.
bool PicturesAreNumbered();
// The name that the address ends in, always with the ending of a picture.
Text OwnPictureName(TextView address);

// Empty when the user wants none, and where pictures keep their own names.
Text TitlePart(const PictureTitles& titles, Kind kind);
// "标题_7" or "7_标题", "7" without a title.
Text WithNumber(TextView title, int number);
// The kind's name in front, unless kinds have folders of their own or the name tells it already.
Text WithKind(TextView name, Kind kind, bool told);

// Kind, title part and number put together, as most kinds and sites want it. The extension begins
// with its dot.
Text PictureFileName(const PictureTitles& titles, Kind kind, TextView address, int number,
                     TextView extension);

// The names of SKU pictures hold that of their value ("红色") as well, and may go without the
// number.
Text SkuPictureFileName(const PictureTitles& titles, TextView address, TextView valueName,
                        int number);

int FirstPictureNumber();
double PictureNumberStep();  // below 0 when the numbers fall

// The names of description pictures hold their position, as "A0" to "A9", "B0" and so on. The
// number stands
// only beside a title, and moves by the number that the first picture has.
Text DetailPictureFileName(const PictureTitles& titles, TextView address, int position, int number);
double DetailNumberStep();
// Where other pictures keep their own names, those for phones are named by position and item id.
Text MobilePictureFileName(const PictureTitles& titles, TextView address, TextView itemId,
                           TextView position, int number);

}  // namespace vantorel

#include "pictures/watermarks.h"

#include "pictures/picture_edit.h"

namespace vantorel {

void AddTextWatermark(TextView path, TextView middle) {
  PictureEdit edit(path);
  edit.AddText(middle);
  edit.Store();
}

void AddPictureWatermark(TextView path) {
  PictureEdit edit(path);
  edit.AddMark();
  edit.Store();
}

void AddTextWatermarkForWechatAlbum(TextView path, TextView middle) {
  AddTextWatermark(path, middle);
}

void AddPictureWatermarkForWechatAlbum(TextView path) {
  PictureEdit edit(path);
  edit.AddMark(PictureEdit::MarkWidth::kOfItsFile);
  edit.Store();
}

}  // namespace vantorel

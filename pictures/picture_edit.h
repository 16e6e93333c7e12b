// A saved picture on its way through several steps: it is decoded once, before the first
// one, and stored once, after the last, which is faster and keeps it sharper than a step
// on the file after another.
//
//   PictureEdit edit(path);
//   edit.AddText(title);
//   edit.AddMark();
//   edit.ShrinkTo(800);
//   edit.Store();
//
// Each object belongs to one thread; many may work at once.
#pragma once

#include <optional>

#include "platform/picture.h"
#include "toolkit/text.h"

namespace vantorel {

class PictureEdit {
 public:
  explicit PictureEdit(TextView path);         // reads nothing yet
  explicit PictureEdit(const Bytes& picture);  // which must outlive the object

  // The user's two watermarks, as the watermark settings describe them at this moment. None is
  // drawn on a picture that is smaller than they ask for or can't be decoded, nor when their
  // quality is not within 1 to 100.
  //
  // The middle text stands between the two fixed texts, unless the settings leave it out: a
  // title, a number or a folder's path, of which the last name is written.
  void AddText(TextView middle);
  enum class MarkWidth { kAsDrawn, kOfItsFile };
  void AddMark(MarkWidth placedBy = MarkWidth::kAsDrawn);
  void ShrinkTo(int width);

  // Whether a step was wanted that can't be done, or stored, on a picture of that size.
  bool tooLarge() const;

  // The picture as a JPEG with the quality of the last step; nothing when no step changed it.
  Bytes Result() const;
  // Replaces the file by that. False when there was something to store and it failed.
  bool Store();

 private:
  bool Decode();     // false when it is no picture
  bool BeginMark();  // false when the settings ask for none on this picture

  Text path_;
  const Bytes* bytes_ = nullptr;
  bool decoded_ = false, refused_ = false;
  std::optional<Canvas> canvas_;
  int quality_ = 0;  // 0: unchanged
};

}  // namespace vantorel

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

#include "pictures/left_alone.h"
#include "pictures/watermark_settings.h"
#include "platform/picture.h"
#include "toolkit/text.h"

namespace vantorel {

class PictureEdit {
 public:
  explicit PictureEdit(TextView path);  // reads nothing yet
  explicit PictureEdit(const Bytes& picture, const WatermarkSettings& = WatermarkSettings());
  // `picture` must outlive the object.

  // The user's two watermarks, as the watermark settings describe them at this moment, and the
  // places that they take. None is drawn on a picture that is smaller than they ask for. A text
  // that is too long for the picture is written smaller.
  Place AddText(TextView middle);
  Place AddMark();
  void ShrinkTo(int width);

  LeftAlone leftAlone() const;

  // The picture as a JPEG with the quality of the last step; nothing when no step changed it.
  Bytes Result() const;
  // Replaces the file by that. False when there was something to store and it failed.
  bool Store();

 private:
  void Decode();
  bool BeginMark();  // false when the settings ask for none on this picture

  Text path_;
  const Bytes* bytes_ = nullptr;
  WatermarkSettings settings_;
  bool decoded_ = false;
  PictureSize size_;
  std::optional<Canvas> canvas_;
  LeftAlone cause_ = LeftAlone::kNot;  // of there being no canvas
  LeftAlone leftAlone_ = LeftAlone::kNot;
  int quality_ = 0;  // 0: unchanged
};

// Marks whose place is measured from the left or the top have it on a scale of 400. This is the
// distance that lets one begin at `place` of a picture of that size. Across, the mark picture's
// own width counts as part of the size.
int MarkDistance(int place, int size);

}  // namespace vantorel

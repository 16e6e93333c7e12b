// Pictures joined into one long picture, and its way to disk: whole or cut into slices.
// Any thread; an object belongs to one.
#pragma once

#include <set>
#include <vector>

#include "platform/picture.h"
#include "toolkit/text.h"

namespace vantorel {

struct LongPicture {
  struct Part {
    Text path;
    Place place;
  };
  int width = 0, height = 0;
  std::vector<Part> parts;
};

// Draws one band after another, so that a picture of any length needs little memory. A part
// that can't be read leaves its place white.
class BandPainter {
 public:
  explicit BandPainter(LongPicture picture) : picture_(std::move(picture)) {}
  Picture Draw(int top, int height);
  int unreadable() const { return int(unreadable_.size()); }  // of the parts drawn so far

 private:
  const Picture& Decoded(const LongPicture::Part& part);

  const LongPicture picture_;
  const LongPicture::Part* last_ = nullptr;  // a part often reaches into the next band
  Picture lastPicture_;
  std::set<const LongPicture::Part*> unreadable_;
};

// Heights from the top that add up to the whole.
std::vector<int> EqualSlices(int whole, int slice);
// Each from `least` to `most`. A rest that is lower than that joins the last one.
std::vector<int> RandomSlices(int whole, int least, int most);

struct LongPictureFiles {
  Text stem;          // the path of every file, up to where they differ
  size_t digits = 1;  // of the slices' numbers
  JpegOptions jpeg;
  Text pageWidth, pageHeight;  // as the page tells them
};
struct LongPictureFaults {
  int files = 0;  // not written
  int parts = 0;  // not readable, so that their place is white
};
// One slice for each height, with a page that shows them one under another; without heights
// one picture.
LongPictureFaults SaveLongPicture(const LongPicture& picture, const std::vector<int>& heights,
                                  const LongPictureFiles& files);

}  // namespace vantorel

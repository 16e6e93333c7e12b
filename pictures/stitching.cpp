/*
 * Draws placed pictures band by band and writes each band as a JPEG file, with an HTML page when
 * there are slices. SaveLongPicture goes from the top down with one BandPainter, so a picture that
 * spans two bands can stay decoded between them. A file that fails is counted and the next one is
 * still tried.
 */
#include "pictures/stitching.h"

#include <algorithm>
#include <random>

#include "platform/disk.h"
#include "platform/worker.h"
#include "toolkit/search.h"

namespace vantorel {
namespace {

constexpr TextView kPage =
    "<html>\r\n"
    "<head>\r\n"
    "<title>Corvasse长图拼接切图</title>\r\n"
    "<meta http-equiv=\"Content-Type\" content=\"text/html; charset=gb2312\">\r\n"
    "</head>\r\n"
    "<body bgcolor=\"#FFFFFF\" leftmargin=\"0\" topmargin=\"0\" marginwidth=\"0\" "
    "marginheight=\"0\">\r\n"
    "<table id=\"kwvr\" width=\"[w1]\" height=\"[h1]\" border=\"0\" cellpadding=\"0\" "
    "cellspacing=\"0\">\r\n"
    "[morwen]\r\n"
    "</table>\r\n"
    "</body>\r\n"
    "</html>";
constexpr TextView kRow =
    "\r\n<tr><td><img src=\"[url]\" width=\"[w2]\" alt=\"Corvasse\"></td></tr>";

}  // namespace

const Picture& BandPainter::Decoded(const LongPicture::Part& part) {
  // Parts are known by their address, which holds because picture_ is the painter's own const
  // copy.
  if (last_ != &part) {
    lastPicture_ = Picture();  // never two of them in memory
    lastPicture_ = Picture::Read(part.path);
    last_ = &part;
    if (lastPicture_.empty()) unreadable_.insert(&part);
  }
  return lastPicture_;
}

Picture BandPainter::Draw(int top, int height) {
  Canvas canvas(picture_.width, height);
  for (const LongPicture::Part& part : picture_.parts) {
    Place place = part.place;
    // Parts outside the band aren't even decoded. One at 450 and 100 high is drawn at 450 in the
    // band from 0 to 500, and at -50 in the next.
    if (place.top >= top + height || place.top + place.height <= top) continue;
    ThrowIfStopped();
    place.top -= top;
    canvas.Draw(Decoded(part), place);
  }
  return canvas.picture();
}

std::vector<int> EqualSlices(int whole, int slice) {
  // 1200 in slices of 500 gives 500, 500 and 200. `slice` must not be zero.
  std::vector<int> heights(whole / slice, slice);
  if (whole % slice) heights.push_back(whole % slice);
  return heights;
}

std::vector<int> RandomSlices(int whole, int least, int most) {
  static thread_local std::mt19937 random{std::random_device{}()};
  std::vector<int> heights;
  for (int rest = whole; rest > 0; rest -= heights.back()) {
    const int slice = std::uniform_int_distribution(least, most)(random);
    // From 50 to 100, a rest of 120 and a draw of 90 would leave 30, so the last slice takes all
    // 120, more than `most`. `least` must be at least 1 and not above `most`.
    heights.push_back(rest - slice < least ? rest : slice);
  }
  return heights;
}

LongPictureFaults SaveLongPicture(const LongPicture& picture, const std::vector<int>& heights,
                                  const LongPictureFiles& files) {
  BandPainter painter(picture);
  int failed = 0;
  const auto save = [&](TextView path, int top, int height) {
    const Bytes jpeg = EncodeJpeg(painter.Draw(top, height), files.jpeg);
    if (jpeg.empty() || !WriteFile(path, jpeg)) ++failed;
  };
  if (heights.empty()) {
    save(files.stem + ".jpg", 0, picture.height);
    return {failed, painter.unreadable()};
  }
  Text rows;
  int top = 0, number = 0;
  for (const int height : heights) {
    const Text padded = PadLeftWithZeros(NumberText(++number), files.digits);
    const Text path = files.stem + "_" + padded + ".jpg";
    save(path, top, height);
    top += height;
    // The page names its pictures without a folder, so they can be moved together.
    const Text name = PathText(NativePath(path).filename());
    rows += Replace(Replace(kRow, "[url]", name), "[w2]", files.pageWidth);
  }
  Text page = Replace(kPage, "[w1]", files.pageWidth);
  page = Replace(page, "[h1]", files.pageHeight);
  if (!WriteFile(files.stem + ".html", Replace(page, "[morwen]", rows))) ++failed;
  return {failed, painter.unreadable()};
}

}  // namespace vantorel

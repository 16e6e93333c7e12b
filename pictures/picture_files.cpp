#include "pictures/picture_files.h"

#include <algorithm>
#include <cstdlib>

#include "pictures/picture_edit.h"
#include "platform/disk.h"
#include "toolkit/search.h"

namespace vantorel {
namespace {

constexpr TextView kEndings[] = {"jpg", "jpeg", "png", "gif",  "bmp", "webp", "tif", "tiff", "avif",
                                 "mp4", "flv",  "mov", "avi",  "wmv", "mkv",  "m4v", "webm", "mpg",
                                 "3gp", "mpeg", "ts"};

bool IsLetterOrDigit(char c) {
  return (c >= '0' && c <= '9') || (c >= 'A' && c <= 'Z') || (c >= 'a' && c <= 'z');
}

// What stands in the address where an ending would be.
Text EndingIn(TextView address) {
  const Text whole = Remove(address, ".dpg", Letters::kAnyCase);
  if (Contains(whole, "/mmbiz_")) {
    return GetTextBetween(whole, "/mmbiz_", "/", 0, Letters::kExact);
  }
  const Text path = UpTo(UpTo(whole, "?"), "#");
  return Contains(path, "/") ? AfterLast(AfterLast(path, "/"), ".") : path;
}

// Numbers in a file's header; what lies behind its end reads as 0.
struct Header {
  std::string_view bytes;

  int Byte(size_t at) const {
    return at < bytes.size() ? static_cast<unsigned char>(bytes[at]) : 0;
  }
  int Big16(size_t at) const { return Byte(at) << 8 | Byte(at + 1); }
  int Big32(size_t at) const { return static_cast<int>(Big16(at) * 65536u + Big16(at + 2)); }
  int Little16(size_t at) const { return Byte(at) | Byte(at + 1) << 8; }
  int Little32(size_t at) const {
    return static_cast<int>(Little16(at) + Little16(at + 2) * 65536u);
  }
};

PictureSize JpegSize(const Header& header) {
  for (size_t at = 2; at + 9 < header.bytes.size();) {
    const int code = header.Byte(at + 1);
    if (header.Byte(at) != 0xFF || code == 0xFF) {
      ++at;
    } else if (code >= 0xC0 && code <= 0xC3) {
      return {header.Big16(at + 7), header.Big16(at + 5)};
    } else {
      at += 2 + header.Big16(at + 2);
    }
  }
  return {};
}

}  // namespace

Text GetImageExtension(TextView address) {
  Text ending = EndingIn(address);
  if (Contains(address, ".jpeg&")) {
    ending = "jpg";
  } else if (Contains(address, ".gif&")) {
    ending = "gif";
  }
  if (ending.size() <= 4) {
    std::erase_if(ending, [](char c) { return !IsLetterOrDigit(c); });
    if (std::ranges::count(kEndings, TextView(LowerCase(ending)))) return "." + ending;
  }
  return ".jpg";
}

PictureSize GetImageSize(TextView path) {
  const Bytes file = ReadFile(path);
  const Header header{file.raw()};
  PictureSize size;
  if (header.bytes.starts_with("\xFF\xD8\xFF")) {
    size = JpegSize(header);
  } else if (header.bytes.starts_with("\x89PNG")) {
    size = {header.Big32(16), header.Big32(20)};
  } else if (header.bytes.starts_with("GIF8")) {
    size = {header.Little16(6), header.Little16(8)};
  } else if (header.bytes.starts_with("BM")) {
    // A negative height says that the rows are stored from the top.
    size = {header.Little32(18), std::abs(header.Little32(22))};
  }
  return size.width > 0 && size.height > 0 ? size : PictureSize{};
}

void ResizeImageToWidth(TextView path, int width) {
  PictureEdit edit(path);
  edit.ShrinkTo(width);
  edit.Store();
}

}  // namespace vantorel

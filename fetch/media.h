// Telling what has arrived from what sites send in its place, and the names that it may have on
// disk. Pure functions; any thread.
#pragma once

#include <functional>

#include "toolkit/text.h"

namespace vantorel {

// True when the bytes are a picture that is not cut short; other bytes may follow its end. Nothing
// is decoded.
// JPEG, PNG, GIF, WebP, BMP, TIFF, AVIF, HEIC, ICO, and SVG as a document of its own.
bool IsWholePicture(const Bytes& body);
bool IsCutPicture(const Bytes& body);  // it begins as one, but its end is missing
bool IsSvgPicture(const Bytes& body);
// ".png", ".gif", ".webp", ".avif" or ".heic" where a picture begins as one of these, else ".jpg".
Text EndingOfPicture(const Bytes& body);
// False for the error page that a site sends in place of a style sheet or script that has gone.
bool IsStyleOrScript(const Bytes& body);

// Whether a file that begins so is of a video format (or Flash), not a page, playlist or picture.
inline constexpr size_t kVideoHead = 512;  // bytes that tell it
bool BeginsAsVideo(std::string_view head);
// BeginsAsVideo, and not cut short as far as the format shows it. `read` gives fewer bytes at the
// file's end.
using ReadAt = std::function<std::string(int64_t at, size_t size)>;
bool IsWholeVideo(int64_t size, const ReadAt& read);

// False for the stumps that a site's routine makes when the page lacks the address: "", "http://",
// a host alone.
bool NamesAFile(TextView address);

// SafeName for a file that must have a name and keep its ending: "CON.jpg" becomes "_CON.jpg" and
// "???.png" "_.png". Behind an ending that is none of a picture or video comes ".jpg", for kVideo
// ".mp4"; kTextsToo lets ".css" and ".js" through.
enum class Endings { kPicture, kVideo, kTextsToo };
Text MediaFileName(TextView name, Endings endings = Endings::kPicture);
bool IsVideoName(TextView name);
// The ending that a video's address tells of, else ".mp4".
Text GetVideoExtension(TextView address);

}  // namespace vantorel

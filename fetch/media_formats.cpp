// Where the formats of pictures and videos end. Only lengths and markers are read, and none of
// them is trusted.
#include <algorithm>
#include <bit>
#include <cstdlib>
#include <optional>

#include "fetch/media.h"

namespace vantorel {
namespace {

using namespace std::string_view_literals;
using Raw = std::string_view;

// Numbers with the highest or the lowest byte first. Bytes beyond the end count as zeros.
uint64_t Big(Raw raw, uint64_t at, int size) {
  uint64_t number = 0;
  for (int i = 0; i < size; ++i)
    number = number << 8 | (at + i < raw.size() ? uint8_t(raw[at + i]) : 0);
  return number;
}
uint64_t Little(Raw raw, uint64_t at, int size) {
  uint64_t number = 0;
  for (int i = size - 1; i >= 0; --i) number = number << 8 | Big(raw, at + i, 1);
  return number;
}

bool Has(Raw raw, uint64_t at, Raw what) {
  return at <= raw.size() && raw.substr(at).starts_with(what);
}
bool HasOneOf(Raw raw, uint64_t at, std::initializer_list<Raw> all) {
  return std::ranges::any_of(all, [&](Raw what) { return Has(raw, at, what); });
}

// Segments are jumped over, so the end marker of a thumbnail inside one is never seen.
bool IsWholeJpeg(Raw raw) {
  constexpr uint8_t kFirstRestart = 0xD0, kStart = 0xD8, kEnd = 0xD9, kScan = 0xDA;
  bool hasScan = false;
  for (size_t at = 2; (at = raw.find('\xFF', at)) < raw.size() - 1;) {
    const uint8_t marker = raw[at + 1];
    if (marker == kEnd) return hasScan;
    if (marker == kStart) return false;  // another picture begins where this one broke off
    hasScan |= marker == kScan;
    const bool hasLength = marker >= 0xC0 && marker != 0xFF && (marker & 0xF8) != kFirstRestart;
    at += hasLength ? 2 + Big(raw, at + 2, 2) : 1;
  }
  return false;
}

bool IsWholePng(Raw raw) {
  constexpr size_t kFrame = 12;  // of a chunk: length, type and check sum
  bool hasPixels = false;
  for (uint64_t at = 8; at + kFrame <= raw.size(); at += kFrame + Big(raw, at, 4)) {
    if (Has(raw, at + 4, "IEND")) return hasPixels;
    hasPixels |= Has(raw, at + 4, "IDAT");
  }
  return false;
}

bool IsWholeGif(Raw raw) {
  const auto palette = [&](size_t flagsAt) -> size_t {
    const uint64_t flags = Big(raw, flagsAt, 1);
    return flags & 0x80 ? 6 << (flags & 7) : 0;
  };
  bool hasPixels = false;
  for (size_t at = 13 + palette(10); at < raw.size(); ++at) {
    switch (raw[at]) {
      case ';': return hasPixels;
      case '!': at += 2; break;  // an extension
      case ',':                  // a frame
        hasPixels = true;
        at += 11 + palette(at + 9);
        break;
      case '\0': continue;  // some programs pad between blocks
      default: return false;
    }
    while (const uint64_t size = Big(raw, at, 1)) at += 1 + size;
  }
  return false;
}

bool IsWholeRiff(Raw head, uint64_t size) {
  const uint64_t content = Little(head, 4, 4);
  return content > 12 && content + 8 <= size;
}

bool IsWholeBmp(Raw raw) {
  const uint64_t pixelsAt = Little(raw, 10, 4), header = Little(raw, 14, 4);
  if (header < 12 || header > 124 || pixelsAt < 14 + header || pixelsAt >= raw.size()) return false;
  const bool isOld = header == 12;
  const uint64_t room = raw.size() - pixelsAt, packing = isOld ? 0 : Little(raw, 30, 4);
  if (packing != 0 && packing != 3 && packing != 6) return Little(raw, 34, 4) <= room;
  const uint64_t width = Little(raw, 18, isOld ? 2 : 4), bits = Little(raw, isOld ? 24 : 28, 2);
  const uint64_t height = isOld ? Little(raw, 20, 2) : std::llabs(int32_t(Little(raw, 22, 4)));
  const uint64_t row = (width * bits + 31) / 32 * 4;
  return row > 0 && height > 0 && height <= room / row;
}

// A TIFF file has no end marker: every page's directory, values and strips or tiles must lie in the
// file.
bool IsWholeTiff(Raw raw) {
  const auto number = raw[0] == 'M' ? Big : Little;
  constexpr int kSizeOfType[] = {0, 1, 1, 2, 4, 8, 1, 1, 2, 4, 8, 4, 8};
  constexpr uint64_t kEntry = 12, kStrips = 273, kStripSizes = 279, kTiles = 324, kTileSizes = 325;
  struct List {
    uint64_t at = 0, count = 0;
    int size = 0;
  };
  uint64_t looked = 0;  // directories may point at each other for ever
  for (uint64_t page = number(raw, 4, 4); page != 0 && looked < raw.size();) {
    const uint64_t end = page + 2 + kEntry * number(raw, page, 2);
    if (end + 4 > raw.size()) return false;
    List places, sizes;
    for (uint64_t at = page + 2; at < end; at += kEntry) {
      const uint64_t tag = number(raw, at, 2), type = number(raw, at + 2, 2);
      List list{at + 8, number(raw, at + 4, 4), type < 13 ? kSizeOfType[type] : 0};
      if (list.count * list.size > 4) list.at = number(raw, list.at, 4);
      if (list.at + list.count * list.size > raw.size()) return false;
      if (tag == kStrips || tag == kTiles) places = list;
      if (tag == kStripSizes || tag == kTileSizes) sizes = list;
    }
    if (places.count * places.size == 0 || sizes.count != places.count) return false;
    for (uint64_t i = 0; i < places.count; ++i) {
      const uint64_t place = number(raw, places.at + i * places.size, places.size);
      if (place + number(raw, sizes.at + i * sizes.size, sizes.size) > raw.size()) return false;
    }
    looked += end - page + places.count;
    page = number(raw, end, 4);
  }
  return looked > 0;
}

bool IsWholeIcon(Raw raw) {
  const uint64_t end = 6 + 16 * Little(raw, 4, 2);
  for (uint64_t at = 6; at < end; at += 16) {
    const uint64_t size = Little(raw, at + 8, 4), place = Little(raw, at + 12, 4);
    if (size == 0 || place < end || place + size > raw.size()) return false;
  }
  return end > 6;
}

// What stands behind the next `mark`; nothing when there is none.
Raw Behind(Raw raw, Raw mark) {
  const size_t at = raw.find(mark);
  return at == raw.npos ? Raw() : raw.substr(at + mark.size());
}

// Without the blanks, comments and declarations that may stand around a document's root.
Raw SkipAroundRoot(Raw xml) {
  for (;;) {
    xml.remove_prefix(std::min(xml.find_first_not_of(" \t\r\n\xEF\xBB\xBF\0"sv), xml.size()));
    if (xml.starts_with("<?")) {
      xml = Behind(xml, "?>");
    } else if (xml.starts_with("<!--")) {
      xml = Behind(xml, "-->");
    } else if (xml.starts_with("<!DOCTYPE svg")) {
      const bool hasEntities = Has(xml, xml.find_first_of("[>"), "[");
      xml = Behind(hasEntities ? Behind(xml, "]") : xml, ">");
    } else {
      return xml;
    }
  }
}

// The whole document is one <svg>; an error page may begin or end with its logo.
bool IsWholeSvg(Raw raw) {
  Raw rest = SkipAroundRoot(raw);
  if (!rest.starts_with("<svg") || rest.substr(0, rest.find('>')).find("xmlns") == rest.npos) {
    return false;
  }
  for (int depth = 0; !rest.empty(); rest = Behind(rest, "<")) {
    const bool opens = HasOneOf(rest, 0, {"svg ", "svg>", "svg\t", "svg\r", "svg\n"});
    if (!opens && !HasOneOf(rest, 0, {"/svg>", "/svg "})) continue;
    const size_t end = rest.find('>');
    if (end == rest.npos) return false;
    depth += !opens ? -1 : rest[end - 1] == '/' ? 0 : 1;
    rest.remove_prefix(end + 1);
    if (depth <= 0) return SkipAroundRoot(rest).empty();
  }
  return false;
}

// MP4, MOV, AVIF and HEIC files are rows of boxes, each with its length and type in front.
bool IsBox(Raw head) {
  return HasOneOf(head, 4,
                  {"ftyp", "styp", "moov", "mdat", "moof", "meta", "free", "skip", "wide", "sidx",
                   "mfra", "uuid", "pnot", "udta", "pdin", "emsg", "prft"});
}
bool IsBoxedPicture(Raw head) {
  return Has(head, 4, "ftyp") &&
         HasOneOf(head, 8,
                  {"avif", "avis", "heic", "heix", "heim", "heis", "hevc", "mif1", "msf1"});
}

// Boxes or tags that are looked at: more than hours of video have. A small packed reply may hold
// hundreds of millions of empty ones.
constexpr int kMostParts = 1 << 20;

enum class Boxes { kWhole, kCut, kUnknown };  // kUnknown: what is no box came before any content
Boxes WalkBoxes(uint64_t size, const ReadAt& read) {
  bool hasContent = false, hasIndex = false;
  uint64_t at = 0;
  for (int count = 0; size - at >= 8; ++count) {
    if (count == kMostParts) return Boxes::kCut;
    const std::string head = read(int64_t(at), 16);
    uint64_t length = Big(head, 0, 4);
    if (length == 0) length = size - at;
    if (length == 1) length = Big(head, 8, 8);
    const bool fits = length >= 8 && length <= size - at;
    if (!IsBox(head) && (!fits || hasContent)) return hasContent ? Boxes::kWhole : Boxes::kUnknown;
    if (!fits) return Boxes::kCut;
    if (!IsBox(head) && at + length == size) return Boxes::kUnknown;
    // A fragment's index announces more content.
    hasContent = Has(head, 4, "mdat") || (hasContent && !Has(head, 4, "moof"));
    hasIndex |= HasOneOf(head, 4, {"moov", "meta"});
    at += length;
  }
  return hasContent && (hasIndex || at == size) ? Boxes::kWhole : Boxes::kCut;
}

bool IsWholeFlv(Raw head, uint64_t size, const ReadAt& read) {
  constexpr uint64_t kFrame = 15, kSound = 8, kVideo = 9, kScript = 18;  // of a tag
  const uint64_t first = Big(head, 5, 4) + 4;
  uint64_t at = first;
  for (int count = 0; at < size && count < kMostParts; ++count) {
    const std::string tag = read(int64_t(at), 4);
    const uint64_t type = Big(tag, 0, 1) & 0x1F;
    if (type != kSound && type != kVideo && type != kScript) return true;
    at += kFrame + Big(tag, 1, 3);
  }
  return at == size && at > first;
}

// WebM and MKV: a header and one segment, each with a length whose first byte tells its width.
bool IsWholeMatroska(Raw head, uint64_t size) {
  uint64_t at = 0;
  for (int element = 0; element < 2; ++element) {
    const int width = std::countl_zero(uint8_t(Big(head, at + 4, 1))) + 1;
    if (width > 8) return false;
    const uint64_t all = (uint64_t{1} << 7 * width) - 1, length = Big(head, at + 4, width) & all;
    if (length == all) return true;  // a live recording states no length
    at += 4 + width + length;
  }
  return at <= size;
}

constexpr size_t kPacket = 188;  // of a transport stream

enum class Video { kNone, kBoxes, kFlv, kMatroska, kAvi, kFlash, kPackets, kWithoutEnd };
Video FormatOf(Raw head) {
  if (IsBox(head) && Big(head, 0, 1) < 0x20)
    return IsBoxedPicture(head) ? Video::kNone : Video::kBoxes;
  if (head.starts_with("FLV\x01")) return Video::kFlv;
  if (head.starts_with("\x1A\x45\xDF\xA3")) return Video::kMatroska;
  if (head.starts_with("RIFF") && Has(head, 8, "AVI ")) return Video::kAvi;
  if (head.starts_with("FWS")) return Video::kFlash;
  if (Has(head, 0, "G") && Has(head, kPacket, "G") && Has(head, 2 * kPacket, "G")) {
    return Video::kPackets;
  }
  // Packed Flash, WMV, MPEG, Ogg, RealMedia.
  return HasOneOf(head, 0, {"CWS", "ZWS", "\x30\x26\xB2\x75", "\0\0\x01\xBA"sv, "OggS", ".RMF"})
             ? Video::kWithoutEnd
             : Video::kNone;
}

// Nothing for bytes of no format that a few bytes tell; an SVG is text.
std::optional<bool> IsWholeImage(Raw raw) {
  if (raw.starts_with("\xFF\xD8\xFF")) return IsWholeJpeg(raw);
  if (raw.starts_with("\x89PNG\r\n\x1A\n")) return IsWholePng(raw);
  if (HasOneOf(raw, 0, {"GIF87a", "GIF89a"})) return IsWholeGif(raw);
  if (raw.starts_with("RIFF")) return Has(raw, 8, "WEBP") && IsWholeRiff(raw, raw.size());
  if (raw.starts_with("BM")) return IsWholeBmp(raw);
  if (HasOneOf(raw, 0, {"II*\0"sv, "MM\0*"sv})) return IsWholeTiff(raw);
  if (IsBoxedPicture(raw)) {
    const auto read = [&](int64_t at, size_t size) { return std::string(raw.substr(at, size)); };
    return WalkBoxes(raw.size(), read) == Boxes::kWhole;
  }
  if (raw.starts_with("\0\0\x01\0"sv)) return IsWholeIcon(raw);
  return {};
}

}  // namespace

bool IsWholePicture(const Bytes& body) {
  return IsWholeImage(body.raw()).value_or(IsWholeSvg(body.raw()));
}

bool IsCutPicture(const Bytes& body) { return !IsWholeImage(body.raw()).value_or(true); }

bool IsSvgPicture(const Bytes& body) { return IsWholeSvg(body.raw()); }

Text EndingOfPicture(const Bytes& body) {
  const Raw raw = body.raw();
  if (raw.starts_with("\x89PNG")) return ".png";
  if (raw.starts_with("GIF")) return ".gif";
  if (raw.starts_with("RIFF")) return ".webp";
  if (IsBoxedPicture(raw)) return Has(raw, 8, "avi") ? ".avif" : ".heic";
  return ".jpg";
}

bool BeginsAsVideo(std::string_view head) { return FormatOf(head) != Video::kNone; }

bool IsWholeVideo(int64_t size, const ReadAt& read) {
  const std::string head = read(0, kVideoHead);
  switch (FormatOf(head)) {
    case Video::kNone: break;
    case Video::kBoxes: return WalkBoxes(size, read) != Boxes::kCut;
    case Video::kFlv: return IsWholeFlv(head, size, read);
    case Video::kMatroska: return IsWholeMatroska(head, size);
    case Video::kAvi: return IsWholeRiff(head, size);
    case Video::kFlash: return size > 8 && int64_t(Little(head, 4, 4)) <= size;
    case Video::kPackets: return size % kPacket == 0;
    case Video::kWithoutEnd: return true;
  }
  return false;
}

}  // namespace vantorel

// Yupoo's addresses, and what its pages say. Pure functions for any thread.
#pragma once

#include <optional>

#include "toolkit/text.h"

namespace vantorel {

inline constexpr TextView YUPOO_DOMAIN = ".yupoo.com";
inline constexpr TextView kYupooNoOwner = "又拍相册";

// What the user typed as the address that is read: a user's home page becomes the list of all his
// albums, and the page number goes.
Text YupooListAddress(TextView typed);
// The same place on the current host, for a user's address on the old one.
std::optional<Text> YupooMovedAddress(const Text& address);
bool IsSingleYupooAlbum(TextView address);
Text YupooPageAddress(const Text& address, int64_t page);

// Of a list or an album. 1 without a pager; 0 when the pager names no number.
int64_t YupooPageCount(TextView page);
// A user's list or album, also one without entries.
bool IsYupooPage(const Text& page);
Text YupooOwnerName(TextView page);

struct YupooAlbum {
  Text title, count, address;
};
std::vector<YupooAlbum> YupooAlbumsOn(TextView listPage, TextView listAddress);
YupooAlbum YupooAlbumOf(TextView albumPage, TextView address);
std::optional<Text> YupooDescription(TextView albumPage);

struct YupooPhoto {
  Text name;     // without an ending
  Text address;  // of the picture in full size; that of a video is its poster
  Text video;    // an address, or empty
};
std::vector<YupooPhoto> YupooPhotosOn(TextView albumPage, int64_t pageNumber);

}  // namespace vantorel

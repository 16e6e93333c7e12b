// What the QQ album window asks of QQ空间: the login, a user's albums, an album's photos. For
// workers. The addresses that are made here carry the login, so none is ever logged or shown.
#pragma once

#include <optional>

#include "albums/album_window.h"

namespace vantorel {

inline const Text kQqSpaceHost = "user.qzone.qq.com";
inline constexpr int kQqPhotosPerPage = 24;

// A visit to one user's space. Its cookies are in the program's store.
struct QqVisit {
  Text owner;        // whose space it is
  Text loginNumber;  // empty when the site names none
  Text gtk;          // proves to the site that the request comes from who holds the cookie

  Text visitor() const { return loginNumber.empty() ? owner : loginNumber; }
};

// The `g_tk` of a cookie's value.
Text QqGtkHash(TextView key);

// The login window shows where it is needed. Nothing when the user did not log in.
std::optional<QqVisit> LogInToQq(const Text& owner);

struct QqAlbums {
  std::vector<Album> albums;
  Trouble trouble = Trouble::kNone;  // why there are none, or some are missing
  int64_t sent = 0, count = 0;       // entries that came, also without a cover; the site's total
};
QqAlbums ReadQqAlbums(const QqVisit& visit);

struct QqPhoto {
  Text address, original;
  Text name, uploaded, description;
};
// All of an album's photos, from the old list that only some albums have; else none.
std::vector<QqPhoto> ReadQqPhotoList(const QqVisit& visit, const Text& albumId, int64_t count);

// The drawing of a lock, which comes in place of a photo that isn't open to the visitor.
bool IsLockedQqPhoto(const Bytes& picture);

struct QqPhotoPage {
  std::vector<QqPhoto> photos;
  bool isFull = false;           // another may follow, whatever the list of albums counts
  std::optional<int64_t> count;  // of the album's photos, where the page names it
  Page reply;                    // its address carries the login
};
QqPhotoPage ReadQqPhotoPage(const QqVisit& visit, const Text& albumId, int64_t number);  // from 1

}  // namespace vantorel

#include "fetch/video_saver.h"

#include "fetch/media.h"
#include "platform/disk.h"
#include "platform/web_requests.h"

namespace vantorel {

SavedPicture SaveVideo(const VideoToSave& video, FileClaims& claims) {
  const Text wanted = video.folder + MediaFileName(video.fileName);
  const Text path = claims.Claim(wanted, video.address);
  if (video.earlierFiles == EarlierFiles::kOwn && FileExists(path)) {
    return {SavedPicture::kAlreadyThere, video.address, path};
  }
  const HttpReply reply = Fetch((video.request ? video.request : PlainReadRequest)(video.address));
  if (!reply.ok() || !IsWholePicture(reply.body)) {
    return {.address = video.address, .trouble = Trouble::kMissing};
  }
  const StoredFile file = claims.Store(wanted, video.address, reply.body, video.earlierFiles);
  if (file.path.empty()) return {.address = video.address, .trouble = Trouble::kCannotWrite};
  return {file.isNew ? SavedPicture::kSaved : SavedPicture::kAlreadyThere, video.address,
          file.path};
}

}  // namespace vantorel

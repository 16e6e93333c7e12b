// The user's watermarks: a line of text and a mark picture, as the watermark settings
// describe them. The settings are read for every picture, so a change holds from the next
// one on. Any thread; many pictures may be worked on at once.
//
// Whether a picture gets a mark at all is for the caller to decide. The result replaces the
// picture as JPEG data under the same name. A picture stays as it was when it is smaller
// than the settings ask for, can't be decoded, or the set quality is not within 1 to 100.
#pragma once

#include "toolkit/text.h"

namespace vantorel {

// The middle text stands between the two fixed texts, unless the settings leave it out: a
// title, a number or a folder's path, of which the last name is written.
void AddTextWatermark(TextView path, TextView middle);
void AddPictureWatermark(TextView path);

// For WeChat albums: there the mark is placed by its file's own width.
void AddTextWatermarkForWechatAlbum(TextView path, TextView middle);
void AddPictureWatermarkForWechatAlbum(TextView path);

}  // namespace vantorel

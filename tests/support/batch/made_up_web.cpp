#include "tests/support/batch/made_up_web.h"

#include <algorithm>

#include "platform/picture.h"
#include "toolkit/encoding.h"
#include "toolkit/search.h"

namespace vantorel {
namespace {

constexpr TextView kSource = "\xFF\xD9 from ";  // behind the end of a JPEG, where nobody looks

bool IsMedia(TextView url) {
  const Text path = UpTo(url, "?");
  constexpr TextView kEndings[] = {".jpg", ".jpeg", ".png", ".gif", ".webp", ".bmp", ".mp4"};
  return std::ranges::any_of(
      kEndings, [&](TextView ending) { return EndsWith(path, ending, Letters::kAnyCase); });
}

}  // namespace

MadeUpWeb::MadeUpWeb() {
  AnswerHttpWith([this](const HttpRequest& request) { return Answer(request); });
}

MadeUpWeb::~MadeUpWeb() { AnswerHttpWith({}); }

void MadeUpWeb::On(TextView url, HttpReply reply) {
  std::lock_guard lock(mutex_);
  replies_[Text(url)].push_back(std::move(reply));
}

void MadeUpWeb::AnswerFirstWith(Detour detour) {
  std::lock_guard lock(mutex_);
  detour_ = std::move(detour);
}

std::vector<Text> MadeUpWeb::requests() const {
  std::lock_guard lock(mutex_);
  return requests_;
}

std::vector<Text> MadeUpWeb::unknown() const {
  std::lock_guard lock(mutex_);
  return unknown_;
}

HttpReply MadeUpWeb::Answer(const HttpRequest& request) {
  std::unique_lock lock(mutex_);
  requests_.push_back(request.url);
  if (const Detour detour = detour_) {
    lock.unlock();
    if (std::optional<HttpReply> reply = detour(request)) return *reply;
    lock.lock();
  }
  if (const auto found = replies_.find(request.url); found != replies_.end()) {
    std::vector<HttpReply>& replies = found->second;
    HttpReply reply = replies.front();
    if (replies.size() > 1) replies.erase(replies.begin());
    return reply;
  }
  if (IsMedia(request.url)) return PictureReply(request.url);
  unknown_.push_back(request.url);
  return PageReply("", 404);
}

HttpReply PageReply(TextView page, int status) {
  return {.status = status, .complete = true, .body = GbkToUtf8(page)};
}

HttpReply PictureReply(TextView url, int width, int height) {
  Bytes picture = EncodeJpeg(Canvas(width, height).picture(), {.quality = 90});
  picture.Append(BytesOfText(Text(kSource) + url));
  return {.status = 200, .complete = true, .body = std::move(picture)};
}

Text SourceOf(const Bytes& media) {
  const size_t at = media.raw().rfind(kSource);
  return at == std::string_view::npos ? Text() : Text(media.raw().substr(at + kSource.size()));
}

}  // namespace vantorel

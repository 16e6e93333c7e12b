/*
 * Answers the requests of the program and of its embedded browser from a list of pages. Answer
 * asks the detour first, then looks for the page whose wish fits and spells out most, and falls
 * back to a made-up picture or a 404. The list, the callbacks and the records are shared under one
 * mutex, which is let go before a callback of the test runs. Pictures carry their address behind
 * their last byte, where SourceOf finds it again.
 */
#include "tests/support/batch/made_up_web.h"

#include <algorithm>

#include "fetch/media.h"
#include "platform/picture.h"
#include "tests/support/browser_fence.h"
#include "tests/support/likeness.h"
#include "toolkit/encoding.h"
#include "toolkit/search.h"
#include "toolkit/web_text.h"

namespace vantorel {
namespace {

constexpr TextView kSource = "\xFF\xD9 from ";  // behind the end of a JPEG, where nobody looks

// The least that is a whole MP4 file; its last box reaches to the end.
constexpr char kVideo[] =
    "\0\0\0\x10"
    "ftypisom\0\0\0\0"
    "\0\0\0\x08moov"
    "\0\0\0\0mdat";

bool IsMedia(TextView url) {
  // What follows "?" does not count: "1.jpg?v=2" is a picture, "show?f=1.jpg" is not.
  const Text path = UpTo(url, "?");
  constexpr TextView kEndings[] = {".jpg", ".jpeg", ".png", ".gif", ".webp", ".bmp", ".mp4"};
  return std::ranges::any_of(
      kEndings, [&](TextView ending) { return EndsWith(path, ending, Letters::kAnyCase); });
}

Text BodyOf(const HttpRequest& request) {
  // Either encoding ends up as GBK text, so a wish needs to be written just once.
  return IsUtf8(request.body) ? Utf8BytesToGbkText(request.body) : TextOfBytes(request.body);
}

bool Meets(const HttpRequest& request, const MadeUpWeb::Wanted& wanted) {
  // A reply is borrowed for its way of looking up headers; nothing is sent. A header that is
  // missing or empty meets only a wish without a value, which is how "Cookie:" demands none.
  const HttpReply sent{.headers = Join(request.headers, "\r\n")};
  const auto isSent = [&](const Text& line) {
    const Text value = sent.Header(HeaderName(line));
    return value.empty() ? HeaderValue(line).empty() : Fits(value, HeaderValue(line));
  };
  return Fits(request.method, wanted.method) && Fits(BodyOf(request), wanted.body) &&
         std::ranges::all_of(wanted.headers, isSent);
}

size_t SpeltOut(const MadeUpWeb::Wanted& wanted) {
  return Remove(wanted.url + wanted.method + Join(wanted.headers, "") + wanted.body, "*").size();
}

Text InFull(const HttpRequest& request) {
  return request.method + " " + request.url + " | " + Join(request.headers, " | ") + " | " +
         BodyOf(request);
}

}  // namespace

MadeUpWeb::MadeUpWeb() {
  AnswerHttpWith([this](const HttpRequest& request) { return Answer(request, true); });
  // The browser asks for the scripts, styles and icons of a page; tests need not have those. It
  // asks over https first.
  AnswerBrowserWith([this](const HttpRequest& request, bool isPage) {
    return IsOfPlainSite(request.url) ? HttpReply() : Answer(request, isPage);
  });
}

MadeUpWeb::~MadeUpWeb() {
  // Both answerers hold a pointer to this object and must be gone before it is.
  AnswerHttpWith({});
  AnswerBrowserWith({});
}

void MadeUpWeb::On(const Wanted& wanted, HttpAnswerer reply) {
  std::lock_guard lock(mutex_);
  // Only a wish that is equal in all its parts gets a further reply. Another one becomes a new
  // page, and its place in the list is the number that a spoiler sees.
  auto page = std::ranges::find(pages_, wanted, &Page::wanted);
  if (page == pages_.end()) page = pages_.insert(page, {wanted});
  page->replies.push_back(std::move(reply));
}

void MadeUpWeb::On(TextView url, HttpReply reply) {
  On(Wanted{url}, [reply = std::move(reply)](const HttpRequest&) { return reply; });
}

void MadeUpWeb::AnswerFirstWith(Detour detour) {
  std::lock_guard lock(mutex_);
  detour_ = std::move(detour);
}

void MadeUpWeb::SpoilWith(Spoiler spoiler) {
  std::lock_guard lock(mutex_);
  spoiler_ = std::move(spoiler);
}

std::vector<Text> MadeUpWeb::requests() const {
  std::lock_guard lock(mutex_);
  return requests_;
}

std::vector<Text> MadeUpWeb::unknown() const {
  std::lock_guard lock(mutex_);
  return unknown_;
}

bool MadeUpWeb::IsOfPlainSite(const Text& url) {
  std::lock_guard lock(mutex_);
  const auto isKnown = [&](const Text& address) {
    return std::ranges::any_of(pages_,
                               [&](const Page& page) { return Fits(address, page.wanted.url); });
  };
  return StartsWith(url, "https:") && !isKnown(url) && isKnown("http:" + After(url, "https:"));
}

HttpReply MadeUpWeb::Answer(const HttpRequest& request, bool mustBeKnown) {
  std::unique_lock lock(mutex_);
  requests_.push_back(request.url);
  if (const Detour detour = detour_) {
    // A detour may call this object again, and the mutex can't be locked twice by one thread.
    lock.unlock();
    if (std::optional<HttpReply> reply = detour(request)) return *reply;
    lock.lock();
  }
  Page* best = nullptr;
  bool addressKnown = false;
  for (Page& page : pages_) {
    if (!Fits(request.url, page.wanted.url)) continue;
    addressKnown = true;
    if (!Meets(request, page.wanted)) continue;
    // Of two that spell out as much, the one given first stays.
    if (!best || SpeltOut(page.wanted) > SpeltOut(best->wanted)) best = &page;
  }
  if (best) {
    // Copied before the list is shortened. From the unlock on, best must not be used, because On
    // may move the pages in memory.
    const HttpAnswerer reply = best->replies.front();
    if (best->replies.size() > 1) best->replies.erase(best->replies.begin());
    const Spoiler spoiler = spoiler_;
    const size_t number = best - pages_.data();
    lock.unlock();
    return spoiler ? spoiler(number, request.url, reply(request)) : reply(request);
  }
  if (!addressKnown && IsMedia(request.url)) return PictureReply(request.url);
  // When an address has a page but the request does not meet its demands, the whole request is
  // noted, to show what differed. That holds for picture addresses too.
  if (mustBeKnown) unknown_.push_back(addressKnown ? InFull(request) : request.url);
  return PageReply("", 404);
}

HttpReply PageReply(TextView page, int status) {
  return {.status = status, .complete = true, .body = GbkToUtf8(page)};
}

HttpReply PictureReply(TextView url, int width, int height) {
  Bytes picture = IsVideoName(UpTo(url, "?"))
                      ? Bytes(kVideo, sizeof kVideo - 1)
                      : EncodeJpeg(Canvas(width, height).picture(), {.quality = 90});
  picture.Append(BytesOfText(Text(kSource) + url));
  return {.status = 200, .complete = true, .body = std::move(picture)};
}

Text SourceOf(const Bytes& media) {
  const size_t at = media.raw().rfind(kSource);
  return at == std::string_view::npos ? Text() : Text(media.raw().substr(at + kSource.size()));
}

}  // namespace vantorel

#include "fetch/page_reader.h"

#include <algorithm>

#include "fetch/second_try.h"
#include "platform/server_patience.h"
#include "platform/web_requests.h"
#include "platform/worker.h"
#include "toolkit/encoding.h"
#include "toolkit/gzip.h"
#include "toolkit/search.h"

namespace vantorel {
namespace {

using namespace std::chrono_literals;

constexpr std::chrono::milliseconds kFirstPause = 500ms, kLongestPause = 4s;
constexpr int kTriesAtCheck = 3;  // it may only be for visitors without the cookie that it sets

// Without a Content-Length, only the page's text shows that the connection broke off midway.
bool BreaksOff(TextView page) {
  return ContainsAny(page, {"<body>", "<body "}) && !ContainsAny(page, {"</body", "</html"});
}

HttpReply Ask(TextView url, const Reading& how) {
  Text headers = how.headers, cookies = how.cookies.value_or(Text());
  HttpReply reply;
  const WebOptions options{.method = how.form ? WebOptions::kPost : WebOptions::kGet,
                           .form = how.form.value_or(Text()),
                           .cookies = how.cookies ? &cookies : nullptr,
                           .headers = &headers,
                           .replyOut = &reply,
                           .sentOut = how.sentOut};
  switch (how.via) {
    case Via::kSession: return Fetch(g_httpSession.Request(url, how.form));
    case Via::kPlainRead:
      if (headers.empty() && !how.form && !how.cookies) return Fetch(PlainReadRequest(url));
      [[fallthrough]];
    case Via::kWebRequest: reply.body = WebRequestBytes(url, options); break;
    case Via::kWebRequestText: reply.body = BytesOfText(WebRequestText(url, options)); break;
    case Via::kWinHttp: reply.body = WinHttpRequestBytes(url, options); break;
  }
  return reply;
}

bool Holds(const Page& page, TextView marker) {
  return !page.text.empty() && Contains(page.text, marker);
}

Page ReadNow(TextView url, const Reading& how) {
  const HttpReply reply = Ask(url, how);
  Page page{.trouble = TroubleOf(reply), .url = reply.url};
  // Status 429 asks for a pause.
  page.isRefused = page.trouble == Trouble::kLoginNeeded && reply.status != 429;
  const Encoding encoding = how.via == Via::kWebRequestText ? Encoding::kGbk : how.encoding;
  if (page.failed()) return page;
  page.text = ConvertPage(reply.body, encoding);
  if (reply.unmeasured && BreaksOff(page.text))
    return {.trouble = Trouble::kNoConnection, .url = reply.url};
  if (page.text.empty() && !reply.body.empty()) page.trouble = Trouble::kNotRecognised;
  return page;
}

}  // namespace

Text ConvertPage(const Bytes& body, Encoding encoding) {
  const Bytes unpacked = GzipCodec::Decompress(body);
  const bool isUtf8 =
      encoding == Encoding::kUtf8 || (encoding == Encoding::kDetected && IsUtf8(unpacked));
  return isUtf8 ? Utf8BytesToGbkText(unpacked) : TextOfBytes(unpacked);
}

Page ReadOnce(TextView url, const Reading& how) {
  const auto read = [&](bool) { return ReadNow(url, how); };
  const auto isLost = [](const Page& page) { return page.trouble == Trouble::kNoConnection; };
  return DocumentsAreReadTwice::isOn() ? ReadTwice(read, isLost) : read(false);
}

Text ReadPlain(TextView url, Encoding encoding) {
  return ReadOnce(url, {.encoding = encoding}).text;
}

Page ReadUntil(TextView marker, TextView url, const Reading& how) {
  Page page = ReadUntil(
      marker, [&] { return ReadOnce(url, how); }, how.tries);
  if (!page.failed() || !how.plainAtLast || WindingDown()) return page;
  Page plain = ReadOnce(url, {.encoding = how.encoding});
  return Holds(plain, marker) ? plain : page;
}

Page ReadUntil(TextView marker, const std::function<Page()>& read, int tries) {
  return ReadUntilAny({marker}, read, tries);
}

Page ReadUntilAny(std::initializer_list<TextView> markers, const std::function<Page()>& read,
                  int tries) {
  const auto holdsOne = [&](const Text& page) {
    return std::ranges::any_of(markers, [&](TextView word) { return Contains(page, word); });
  };
  return ReadUntilKnown(holdsOne, read, tries);
}

Page ReadUntilKnown(const Sign& sign, const std::function<Page()>& read, int tries) {
  Page last;
  std::chrono::milliseconds pause = kFirstPause;
  for (int i = 1;; ++i) {
    Page page = read();
    if (sign.IsOn(page.text)) {
      AnswersWithin::GiveBack();
      return page;
    }
    const bool isAnswered = page.trouble == Trouble::kGone || page.isRefused ||
                            (i >= kTriesAtCheck && !page.failed() && IsLoginOrCheck(page));
    if (!page.text.empty() || last.text.empty()) last = std::move(page);
    const auto begin = std::chrono::steady_clock::now();
    if (isAnswered || i >= tries || AnswersWithin::IsUsedUp() || !PauseUnlessWindingDown(pause))
      break;
    AnswersWithin::Spend(std::chrono::steady_clock::now() - begin);
    pause = std::min(pause * 2, kLongestPause);
  }
  last.trouble = WhyNothingOn(last);
  return last;
}

}  // namespace vantorel

/*
 * Turns page bytes into text and repeats a read until the marker shows up, the tries run out or
 * the pause is refused.
 */
#include "batch/page_reader.h"

#include "batch/batch_stop.h"
#include "platform/web_requests.h"
#include "toolkit/encoding.h"
#include "toolkit/search.h"

namespace vantorel {

Text ConvertPage(const Bytes& body, Encoding encoding) {
  return encoding == Encoding::kUtf8 ? Utf8BytesToGbkText(body) : TextOfBytes(body);
}

Text ReadPlain(TextView url, Encoding encoding) { return ConvertPage(PlainRead(url), encoding); }

Text ReadUntil(TextView marker, const std::function<Text()>& read, int tries) {
  Text page;
  std::chrono::milliseconds pause(500);
  for (int i = 1;; ++i) {
    page = read();
    // The pause comes last in the test, so none follows a hit or the final try: five tries wait
    // 500, 1000, 2000 and 4000 ms.
    if (Contains(page, marker) || i >= tries || !PauseInBatch(pause)) return page;
    pause *= 2;
  }
}

}  // namespace vantorel

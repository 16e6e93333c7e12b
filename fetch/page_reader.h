// Reading a site's pages, for batches and tools alike. For workers. A body that is gzip is
// unpacked whatever its headers say.
//
//   const Page page = ReadUntil("</title>", url, {.encoding = Encoding::kGbk});
//   if (page.failed()) return Say(TroubleText(page.trouble));
#pragma once

#include <functional>
#include <optional>

#include "fetch/replies.h"
#include "toolkit/text.h"

namespace vantorel {

enum class Encoding {
  kUtf8,
  kGbk,
  kDetected,  // UTF-8 where the bytes can be nothing else, else GBK
};

// Which routine of platform/web_requests.h asks. Sites answer them differently.
enum class Via {
  kPlainRead,
  kSession,
  kWebRequest,      // WebRequestBytes
  kWebRequestText,  // takes the encoding that the server or the page names
  kWinHttp,
};

struct Reading {
  Encoding encoding = Encoding::kUtf8;
  Via via = Via::kPlainRead;
  Text headers;                 // lines joined by CR LF; with them a plain read is a kWebRequest
  std::optional<Text> form;     // makes it a POST, and a plain read a kWebRequest
  std::optional<Text> cookies;  // sent in place of the program's own; a kWebRequest too
  int tries = 5;                // of ReadUntil
  bool plainAtLast = false;     // ReadUntil: one plain read more when no try brought the marker
  Bytes* sentOut = nullptr;     // kWebRequestText: the body before it was converted
};

// Header lines for sites that answer only today's browsers, or only phones.
inline constexpr TextView kBrowserAgent =
    "User-Agent: Mozilla/5.0 (Windows NT 10.0; Win64; x64) AppleWebKit/537.36 (KHTML, like Gecko) "
    "Chrome/143.0.0.0 Safari/537.36";
inline constexpr TextView kPhoneAgent =
    "User-Agent: Mozilla/5.0 (iPhone; CPU iPhone OS 17_5 like Mac OS X) AppleWebKit/605.1.15 "
    "(KHTML, like Gecko) Version/17.5 Mobile/15E148 Safari/604.1";

// What a browser sends when a script of a page asks. Some sites answer nothing else.
inline constexpr TextView kScriptRequestHeaders =
    "User-Agent: Mozilla/5.0 (Windows NT 6.1; Win64; x64; rv:67.0) Gecko/20100101 Firefox/67.0\r\n"
    "Accept: application/json, text/plain, */*\r\n"
    "Accept-Language: zh-CN,zh;q=0.8,zh-TW;q=0.7,zh-HK;q=0.5,en-US;q=0.3,en;q=0.2\r\n"
    "Connection: keep-alive\r\n"
    "Pragma: no-cache\r\n"
    "Cache-Control: no-cache";

Text ConvertPage(const Bytes& body, Encoding encoding);

Page ReadOnce(TextView url, const Reading& how = {});  // a batch asks twice (second_try.h)
// The text of one plain read, for a document that the item can do without. Empty when nothing came.
Text ReadPlain(TextView url, Encoding encoding = Encoding::kUtf8);

// Reads until the page holds the marker word; with an empty marker, until any text comes. The
// pauses between the tries grow. Nothing is tried again for a page that is gone or refused, or
// once the worker is winding down. Without the marker it hands back the last page that came, as
// failed.
Page ReadUntil(TextView marker, TextView url, const Reading& how = {});
Page ReadUntil(TextView marker, const std::function<Page()>& read, int tries = 5);
// For sites with several layouts, each with a marker of its own.
Page ReadUntilAny(std::initializer_list<TextView> markers, const std::function<Page()>& read,
                  int tries = 5);
// The same until the reply bears the sign.
Page ReadUntilKnown(const Sign& sign, const std::function<Page()>& read, int tries = 5);

}  // namespace vantorel

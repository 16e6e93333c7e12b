// The request routines that downloaders and collectors call. They differ in what they
// send by default and in what they hand back; sites depend on these differences. Each
// keeps nothing between calls, never retries and never shows anything; a failure gives
// nothing. All may be called from any thread and leave with Stopped when the calling
// worker is asked to end.
#pragma once

#include <optional>

#include "platform/http.h"
#include "toolkit/text.h"

namespace vantorel {

// What a request may be asked for beside its address. Pointers are variables of the
// caller that are read and written, or only written; null: the caller has none.
struct WebOptions {
  enum Method { kGet, kPost, kHead, kPut, kOptions, kDelete, kTrace, kConnect };
  int method = kGet;
  Text form;  // body, unless `body` has one
  Bytes body;
  // Cookies to send. Passing the variable, even an empty one, keeps the program's cookie
  // store out of the request; it receives the merged cookies.
  Text* cookies = nullptr;
  Text* cookiesOut = nullptr;     // what the response set
  Text* headers = nullptr;        // lines joined by CR LF; receives the completed block
  Text* headersOut = nullptr;     // the raw response headers
  Text* locationOut = nullptr;    // WebRequestText only
  int* statusOut = nullptr;       // 0: there was no response
  HttpReply* replyOut = nullptr;  // all of the response but its body
  Bytes* sentOut = nullptr;       // WebRequestText only: the body before it was converted
  bool noRedirect = false;
  Text proxy;                        // host:port
  Text proxyUser, proxyPassword;     // WinHttpRequestBytes only
  int timeoutSeconds = 0;            // WinHttpRequestBytes only; 0: 15 s, -1: none
  bool mergeCookies = true;          // not WebRequestText, which always merges
  bool completeHeaders = true;       // not WebRequestText, which always completes
  bool normaliseHeaderNames = true;  // not WebRequestText, which never does
};

Bytes WebRequestBytes(TextView url, const WebOptions& options = {});
// Body as GBK text, converted from UTF-8 where the server or the page says that it is; follows
// 301 itself.
Text WebRequestText(TextView url, const WebOptions& options = {});
Bytes WinHttpRequestBytes(TextView url, const WebOptions& options = {});
// The request that WinHttpRequestBytes sends, for ReadAhead.
HttpRequest WinHttpRequest(TextView url, const WebOptions& options = {});
// WebRequestBytes with every default, the body taken as GBK text.
Text FetchUrlText(TextView url);
// A plain GET with the fixed old agent and no headers of the caller: the body, or nothing.
Bytes PlainRead(TextView url);
// The request that PlainRead sends, for ReadAhead.
HttpRequest PlainReadRequest(TextView url);

// The program's long-lived session; it sends the session's own agent.
class HttpSession {
 public:
  Bytes Get(TextView url) const;
  Bytes PostForm(TextView url, TextView form) const;
  // What these two send.
  HttpRequest Request(TextView url, const std::optional<Text>& form = {}) const;
};
inline const HttpSession g_httpSession;

}  // namespace vantorel

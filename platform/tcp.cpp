#include "platform/tcp.h"

#include "platform/curl_line.h"
#include "platform/system_proxy.h"

namespace vantorel {

bool SendTcp(TextView host, int port, const Bytes& message, std::chrono::milliseconds most) {
  const Text address = "http://" + Text(host) + ":" + NumberText(port);
  const CurlLine::Lease line = CurlLine::To(address);
  CURL* const easy = line->easy();
  curl_easy_setopt(easy, CURLOPT_URL, address.c_str());
  curl_easy_setopt(easy, CURLOPT_CONNECT_ONLY, 1L);
  curl_easy_setopt(easy, CURLOPT_PROXY, SystemProxy(address).c_str());
  curl_easy_setopt(easy, CURLOPT_HTTPPROXYTUNNEL, 1L);
  bool sent = false;
  line->Run({.whole = most}, [&] {
    // A new connection takes a short message whole.
    size_t taken = 0;
    sent = curl_easy_send(easy, message.data(), message.size(), &taken) == CURLE_OK &&
           taken == message.size();
  });
  return sent;
}

}  // namespace vantorel

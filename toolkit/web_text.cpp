#include "toolkit/web_text.h"

#include <algorithm>
#include <charconv>
#include <set>

#include "toolkit/search.h"

namespace vantorel {
namespace {

// Host and port as they stand in the address.
TextView Authority(TextView url) {
  TextView rest = url;
  constexpr TextView kPlain = "http://", kSecure = "https://";
  if (StartsWith(url, kSecure, Letters::kAnyCase)) {
    rest.remove_prefix(kSecure.size());
  } else if (const size_t at = Find(url, kPlain, 0, Letters::kAnyCase); at != kNotFound) {
    rest.remove_prefix(at + kPlain.size());
  }
  for (const TextView end : {"/", "?", "#"}) rest = rest.substr(0, Find(rest, end));
  return rest;
}

}  // namespace

Text GetUrlHost(TextView url, bool mainDomainOnly, bool keepPort) {
  Text host = LowerCase(Authority(url));
  if (mainDomainOnly) {
    const std::vector<Text> labels = Split(host, ".");
    if (labels.size() >= 2) host = labels[labels.size() - 2] + "." + labels.back();
  }
  return keepPort ? host : UpTo(host, ":");
}

int GetUrlPort(TextView url) {
  const int64_t port = IntegerOf(AfterLast(Authority(url), ":"));
  if (port > 0 && port <= 65535) return static_cast<int>(port);
  return StartsWith(url, "https", Letters::kAnyCase) ? 443 : 80;
}

Text GetUrlPath(TextView url) {
  const TextView authority = Authority(url);
  Text path = url.substr(authority.data() + authority.size() - url.data());
  if (!StartsWith(path, "/")) path.insert(0, "/");
  return path;
}

Text FileNameFromUrl(TextView url) {
  const Text address = Replace(url, "\\", "/");
  Text name = address;
  if (Contains(address, "/")) name = UpTo(Split(address, "/").back(), "?");
  return Contains(name, ".") ? name : name + ".jpg";
}

std::vector<Text> QuotedAddresses(TextView text) {
  std::vector<Text> addresses;
  size_t start = Find(text, "http");
  while (start != kNotFound) {
    const size_t end = Find(text, "\"", start);
    if (end == kNotFound) break;
    addresses.emplace_back(text.substr(start, end - start));
    start = Find(text, "http", end + 1);
  }
  return addresses;
}

Bytes PercentDecode(TextView text) {
  std::string bytes;
  for (size_t i = 0; i < text.size(); ++i) {
    uint8_t byte = 0;
    const char* digits = text.data() + i + 1;
    if (text[i] == '%' && i + 2 < text.size() &&
        std::from_chars(digits, digits + 2, byte, 16).ptr == digits + 2) {
      bytes += static_cast<char>(byte);
      i += 2;
    } else {
      bytes += text[i];
    }
  }
  return Bytes(std::move(bytes));
}

Text HeaderName(TextView line) { return Contains(line, ":") ? Trim(UpTo(line, ":")) : Text(); }

Text HeaderValue(TextView line) { return Trim(After(line, ":")); }

Text NormaliseHeaderNames(TextView headers) {
  std::vector<Text> lines;
  for (Text& line : Split(headers, "\r\n")) {
    const size_t nameEnd = Find(line, ":");
    if (nameEnd == kNotFound) continue;
    for (size_t i = 0; i < nameEnd; ++i) {
      const bool beginsWord = i == 0 || line[i - 1] == '-';
      if (beginsWord && line[i] >= 'a' && line[i] <= 'z') line[i] -= 'a' - 'A';
    }
    lines.push_back(std::move(line));
  }
  return Join(lines, "\r\n");
}

Text MergeCookies(Text& stored, Text& fresh) {
  stored = RemoveBlanks(stored);
  fresh = RemoveBlanks(fresh);
  std::vector<Text> items = Split(fresh, ";");
  std::set<Text> replaced;
  for (const Text& item : items) replaced.insert(CookieName(item));
  for (Text& item : Split(stored, ";")) {
    if (!replaced.contains(CookieName(item))) items.push_back(std::move(item));
  }
  std::erase_if(items, [](const Text& item) { return EndsWith(item, "=deleted"); });
  stored = RemoveDuplicateParts(Join(items, "; "), "; ");
  return stored;
}

Text CookieName(TextView item) { return Trim(UpTo(item, "=")); }

Text FindCookieValue(TextView cookies, TextView name) {
  for (const Text& item : Split(cookies, ";")) {
    if (Contains(item, "=") && SameText(CookieName(item), name)) return Trim(After(item, "="));
  }
  return {};
}

Text PickCookie(TextView cookies, TextView name, bool valueOnly) {
  Text value = FindCookieValue(cookies, name);
  if (!valueOnly && !value.empty()) value.insert(0, Text(name) + "=");
  return value;
}

Text UpToQuery(TextView address) { return UpTo(UpTo(address, "?"), "#"); }

Text FieldOf(TextView address, TextView name) {
  // Some shops have one page, and their fields behind its "#": "/#/item?id=7"
  for (const Text& part : {UpTo(address, "#"), After(address, "#")}) {
    for (const Text& field : Split(After(part, "?"), "&")) {
      if (SameText(UpTo(field, "="), name)) return After(field, "=");
    }
  }
  return {};
}

}  // namespace vantorel

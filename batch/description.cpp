/*
 * Finds the addresses in a description's HTML and swaps chosen ones without touching the text
 * between them. A page is usually tidied first, then DescriptionPage notes where each address
 * starts, and With copies the page piece by piece with the replacements put in. PageFile and
 * HtmlOfPageFile add and remove the encoding line of the stored form.
 */
#include "batch/description.h"

#include <algorithm>

#include "shell/options.h"
#include "toolkit/search.h"

namespace vantorel {
namespace {

constexpr TextView kEncodingLine = "<meta charset=\"gbk\">\r\n";

// Where the next address begins.
size_t FindAddress(TextView html, size_t from) {
  for (size_t at = Find(html, "http", from); at != kNotFound; at = Find(html, "http", at + 4)) {
    const TextView rest = html.substr(at + 4, 4);
    if (rest.starts_with("://") || rest == "s://") return at;
  }
  return kNotFound;
}

// The address at the front of a piece of the page. It ends with what encloses it: a quoted one may
// hold blanks and brackets.
Text AddressOf(TextView piece, char before) {
  Text address(piece);
  for (TextView end : {"\"", "<", ">", "&quot;"}) address = UpTo(address, end);
  if (before == '"') return address;
  if (before == '\'') return UpTo(address, "'");
  for (TextView end : {" ", "\t", "\r", "\n"}) address = UpTo(address, end);
  return before == '(' ? UpTo(address, ")") : address;
}

bool HoldsAny(TextView text, std::initializer_list<TextView> words) {
  return std::any_of(words.begin(), words.end(),
                     [&](TextView word) { return Contains(text, word, Letters::kAnyCase); });
}

}  // namespace

Text TidyDescription(TextView html) {
  struct Rewrite {
    TextView from, to;
  };
  static constexpr Rewrite kRewrites[] = {
      {"\\", ""},        {"'", "\""},    {"data-original=", "src="}, {" src  ", " "},
      {"  ", " "},       {"<p>", ""},    {"</p>", "<br>"},           {"https://", "http://"},
      {"\"//", "\"http://"},
  };
  Text tidy(html);
  for (const Rewrite& r : kRewrites) tidy = Replace(tidy, r.from, r.to, Letters::kAnyCase);
  return tidy;
}

bool IsPictureAddress(TextView address) {
  // Looks anywhere in the address, so "1.jpg?x=2" counts, and ".htm" rules out a page even on a
  // host with "img" in its name.
  return !HoldsAny(address, {".htm"}) &&
         HoldsAny(address, {".jpg", ".jpeg", ".png", ".gif", "img"});
}

bool IsUnwantedPicture(TextView address) {
  return (g_optSkipGif.on() && HoldsAny(address, {".gif"})) ||
         (g_optSkipPng.on() && HoldsAny(address, {".png"}));
}

DescriptionPage::DescriptionPage(Text html) : html_(std::move(html)) {
  for (size_t at = FindAddress(html_, 0); at != kNotFound;) {
    const size_t next = FindAddress(html_, at + 4);
    const TextView piece = TextView(html_).substr(at, next == kNotFound ? next : next - at);
    starts_.push_back(at);
    addresses_.push_back(AddressOf(piece, at == 0 ? '"' : html_[at - 1]));
    at = next;
  }
}

Text DescriptionPage::With(const std::vector<Text>& others) const {
  Text page;
  size_t done = 0;
  for (size_t i = 0; i < addresses_.size(); ++i) {
    // A list shorter than the addresses is allowed; the rest of the page stays as it is.
    if (i >= others.size() || others[i].empty()) continue;
    page.append(html_, done, starts_[i] - done);
    page += others[i];
    done = starts_[i] + addresses_[i].size();
  }
  page.append(html_, done);
  return page;
}

Text DescriptionPage::With(const std::map<Text, Text>& others) const {
  std::vector<Text> inOrder;
  for (const Text& address : addresses_) {
    const auto other = others.find(address);
    inOrder.push_back(other == others.end() ? Text() : other->second);
  }
  return With(inOrder);
}

Text PictureTag(TextView address) { return "<img src=\"" + Text(address) + "\">"; }

Text PageFile(TextView html) { return Text(kEncodingLine) + html; }

// Must cut off exactly what PageFile puts in front, line break included, hence the shared
// constant.
Text HtmlOfPageFile(TextView page) { return After(page, kEncodingLine); }

}  // namespace vantorel

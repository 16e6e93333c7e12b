#include "collectors/link_cuts.h"

#include <algorithm>

#include "toolkit/html.h"
#include "toolkit/json.h"
#include "toolkit/search.h"

namespace vantorel {
namespace {

bool IsDigit(char c) { return c >= '0' && c <= '9'; }
bool IsPartOfId(char c) {
  return IsDigit(c) || (c >= 'a' && c <= 'z') || (c >= 'A' && c <= 'Z') || c == '-' || c == '_';
}

Text DigitsAtFrontOf(TextView text) {
  return {text.begin(), std::ranges::find_if_not(text, IsDigit)};
}

}  // namespace

Links LinksOfIds(TextView front, const std::vector<Text>& ids, TextView back) {
  Links links;
  for (const Text& cut : ids) {
    const Text id = Trim(cut);
    if (!id.empty() && std::ranges::all_of(id, IsPartOfId)) links.push_back(front + id + back);
  }
  return links;
}

std::vector<Text> NumbersOfKey(TextView text, TextView key) {
  std::vector<Text> numbers;
  for (const Json& value : Json::AllBehind(text, "\"" + Text(key) + "\"")) {
    if (const Text digits = DigitsAtFrontOf(value.text()); !digits.empty())
      numbers.push_back(digits);
  }
  return numbers;
}

int CountOfKey(TextView text, TextView key) {
  return CountOf(Json::Behind(text, "\"" + Text(key) + "\"").text());
}

std::vector<Text> NumbersAfter(TextView page, TextView marker) {
  std::vector<Text> numbers = Pieces(page, marker);
  for (Text& piece : numbers) piece = DigitsAtFrontOf(piece);
  return numbers;
}

int CountOf(TextView text) { return int(std::clamp<int64_t>(IntegerOf(text), 0, 10'000'000)); }

Text ElementText(TextView html, TextView name) {
  const Text page = RemoveElements(html, "<style", "</style>");  // it may hold ".page-info>b{…}"
  for (const TextView end : {"\\\">", "\">", "\\>", ">"}) {
    const Text marker = Text(name) + end;
    if (Contains(page, marker)) return Piece(page, marker, "<");
  }
  return {};
}

int PageTotal(TextView page, TextView name) {
  return std::max(CountOf(After(ElementText(page, name), "/")), 1);
}

}  // namespace vantorel

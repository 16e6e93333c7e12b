#include "toolkit/json.h"

#include <algorithm>
#include <cctype>
#include <nlohmann/json.hpp>

#include "toolkit/encoding.h"
#include "toolkit/search.h"

namespace vantorel {
namespace {

using Node = nlohmann::ordered_json;

constexpr int kDeepestNesting = 200;
constexpr TextView kWhiteSpace = " \t\r\n";

bool IsOneOf(char c, TextView characters) { return characters.find(c) != TextView::npos; }

void SkipWhiteSpace(TextView& text) {
  for (;;) {
    text.remove_prefix(std::min(text.find_first_not_of(kWhiteSpace), text.size()));
    if (!text.starts_with("//") && !text.starts_with("/*")) return;
    const TextView end = text[1] == '/' ? "\n" : "*/";
    const size_t at = text.find(end, 2);
    text.remove_prefix(at == TextView::npos ? text.size() : at + end.size());
  }
}

// Whole, because the second byte of a character may be "\", "]" or "}".
TextView TakeWholeCharacter(TextView& text) {
  const TextView before = text;
  if (static_cast<uint8_t>(text.front()) < 0x80) {
    text.remove_prefix(1);
  } else {
    TakeCharacter(text);
  }
  return before.substr(0, before.size() - text.size());
}

bool BeginsWithHexDigits(TextView text, size_t count) {
  return text.size() >= count && std::all_of(text.begin(), text.begin() + count,
                                             [](uint8_t c) { return std::isxdigit(c); });
}

// What follows a backslash. False where that backslash means nothing, as in "\'".
bool CopyEscape(TextView& text, Text& strict) {
  const char letter = text.front();
  const size_t digits = letter == 'u' ? 4 : letter == 'x' ? 2 : 0;
  if (digits == 0 ? !IsOneOf(letter, "bfnrt") : !BeginsWithHexDigits(text.substr(1), digits)) {
    return false;
  }
  const Text code = LowerCase(text.substr(1, digits));
  text.remove_prefix(1 + digits);
  if (digits == 0) {
    strict += {'\\', letter};
  } else if (digits == 4 && code >= "d800" && code <= "dfff") {
    // GBK has no emoji, and the parser refuses the half of one that a shortened title ends in.
    if (code < "dc00") strict += '?';
  } else {
    strict += "\\u" + PadLeftWithZeros(code, 4);
  }
  return true;
}

void AppendToString(TextView character, Text& strict) {
  const auto first = static_cast<uint8_t>(character.front());
  if (first < ' ' || first == '"' || first == '\\') {
    constexpr char kDigits[] = "0123456789abcdef";
    strict += {'\\', 'u', '0', '0', kDigits[first >> 4], kDigits[first & 15]};
  } else {
    strict += character;
  }
}

bool CopyString(TextView& text, Text& strict) {
  const char quote = TakeWholeCharacter(text).front();
  strict += '"';
  while (!text.empty() && text.front() != quote) {
    TextView character = TakeWholeCharacter(text);
    if (character == "\\" && !text.empty()) {
      if (CopyEscape(text, strict)) continue;
      character = TakeWholeCharacter(text);
    }
    AppendToString(character, strict);
  }
  if (text.empty()) return false;
  text.remove_prefix(1);
  strict += '"';
  return true;
}

// A number or a key without quotes becomes a string: no digit of it is lost that way.
bool CopyWord(TextView& text, Text& strict, bool alone) {
  Text word;
  while (!text.empty() && !IsOneOf(text.front(), " \t\r\n,:;{}[]()<\"'")) {
    AppendToString(TakeWholeCharacter(text), word);
  }
  if (word.empty()) return false;
  const bool literal = IsOneOf(word.front(), "-0123456789") || word == "true" || word == "false";
  if (alone && !literal) return false;  // mere text, or the name of a variable
  strict += word == "null" || word == "undefined" ? "null" : "\"" + word + "\"";
  return true;
}

// The value that the text begins with, as strict JSON. Empty when it doesn't end.
Text StrictValue(TextView text) {
  Text strict;
  int depth = 0;
  do {
    SkipWhiteSpace(text);
    if (text.empty()) return {};
    const char c = text.front();
    if (IsOneOf(c, "{[]},:")) {
      if (IsOneOf(c, "{[") && ++depth > kDeepestNesting) return {};
      if (IsOneOf(c, "]}")) {
        --depth;
        if (strict.ends_with(',')) strict.pop_back();
      }
      strict += TakeWholeCharacter(text);
    } else if (!(IsOneOf(c, "\"'") ? CopyString(text, strict)
                                   : CopyWord(text, strict, depth == 0))) {
      return {};
    }
  } while (depth > 0);
  return strict;
}

Text GbkOf(const std::string& utf8) { return Utf8BytesToGbkText(Bytes(utf8)); }

bool HoldsSomething(const Node& node) {
  return node.is_string() ? !node.get_ref<const std::string&>().empty() : !node.empty();
}

const Node* FindIn(const Node& node, std::string_view key) {
  if (!node.is_structured()) return nullptr;
  for (auto child = node.begin(); child != node.end(); ++child) {
    if (node.is_object() && child.key() == key && HoldsSomething(*child)) return &*child;
    if (const Node* found = FindIn(*child, key)) return found;
  }
  return nullptr;
}

}  // namespace

struct JsonNodes {
  static const Node& Of(const Json& value) {
    static const Node kNull;
    return value.node_ ? *static_cast<const Node*>(value.node_.get()) : kNull;
  }
  static Json PartOf(const std::shared_ptr<const void>& whole, const Node* part) {
    Json value;
    if (part && !part->is_null() && !part->is_discarded()) value.node_ = {whole, part};
    return value;
  }
};

Json Json::Parse(TextView text, size_t from) {
  if (from >= text.size()) return {};
  const Bytes utf8 = GbkToUtf8(StrictValue(text.substr(from)));
  const auto root = std::make_shared<const Node>(Node::parse(utf8.raw(), nullptr, false));
  return JsonNodes::PartOf(root, root.get());
}

namespace {

std::vector<Json> ValuesBehind(TextView text, TextView marker, size_t most) {
  // A page that is cut short would otherwise be read to its end once for each marker.
  constexpr int kMostMisses = 100;
  std::vector<Json> values;
  size_t at = 0;
  for (int misses = 0; misses < kMostMisses && values.size() < most && !marker.empty();) {
    at = Find(text, marker, at);
    if (at == kNotFound) break;
    at += marker.size();
    const Json value = Json::Parse(text, text.find_first_not_of(" \t\r\n:=(", at));
    if (HoldsSomething(JsonNodes::Of(value))) {
      values.push_back(value);
    } else {
      ++misses;
    }
  }
  return values;
}

}  // namespace

Json Json::Behind(TextView text, TextView marker) {
  const std::vector<Json> values = ValuesBehind(text, marker, 1);
  return values.empty() ? Json() : values.front();
}

std::vector<Json> Json::AllBehind(TextView text, TextView marker) {
  return ValuesBehind(text, marker, text.size());
}

Json Json::OfReply(TextView reply) {
  return Parse(reply, std::min(vantorel::Find(reply, "{"), vantorel::Find(reply, "[")));
}

bool Json::IsList() const { return JsonNodes::Of(*this).is_array(); }
bool Json::IsObject() const { return JsonNodes::Of(*this).is_object(); }

Json Json::operator[](TextView key) const {
  const Node& node = JsonNodes::Of(*this);
  const auto found = node.find(std::string(GbkToUtf8(key).raw()));
  return found == node.end() ? Json() : JsonNodes::PartOf(node_, &*found);
}

Json Json::operator[](size_t index) const {
  const Node& node = JsonNodes::Of(*this);
  return IsList() && index < node.size() ? JsonNodes::PartOf(node_, &node[index]) : Json();
}

Json Json::At(TextView path) const {
  Json value = *this;
  for (const Text& step : Split(path, ".")) {
    const bool position = value.IsList() && NumberText(IntegerOf(step)) == step;
    value = position ? value[static_cast<size_t>(IntegerOf(step))] : value[step];
  }
  return value;
}

Json Json::Find(TextView key) const {
  return JsonNodes::PartOf(node_, FindIn(JsonNodes::Of(*this), GbkToUtf8(key).raw()));
}

Text Json::text() const {
  const Node& node = JsonNodes::Of(*this);
  return node.is_string() ? GbkOf(node.get_ref<const std::string&>()) : Text();
}

std::vector<Json> Json::items() const {
  std::vector<Json> items;
  if (!IsList() && !IsObject()) return items;
  for (const Node& child : JsonNodes::Of(*this)) items.push_back(JsonNodes::PartOf(node_, &child));
  return items;
}

std::vector<std::pair<Text, Json>> Json::members() const {
  std::vector<std::pair<Text, Json>> members;
  if (!IsObject()) return members;
  for (const auto& member : JsonNodes::Of(*this).items()) {
    members.emplace_back(GbkOf(member.key()), JsonNodes::PartOf(node_, &member.value()));
  }
  return members;
}

std::vector<Text> Json::texts(TextView path) const {
  std::vector<Text> texts;
  for (const Json& item : items()) {
    if (Text text = item.At(path).text(); !text.empty()) texts.push_back(std::move(text));
  }
  return texts;
}

}  // namespace vantorel

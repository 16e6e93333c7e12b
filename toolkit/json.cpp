#include "toolkit/json.h"

#include <algorithm>
#include <cctype>
#include <map>
#include <nlohmann/json.hpp>

#include "toolkit/encoding.h"
#include "toolkit/proportion.h"
#include "toolkit/search.h"

namespace vantorel {
namespace {

constexpr int kDeepestNesting = 200;
constexpr TextView kWhiteSpace = " \t\r\n";

bool IsOneOf(char c, TextView characters) { return characters.find(c) != TextView::npos; }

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

// Of a character that takes two "\uXXXX": the first begins with "d8" to "db", the second with "dc"
// to "df".
bool IsHalf(TextView code, TextView first) {
  return code.size() == 4 && code[0] == 'd' && code[1] >= first[1] && code[1] < first[1] + 4;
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
  } else if (IsHalf(code, "d8")) {
    // The parser refuses the half of an emoji that a shortened title ends in.
    const Text other = LowerCase(text.substr(0, 6));
    if (!other.starts_with("\\u") || !BeginsWithHexDigits(other.substr(2), 4) ||
        !IsHalf(other.substr(2), "dc")) {
      return true;
    }
    strict += "\\u" + code + other;
    text.remove_prefix(other.size());
  } else if (!IsHalf(code, "dc")) {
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
  // No quote follows a word. Within a string, as in "{\"id\":5}", all up to its end would be read.
  if (word.empty() || (!text.empty() && IsOneOf(text.front(), "\"'"))) return false;
  const bool literal = IsOneOf(word.front(), "-0123456789") || word == "true" || word == "false";
  if (alone && !literal) return false;  // mere text, or the name of a variable
  strict += word == "null" || word == "undefined" ? "null" : "\"" + word + "\"";
  return true;
}

// Takes the value that the text begins with, as strict JSON. Empty when it doesn't end.
Text TakeStrictValue(TextView& text) {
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

// The parser's own tree either loses the order of the keys or compares each key with all others.
struct Node {
  enum Kind { kNull, kString, kList, kObject } kind = kNull;
  std::string utf8;            // of a string
  std::vector<Node> children;  // in the order of the text
  using Places = std::map<std::string, size_t, std::less<>>;
  std::unique_ptr<Places> places;  // of an object's children, by their keys

  bool HoldsSomething() const { return !utf8.empty() || !children.empty(); }
  const Node* Child(std::string_view key) const {
    if (kind != kObject) return nullptr;
    const auto place = places->find(key);
    return place == places->end() ? nullptr : &children[place->second];
  }
};

// Makes the tree of what the parser finds. Strict JSON has its numbers and truths as strings.
class TreeBuilder final : public nlohmann::json::json_sax_t {
 public:
  explicit TreeBuilder(Node& root) : next_(&root) {}

  bool null() override { return Add(Node::kNull); }
  bool string(std::string& utf8) override { return Add(Node::kString, std::move(utf8)); }
  bool start_array(size_t) override { return Add(Node::kList); }
  bool start_object(size_t) override { return Add(Node::kObject); }
  bool end_array() override { return Close(); }
  bool end_object() override { return Close(); }
  // A key that comes again keeps its place and takes the later value.
  bool key(std::string& key) override {
    Node& object = *open_.back();
    const auto [place, isNew] = object.places->try_emplace(key, object.children.size());
    next_ = isNew ? &object.children.emplace_back() : &object.children[place->second];
    return true;
  }

  bool boolean(bool) override { return false; }
  bool number_integer(int64_t) override { return false; }
  bool number_unsigned(uint64_t) override { return false; }
  bool number_float(double, const std::string&) override { return false; }
  bool binary(binary_t&) override { return false; }
  bool parse_error(size_t, const std::string&, const nlohmann::json::exception&) override {
    return false;
  }

 private:
  bool Add(Node::Kind kind, std::string utf8 = {}) {
    Node& node = next_ ? *std::exchange(next_, nullptr) : open_.back()->children.emplace_back();
    node = {kind, std::move(utf8)};
    if (kind == Node::kObject) node.places = std::make_unique<Node::Places>();
    if (kind == Node::kObject || kind == Node::kList) open_.push_back(&node);
    return true;
  }
  bool Close() {
    open_.pop_back();
    return true;
  }

  Node* next_;  // where the next value goes, unless it is the next one of a list
  std::vector<Node*> open_;
};

const Node* FindIn(const Node& node, std::string_view key) {
  const Node* const own = node.Child(key);
  for (const Node& child : node.children) {
    if (&child == own && child.HoldsSomething()) return own;
    if (const Node* found = FindIn(child, key)) return found;
  }
  return nullptr;
}

void CollectWith(const Node& node, std::string_view key, std::vector<const Node*>& found) {
  if (node.Child(key)) return found.push_back(&node);
  for (const Node& child : node.children) CollectWith(child, key, found);
}

}  // namespace

void SkipWhiteSpace(TextView& text) {
  for (;;) {
    text.remove_prefix(std::min(text.find_first_not_of(kWhiteSpace), text.size()));
    if (!text.starts_with("//") && !text.starts_with("/*")) return;
    const TextView end = text[1] == '/' ? "\n" : "*/";
    const size_t at = text.find(end, 2);
    text.remove_prefix(at == TextView::npos ? text.size() : at + end.size());
  }
}

struct JsonNodes {
  static const Node& Of(const Json& value) {
    static const Node kNull;
    return value.node_ ? *static_cast<const Node*>(value.node_.get()) : kNull;
  }
  static Json PartOf(const std::shared_ptr<const void>& whole, const Node* part) {
    Json value;
    if (part && part->kind != Node::kNull) value.node_ = {whole, part};
    return value;
  }
};

namespace {

// Leaves the text where reading it has ended, also without a value.
Json TakeValue(TextView& text) {
  const Bytes utf8 = GbkToUtf8(TakeStrictValue(text));
  const auto root = std::make_shared<Node>();
  TreeBuilder builder(*root);
  if (utf8.empty() || !nlohmann::json::sax_parse(utf8.raw(), &builder)) return {};
  return JsonNodes::PartOf(root, root.get());
}

std::vector<Json> ValuesBehind(TextView text, TextView marker, size_t most) {
  std::vector<Json> values;
  // A page that is cut short would otherwise be read to its end once for each marker.
  size_t read = 0;
  for (size_t at = 0; read < MostToReadOf(text) && values.size() < most && !marker.empty();) {
    at = Find(text, marker, at);
    if (at == kNotFound) break;
    at += marker.size();
    TextView rest = text.substr(std::min(text.find_first_not_of(" \t\r\n:=(", at), text.size()));
    const Json value = TakeValue(rest);
    read += text.size() - at - rest.size();
    if (JsonNodes::Of(value).HoldsSomething()) values.push_back(value);
  }
  return values;
}

}  // namespace

Json Json::Parse(TextView text, size_t from) {
  text.remove_prefix(std::min(from, text.size()));
  return TakeValue(text);
}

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

std::vector<Json> Json::ObjectsOn(TextView page) {
  std::vector<Json> objects;
  size_t read = 0;
  for (size_t at = 0; read < MostToReadOf(page);) {
    at = vantorel::Find(page, "{", at);
    if (at == kNotFound) break;
    TextView rest = page.substr(at);
    const Json object = TakeValue(rest);
    const size_t end = page.size() - rest.size();
    read += end - at;
    at = object ? end : at + 1;
    if (object) objects.push_back(object);
  }
  return objects;
}

bool Json::IsList() const { return JsonNodes::Of(*this).kind == Node::kList; }
bool Json::IsObject() const { return JsonNodes::Of(*this).kind == Node::kObject; }

Json Json::operator[](TextView key) const {
  return JsonNodes::PartOf(node_, JsonNodes::Of(*this).Child(GbkToUtf8(key).raw()));
}

Json Json::operator[](size_t index) const {
  const std::vector<Node>& children = JsonNodes::Of(*this).children;
  return IsList() && index < children.size() ? JsonNodes::PartOf(node_, &children[index]) : Json();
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

std::vector<Json> Json::ObjectsWith(TextView key) const {
  std::vector<const Node*> found;
  CollectWith(JsonNodes::Of(*this), GbkToUtf8(key).raw(), found);
  std::vector<Json> objects;
  for (const Node* object : found) objects.push_back(JsonNodes::PartOf(node_, object));
  return objects;
}

Text Json::text() const { return GbkOf(JsonNodes::Of(*this).utf8); }

std::vector<Json> Json::items() const {
  std::vector<Json> items;
  for (const Node& child : JsonNodes::Of(*this).children)
    items.push_back(JsonNodes::PartOf(node_, &child));
  return items;
}

std::vector<std::pair<Text, Json>> Json::members() const {
  if (!IsObject()) return {};
  const Node& node = JsonNodes::Of(*this);
  std::vector<std::pair<Text, Json>> members(node.children.size());
  for (const auto& [key, place] : *node.places) {
    members[place] = {GbkOf(key), JsonNodes::PartOf(node_, &node.children[place])};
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

/*
 * Finds objects, members and strings in script source without running it or needing strict JSON:
 * keys may be bare or in either kind of quotes. Everything is built on TakeToken, which moves a
 * view forward by one token and keeps brackets inside strings from counting. Apart from the text
 * of StringOf, results are views into the caller's script, which must outlive them.
 */
#include "toolkit/script_objects.h"

#include <cctype>

#include "toolkit/encoding.h"
#include "toolkit/json.h"

namespace vantorel {
namespace {

bool IsQuote(char c) { return c == '"' || c == '\''; }
bool IsInName(char c) { return std::isalnum(static_cast<uint8_t>(c)) || c == '_' || c == '$'; }
bool Opens(TextView token) { return token == "{" || token == "[" || token == "("; }
bool Closes(TextView token) { return token == "}" || token == "]" || token == ")"; }

// A string with its quotes, a name or one character; empty at the end. Characters are taken whole,
// because the second byte of one may be "\", "]" or "}".
TextView TakeToken(TextView& text) {
  SkipWhiteSpace(text);
  const TextView before = text;
  if (text.empty()) return text;
  const char first = text.front();
  TakeCharacter(text);
  if (IsQuote(first)) {
    while (!text.empty()) {
      const char c = text.front();
      TakeCharacter(text);
      if (c == first) break;
      // An escaped quote doesn't end the string: "a\"}" is one token.
      if (c == '\\' && !text.empty()) TakeCharacter(text);
    }
  } else if (IsInName(first)) {
    while (!text.empty() && IsInName(text.front())) text.remove_prefix(1);
  }
  return before.substr(0, before.size() - text.size());
}

bool IsKey(TextView token, TextView key) {
  const bool isQuoted = token.size() > 1 && IsQuote(token.front());
  return (isQuoted ? token.substr(1, token.size() - 2) : token) == key;
}

}  // namespace

// Splits at the commas outside inner brackets: "{a:[1,2],b:3}" gives "a:[1,2]" and "b:3". Empty
// entries are left out, and a list that is never closed gives none at all.
std::vector<TextView> EntriesOf(TextView list) {
  if (!Opens(TakeToken(list))) return {};
  std::vector<TextView> entries;
  const char* begin = nullptr;
  int depth = 0;
  for (TextView token; !(token = TakeToken(list)).empty();) {
    if (depth == 0 && (token == "," || Closes(token))) {
      if (begin) entries.emplace_back(begin, token.data() - begin);
      if (token != ",") return entries;
      begin = nullptr;
      continue;
    }
    if (!begin) begin = token.data();
    depth += Opens(token) - Closes(token);
  }
  return {};
}

TextView MemberOf(TextView object, TextView key) {
  for (TextView member : EntriesOf(object)) {
    // Both calls move `member` forward, so what is left of it is the value. The first member with
    // the key wins.
    if (IsKey(TakeToken(member), key) && TakeToken(member) == ":") return member;
  }
  return {};
}

Text StringOf(TextView object, TextView key) {
  TextView value = MemberOf(object, key);
  // Takes the first string in the value, even inside a call or an array, but doesn't look into an
  // object.
  for (TextView token; !(token = TakeToken(value)).empty() && token != "{";) {
    if (IsQuote(token.front())) return Json::Parse(token).text();
  }
  return {};
}

std::vector<TextView> ObjectsWith(TextView script, TextView key) {
  struct Open {
    const char* begin;
    bool hasKey = false;
  };
  std::vector<Open> open;
  std::vector<TextView> objects;
  for (TextView token, last; !(token = TakeToken(script)).empty(); last = token) {
    if (token == "{") open.push_back({token.data()});
    if (open.empty()) continue;
    if (token == ":" && IsKey(last, key)) open.back().hasKey = true;
    if (token != "}") continue;
    const Open closed = open.back();
    open.pop_back();
    // Inner objects close first, so an object found last that begins behind this one lies inside
    // it. Only the innermost are kept: "{id:1,sub:{id:2}}" gives "{id:2}" for "id".
    const bool holdsOne = !objects.empty() && objects.back().data() > closed.begin;
    if (closed.hasKey && !holdsOne) {
      // `script` now begins right behind the "}", so the view includes it.
      objects.emplace_back(closed.begin, script.data() - closed.begin);
    }
  }
  return objects;
}

}  // namespace vantorel

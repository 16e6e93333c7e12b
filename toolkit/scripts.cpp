// Tags are read as browsers read them, and wherever they stand: also in comments, <style> and
// <svg>, where browsers end a comment or a text at places that are hard to foresee. As no tag keeps
// a "<" inside it, every tag that a browser can find in the result has been looked at here.
//
// Quotes, blanks, "/", "=" and angle brackets are never the second byte of a character.
#include "toolkit/scripts.h"

#include <algorithm>

#include "toolkit/html.h"
#include "toolkit/search.h"

namespace vantorel {
namespace {

constexpr TextView kBlanks = " \t\r\n\f", kBetweenAttributes = " \t\r\n\f/";

// Takes that many bytes off the front, or all.
TextView Take(TextView& rest, size_t size) {
  const TextView front = rest.substr(0, size);
  rest.remove_prefix(front.size());
  return front;
}

bool IsOneOf(TextView name, std::initializer_list<TextView> names) {
  return std::ranges::any_of(names, [&](TextView other) { return SameText(name, other); });
}

// Browsers take "jav&#x61;&Tab;script&colon;" for "javascript:".
bool LeadsToScript(TextView value) {
  Text plain;
  while (!value.empty()) {
    const NumberedCharacter numbered = NumberedCharacterAt(value);
    const TextView written = Take(value, std::max<size_t>(numbered.size, 1));
    const char32_t c = numbered.size > 0 ? numbered.character : uint8_t(written.front());
    if (c > ' ') plain += numbered.character < 0x80 ? static_cast<char>(c) : '?';
  }
  constexpr Rewrite kNamed[] = {{"&Tab;"}, {"&NewLine;"}, {"&colon;", ":"}};
  plain = LowerCase(Rewritten(plain, kNamed));
  return ContainsAny(plain, {"javascript:", "vbscript:"}) ||
         (plain.starts_with("data:") && !plain.starts_with("data:image"));
}

struct Attribute {
  TextView name, value;

  bool RunsScript() const {
    if (IsOneOf(name, {"alt", "title"})) return false;
    // A name that begins with "=" would become the value of the attribute in front of it.
    return StartsWith(name, "on", Letters::kAnyCase) || name.starts_with('=') ||
           IsOneOf(name, {"srcdoc", "http-equiv"}) || LeadsToScript(value);
  }
};

Attribute TakeAttribute(TextView& rest) {
  const TextView name = Take(rest, rest.find_first_of(" \t\r\n\f/>=", 1));
  const size_t sign = rest.find_first_not_of(kBlanks);
  if (sign == TextView::npos || rest[sign] != '=') return {name};
  Take(rest, rest.find_first_not_of(kBlanks, sign + 1));
  if (!rest.starts_with('"') && !rest.starts_with('\'')) {
    return {name, Take(rest, rest.find_first_of(" \t\r\n\f>"))};
  }
  const char quote = Take(rest, 1).front();
  const TextView value = Take(rest, rest.find(quote));
  Take(rest, 1);
  return {name, value};
}

// Takes the rest of a tag, from behind its name, and gives the harmless part of it.
Text TakeAttributes(TextView& rest) {
  Text kept;
  for (bool lastWent = false;;) {
    const TextView before = rest;
    const TextView gap = Take(rest, rest.find_first_not_of(kBetweenAttributes));
    const bool isEnd = rest.empty() || rest.front() == '>';
    const bool goes = !isEnd && TakeAttribute(rest).RunsScript();
    if (isEnd) Take(rest, 1);
    const TextView written = before.substr(0, before.size() - rest.size());
    // Without this blank, <scr onload=""ipt> would become <script>.
    const bool touches = lastWent && written != ">" && !gap.starts_with(' ');
    if (!goes) kept.append(touches ? " " : "").append(written);
    if (isEnd) return kept;
    lastWent = goes;
  }
}

bool IsLetterAt(TextView text, size_t at) {
  return at < text.size() && (text[at] | 0x20) >= 'a' && (text[at] | 0x20) <= 'z';
}

}  // namespace

Text WithoutScripts(TextView html) {
  Text kept;
  bool scriptsEnd = true;  // until a search for "</script" has been in vain
  for (;;) {
    kept += Take(html, html.find('<'));
    if (html.empty()) return kept;
    const size_t nameAt = html.starts_with("</") ? 2 : 1;
    if (!IsLetterAt(html, nameAt)) {
      kept += Take(html, 1);
      continue;
    }
    const TextView front = Take(html, html.find_first_of(" \t\r\n\f/>", nameAt));
    const Text attributes = TakeAttributes(html);
    if (!IsOneOf(front.substr(nameAt),
                 {"script", "iframe", "frame", "frameset", "object", "embed", "applet"})) {
      kept += "<" + Replace(front.substr(1) + attributes, "<", "&lt;");
      continue;
    }
    // Or <<embed>script> would become <script>.
    if (kept.ends_with('<') || kept.ends_with("</")) kept += ' ';
    if (scriptsEnd && SameText(front, "<script")) {
      const size_t end = Find(html, "</script", 0, Letters::kAnyCase);
      scriptsEnd = end != kNotFound;
      if (scriptsEnd) Take(html, end);
    }
  }
}

}  // namespace vantorel

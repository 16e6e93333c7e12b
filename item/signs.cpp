#include "item/signs.h"

#include <algorithm>

#include "fetch/json_replies.h"
#include "toolkit/html.h"
#include "toolkit/json.h"
#include "toolkit/regex.h"
#include "toolkit/search.h"

namespace vantorel {
namespace {

bool Matches(TextView text, const Text& pattern) {
  return !FirstMatch("=" + Text(text), "^(=)(?:" + pattern + ")$").empty();
}

// Whether this member of a reply says that the request has failed.
bool TellsOfError(const Text& key, const Json& value) {
  const Text text = value.text();
  if (Matches(key, "(is)?success|ok")) return Matches(text, "false|0");
  if (Matches(key, "(is|has)?_?(err(or)?s?(_?(desc|info|response))?|fail(ed|ure)?|exception)")) {
    return !value.items().empty() || !Matches(text, "|false|0");
  }
  if (!Matches(key, R"(\w*(code|status|msg|message|errno)|st|state|ret|result|info|reason)")) {
    return false;
  }
  if (Matches(key, "ret") && value.IsList()) return !Contains(value[0].text(), "SUCCESS");
  if (Matches(key, "status") && value.IsObject()) {
    return std::ranges::any_of(value.members(), [](const auto& member) {
      return TellsOfError(member.first, member.second);
    });
  }
  // Sites don't agree on whether 0 or 1 means success, so only a message or flag can tell.
  return !Matches(text, "|0+|1|200|true|ok|succ.*") && !Contains(text, "成功");
}

}  // namespace

Sign AnyOf(std::vector<Sign> signs) {
  return [signs = std::move(signs)](const Text& reply) {
    return std::ranges::any_of(signs, [&](const Sign& sign) { return sign.IsOn(reply); });
  };
}

bool IsFragment(const Text& reply) {
  constexpr size_t kMostLogos = 2;
  const bool isNotice = ContainsAny(reply, {"<html", "<title", "<body"}) &&
                        CountOccurrences(LowerCase(reply), "<img") <= kMostLogos &&
                        !Trim(RemoveLineBreaks(StripHtmlTags(reply))).empty();
  return !isNotice && IsBareMarkup(reply);
}

bool IsFragmentWithPictures(const Text& reply) {
  return ContainsAny(reply, {"<img"}) && IsFragment(reply);
}

bool ListsPictures(const Text& reply) {
  return Json::Parse(reply) && ContainsAny(reply, {".jpg", ".jpeg", ".png", ".gif", ".webp"}) &&
         !IsLoginOrCheck({reply});
}

bool IsCutOff(const Text& reply) {
  const bool callsWithText = !FirstMatch(reply, R"re(\A\s*([\w.$]+)\(")re").empty();
  return callsWithText ? !Contains(reply, "\")") : IsCutJson(reply);
}

bool IsDataWithoutError(const Text& reply) {
  const Json data = Json::Parse(reply);
  if (!data.IsList() && !data.IsObject()) return false;
  const auto isError = [](const auto& member) { return TellsOfError(member.first, member.second); };
  return std::ranges::none_of(data.members(), isError) &&
         WhyNothingOn({reply}) == Trouble::kNotRecognised;
}

}  // namespace vantorel

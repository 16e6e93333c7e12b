#include "fetch/json_replies.h"

#include <algorithm>
#include <optional>

#include "fetch/replies.h"
#include "toolkit/html.h"
#include "toolkit/json.h"
#include "toolkit/search.h"

namespace vantorel {
namespace {

bool IsOneOf(TextView text, std::initializer_list<TextView> words) {
  return std::ranges::any_of(words, [&](TextView word) { return SameText(text, word); });
}

// Nothing for a page, though its scripts may hold JSON.
Json JsonOf(const Text& reply) {
  const size_t open = TextView(reply).find_first_of("{[<");
  return open == Text::npos || reply[open] == '<' ? Json() : Json::OfReply(reply);
}

// What a member of the reply says of the request: {"success":false}, {"errcode":0}. Nothing for
// one that is about something else.
std::optional<bool> Succeeded(const Text& key, const Json& member) {
  const Text value = member.text();
  if (IsOneOf(key, {"error", "errors", "err", "hasError"})) {
    if (member.items().empty() && IsOneOf(value, {"", "0", "false"})) return {};
    return false;
  }
  if (value.empty()) return {};
  if (IsOneOf(key, {"success", "isSuccess", "ok"})) return IsOneOf(value, {"true", "1"});
  if (IsOneOf(key, {"result", "status"})) {
    if (IsOneOf(value, {"0", "1"})) return {};  // each is one site's success and another's error
    return IsOneOf(value, {"true", "success", "ok", "200"});
  }
  if (IsOneOf(Remove(key, "_"), {"code", "errcode", "errno", "errorCode", "ret", "retcode",
                                 "statusCode", "resultCode"})) {
    // The long ones are Sina's.
    return IsOneOf(value, {"0", "200", "100000", "A00006", "success", "ok"});
  }
  return {};
}

Text MessageOf(const Json& reply) {
  for (const auto& [key, member] : reply.members()) {
    const bool isMessage = ContainsAny(key, {"msg", "message"});
    if (isMessage && !member.text().empty()) return member.text();
  }
  return {};
}

// Nothing where the reply doesn't say.
std::optional<bool> Succeeded(const Json& reply) {
  const Text message = MessageOf(reply);
  const bool isGood = IsOneOf(message, {"success", "ok", "成功"});
  std::optional<bool> verdict;
  for (const auto& [key, member] : reply.members()) {
    if (isGood && key == "code" && member.text() == "1") continue;  // Vipshop's code of success
    if (const std::optional<bool> said = Succeeded(key, member)) verdict = said;
    if (verdict == false) return false;
  }
  if (verdict || message.empty() || isGood) return verdict;
  if (ContainsAny(message, {"成功", "更多", "暂无", "无数据", "没有数据", "no more", "no data"}))
    return {};
  return false;
}

bool HoldsEmptyList(const Json& value) {
  const std::vector<Json> items = value.items();
  return value.IsList() ? items.empty() : std::ranges::any_of(items, HoldsEmptyList);
}

}  // namespace

bool IsErrorInJson(const Text& reply) {
  const Json json = JsonOf(reply);
  return json && (Succeeded(json) == false || WhyNothingOn({reply}) != Trouble::kNotRecognised);
}

bool IsOrderlyJson(const Text& reply) {
  const Json json = JsonOf(reply);
  return (Succeeded(json) == true || HoldsEmptyList(json)) && !IsErrorInJson(reply);
}

bool IsCutJson(TextView reply) {
  const size_t open = reply.find_first_of("{[<\"");
  if (open == reply.npos || reply[open] == '<' || reply[open] == '"') return false;
  // Nothing stands in front of it but "jsonp12(" or "var list=".
  const Text front = Trim(RemoveLineBreaks(reply.substr(0, open)));
  if (!front.empty() && !front.ends_with('(') && !front.ends_with('=')) return false;
  // Some interfaces send whole replies that no parser takes, so the brackets decide.
  const auto count = [&](TextView bracket) { return CountOccurrences(reply, bracket); };
  return !Json::Parse(reply, open) && count("{") + count("[") > count("}") + count("]");
}

}  // namespace vantorel

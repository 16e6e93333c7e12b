#include "sites/items/item_data.h"

#include "item/signs.h"
#include "toolkit/escapes.h"
#include "toolkit/json.h"
#include "toolkit/search.h"

namespace vantorel {
namespace {

Trouble WhyRefused(const Text& reply) {
  const Text said = UnescapeIfUnicode(reply);
  const Trouble why = WhyNothingOn({said});
  if (why != Trouble::kNotRecognised) return why;
  const Text code = Json::OfReply(reply).Find("code").text();
  const bool wantsUser = code == "401" || code == "403" || code == "429" || code == "461" ||
                         ContainsAny(said, {"登录", "登陆", "验证", "login", "captcha", "verify"});
  return wantsUser ? Trouble::kLoginNeeded : Trouble::kGone;
}

bool IsRefusal(const Text& reply) {
  return IsErrorInJson(reply) && WhyRefused(reply) != Trouble::kBusy;
}

}  // namespace

Page ReadItemData(TextView key, TextView url, const Reading& how) {
  Page page = ReadUntilKnown(
      AnyOf({key, IsRefusal, IsOrderlyJson}), [&] { return ReadOnce(url, how); }, how.tries);
  if (!page.failed() && !Contains(page.text, key) && IsRefusal(page.text)) {
    page.trouble = WhyRefused(page.text);
  }
  return page;
}

}  // namespace vantorel

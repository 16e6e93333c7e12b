#include "sites/taobao/property_codes.h"

#include "platform/web_requests.h"
#include "shell/maker.h"
#include "toolkit/encoding.h"
#include "toolkit/escapes.h"
#include "toolkit/regex.h"

namespace vantorel {

Text PropertyCode(TextView category, TextView name, TextView value) {
  if (g_maker.propertyCodes.empty()) return {};
  const auto encoded = [](TextView text) { return UrlEncodeGbk(GbkToUtf8(text)); };
  const Text address = g_maker.propertyCodes + "?cid=" + encoded(category) +
                       "&name=" + encoded(name) + "&value=" + encoded(value);
  RegexMatcher code;
  code.Create(R"(^\s*(\d+:\d+)\s*$)", TextOfBytes(PlainRead(address)), {.multiLine = false});
  return code.SubmatchText(1, 1);
}

}  // namespace vantorel

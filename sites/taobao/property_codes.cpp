#include "sites/taobao/property_codes.h"

#include "fetch/page_reader.h"
#include "shell/maker.h"
#include "toolkit/encoding.h"
#include "toolkit/escapes.h"
#include "toolkit/regex.h"

namespace vantorel {

std::optional<Text> PropertyCode(TextView category, TextView name, TextView value) {
  if (g_maker.propertyCodes.empty()) return Text();
  const auto encoded = [](TextView text) { return UrlEncodeGbk(GbkToUtf8(text)); };
  const Text address = g_maker.propertyCodes + "?cid=" + encoded(category) +
                       "&name=" + encoded(name) + "&value=" + encoded(value);
  const Page reply = ReadOnce(address);
  if (reply.failed() && reply.trouble != Trouble::kGone) return {};
  return FirstMatch(reply.text, R"(\A\s*(\d+:\d+)\s*\z)");
}

}  // namespace vantorel

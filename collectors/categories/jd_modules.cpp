#include "collectors/categories/jd_modules.h"

#include <random>

#include "platform/settings.h"
#include "shell/options.h"
#include "toolkit/json.h"
#include "toolkit/search.h"

namespace vantorel {
namespace {

Text UserKey() {
  constexpr TextView kSetting = "京东用户标识";
  Text key = Setting(kMainSection, kSetting);
  if (!key.empty()) return key;
  std::random_device random;
  key = "xxxxxxxx-xxxx-4xxx-8xxx-xxxxxxxxxxxx";
  for (char& digit : key) {
    if (digit == 'x') digit = "0123456789abcdef"[random() % 16];
  }
  StoreSetting(kMainSection, kSetting, key);
  return key;
}

}  // namespace

Reading JdReading() { return {.cookies = "user-key=" + UserKey() + "; cn=0;", .tries = 3}; }

bool IsJdModule(const Text& reply) {
  return Contains(reply, "moduleText") ||
         (IsBareMarkup(reply) && !ContainsAny(reply, {"<html", "<title"}));
}

Text FillPlace(TextView address, int place, TextView value) {
  return Replace(address, "morwen" + NumberText(place) + "&", Text(value) + "&");
}

Text FillPlaceFrom(TextView address, int place, TextView module, TextView key) {
  return Contains(module, key) ? FillPlace(address, place, Json::Behind(module, key).text())
                               : Text(address);
}

Text FillModulePlaces(TextView address, TextView module) {
  Text filled = address;
  int place = 0;
  for (const Text name :
       {"pageInstance", "instance", "prototype", "template", "app", "layout_instance"}) {
    filled = FillPlaceFrom(filled, ++place, module, "m_render_" + name + "_id");
  }
  return Remove(FillPlaceFrom(filled, 13, module, "\"domainKey\""), "domainKey=morwen13&");
}

Text JdVenderId(TextView page) {
  if (Contains(page, "venderId = \"")) return Piece(page, "venderId = \"", "\"");
  if (Contains(page, "venderId = ")) return RemoveBlanks(Piece(page, "venderId = ", ";"));
  return AfterLast("\"" + Piece(page, "venderId=", "\";"), "\"");
}

}  // namespace vantorel

// 淘宝联盟: a search or channel page, from the interface that takes the same query.
#include "collectors/lists/list_address.h"
#include "collectors/lists/list_cuts.h"
#include "collectors/lists/lists.h"
#include "collectors/shop_pages.h"
#include "toolkit/search.h"
#include "toolkit/web_text.h"

namespace vantorel {

void CollectAlimamaLinks(LinkRun& run) {
  const Text channel =
      Contains(run.address(), kAlimamaChannel) ? FieldOf(run.address(), "channel") : Text();
  const Text path = channel.empty() ? "search" : "channel/" + channel;
  Text list = WithoutFields(
      "http://pub.alimama.com/items/" + path + ".json?" + Piece(run.address(), "?"), {"toPage"});
  if (!Contains(list, "perPageSize=")) list = WithField(list, "perPageSize=40");

  const auto links = [](const Text& page) {
    return LinksAfterStem(WithFieldsUnescaped(page), kTaobaoItemStem);
  };
  const auto read = [&](int number) {
    return ReadOnce(list + "&toPage=" + NumberText(number), {.encoding = Encoding::kDetected});
  };
  run.Walk({.read = read, .links = links, .sign = kAlimamaResults, .mayBeClosed = true});
}

}  // namespace vantorel

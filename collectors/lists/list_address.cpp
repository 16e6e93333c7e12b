#include "collectors/lists/list_address.h"

#include <algorithm>

#include "collectors/link_cuts.h"
#include "toolkit/search.h"
#include "toolkit/web_text.h"

namespace vantorel {
namespace {

std::vector<Text> FieldsOf(TextView address) { return Split(After(UpTo(address, "#"), "?"), "&"); }

}  // namespace

Text WithoutFields(TextView address, std::initializer_list<TextView> names) {
  Text kept = UpToQuery(address);
  for (const Text& field : FieldsOf(address)) {
    const auto isIt = [&](TextView name) { return SameText(UpTo(field, "="), name); };
    if (!field.empty() && std::ranges::none_of(names, isIt)) kept = WithField(kept, field);
  }
  return kept;
}

Text WithField(TextView address, TextView field) {
  return Text(address) + (Contains(address, "?") ? "&" : "?") + field;
}

Text LinkOnPage(TextView link, TextView address) {
  if (StartsWith(link, "//")) return "http:" + Text(link);
  if (StartsWith(link, "/")) return "http://" + GetUrlHost(address, false, true) + link;
  return link;
}

int PageShownBy(TextView address) {
  if (Contains(address, ".dhgate.")) {
    const Text page = FieldOf(address, "page"), fromZero = FieldOf(address, "pageNum");
    return page.empty() && !fromZero.empty() ? CountOf(fromZero) + 1 : CountOf(page);
  }
  constexpr Rewrite kNames[] = {{"pageNum=", "pageNo=", Letters::kAnyCase},
                                {"beginPage=", "pageNo=", Letters::kAnyCase}};
  const Text fields = Rewritten(address, kNames);
  if (Contains(fields, "pageNo=")) return CountOf(After(fields, "pageNo="));
  if (Contains(fields, ".jd.") && Contains(fields, "page=")) {
    return (CountOf(After(fields, "page=")) + 1) / 2;  // JD counts half pages
  }
  return CountOf(After(fields, "toPage="));
}

}  // namespace vantorel

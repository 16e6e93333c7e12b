/*
 * Turns pasted text into the links a batch works through and keeps the history of finished ones.
 * LinksIn rewrites and splits the box, NormaliseLink gives one link its standard form, and
 * SameLinkKey builds on that form to compare box lines with history entries. DropAlreadyDownloaded
 * reads back what AddToHistory writes, so the two must agree on the layout of an entry.
 */
#include "batch/batch_links.h"

#include <set>

#include "platform/disk.h"
#include "shell/link_box.h"
#include "toolkit/dates.h"
#include "toolkit/links.h"
#include "toolkit/search.h"

namespace vantorel {
namespace {

constexpr TextView kTmallLabel = ".tmall.";
constexpr TextView kTmallDetailHost = "detail.tmall.com";
constexpr TextView kDomain1688 = "1688.com";
constexpr TextView kJdPictureDomain = "360buyimg.com";
constexpr TextView kVvicHost = "www.vvic.com";

// Two links are one when they differ in letter case or in http and https only.
Text SameLinkKey(TextView link) { return LowerCase(NormaliseLink(link)); }

// Links that Tmall's users share hold the item's address and more.
Text WithoutShareText(TextView link) {
  if (!Contains(link, kTmallLabel) || !Contains(link, "%22,%22")) return link;
  // The added "&" ends an id that stands last: "…?id=12" gives 12. A link with neither form of id
  // comes back unchanged.
  Text id = GetTextBetween(link + Text("&"), "?id=", "&");
  if (id.empty()) id = GetTextBetween(link + Text("&"), "&id=", "&");
  return id.empty() ? Text(link) : "https://" + Text(kTmallDetailHost) + "/item.htm?id=" + id;
}

}  // namespace

std::vector<Text> LinksIn(TextView box) {
  const Text jdPictures(kJdPictureDomain);
  const std::pair<Text, Text> rewrites[] = {
      {"_40x40.jpg", ""},
      {"s48x48_jfs", "jfs"},
      {jdPictures + "/n0/", jdPictures + "/popWaterMark/"},
      {Text("item.") + kDomain1688, Text("detail.") + kDomain1688},
      {"duo_coupon_landing.html", "goods.html"},
      {"goods_comments.html", "goods.html"},
  };
  Text links(box);
  // Runs over the whole text before it is split, in table order: "1.jpg_40x40.jpg" becomes
  // "1.jpg".
  for (const auto& [from, to] : rewrites) links = Replace(links, from, to, Letters::kAnyCase);
  std::vector<Text> lines = LinkLines(links);
  for (Text& line : lines) line = WithoutShareText(line);
  return lines;
}

Text NormaliseLink(TextView line) {
  // Comes first, for the replacements below would alter a path that happens to hold "com//".
  if (IsPackPath(line)) return Text(line);
  if (IsMarkerLine(line)) return RemoveBlanks(line);
  const Text link = Replace(Replace(WithoutTitle(line), "com//", "com/"), "cn//", "cn/");
  return HttpLink(Contains(link, Text(kVvicHost) + "/item/") ? UpTo(link, "?") : link);
}

Text DropAlreadyDownloaded(TextView box) {
  const Text file = HistoryFile();
  if (!FileExists(file)) WritePrivateFile(file, {});
  std::set<Text> known;
  for (const Text& entry : Split(TextOfBytes(ReadFile(file)), "\r\n")) {
    // An entry is date, time and link, so the link begins behind the second blank.
    const Text link = After(After(entry, " "), " ");  // behind date and time
    if (!link.empty()) known.insert(SameLinkKey(link));
  }
  const auto isKnown = [&](const Text& line) { return known.contains(SameLinkKey(line)); };
  // The caller gets these rewritten lines back, with "http" for "https", even when no link is
  // dropped.
  const std::vector<Text> lines = LinksIn(Replace(box, "https", "http", Letters::kAnyCase));
  return Join(WithoutDone(lines, isKnown), "\r\n");
}

void AddToHistory(TextView line) {
  AppendToPrivateFile(HistoryFile(), FormatDateTime(Now()) + " " + NormaliseLink(line) + "\r\n");
}

}  // namespace vantorel

#include "item/item_folder.h"

#include <algorithm>

#include "platform/disk.h"
#include "toolkit/search.h"
#include "toolkit/web_text.h"

namespace vantorel {
namespace {

constexpr size_t kLargestShortcut = 1 << 16;
// The search ends after so many names in a row that were never used.
constexpr int kLongestGap = 5;

bool IsDigit(char c) { return c >= '0' && c <= '9'; }

std::vector<Text> FieldsOf(TextView link) {
  return Split(After(Replace(Replace(link, "?", "&"), "#", "&"), "&"), "&");
}

// Where the id stands in a link: "7.html" of its path, or the field "gid=7". They are taken whole,
// so that item 7 is not found in the link of item 17.
Text PartsWithId(TextView link, const Text& id) {
  if (id.empty()) return {};
  Text parts;
  for (const Text& part : Split(After(UpToQuery(link), "/"), "/")) {
    if (Contains(part, id)) parts += " " + part;
  }
  for (const Text& field : FieldsOf(link)) {
    if (After(field, "=") == id) parts += " " + LowerCase(UpTo(field, "=")) + "=" + id;
  }
  return parts;
}

// The fields of a link that say which item is meant: "itemid=7" of "?itemID=7&wfr=wx".
Text IdFields(TextView link) {
  constexpr TextView kNames[] = {"id", "itemid", "goodsid", "productid", "skuid", "gid"};
  Text fields;
  for (const Text& field : FieldsOf(link)) {
    const Text name = Remove(LowerCase(UpTo(field, "=")), "_");
    if (std::ranges::count(kNames, TextView(name)) > 0)
      fields += "&" + name + "=" + After(field, "=");
  }
  return fields;
}

// The link without tracking fields. Where it is not clear what names the item, all of it stays:
// a second folder for one item does less harm than one folder for two.
Text PlainLink(const Text& link, const Text& id) {
  const Text whole = After(link, "//"), path = UpToQuery(whole);
  if (const Text parts = PartsWithId(whole, id); !parts.empty()) {
    Text plain = GetUrlHost(link);
    for (const Text& part : Split(path, "/")) {  // a number beside the id may be the seller's
      if (!part.empty() && std::ranges::all_of(part, IsDigit)) plain += "/" + part;
    }
    return plain + parts;
  }
  const Text fields = IdFields(whole);
  const bool endsInNumber = std::ranges::any_of(AfterLast(path, "/"), IsDigit);
  const bool hasPathInFragment = Contains(After(whole, "#"), "/");  // "#/goods/7"
  return hasPathInFragment || (fields.empty() && !endsInNumber) ? whole : path + fields;
}

bool IsNotedFor(const FolderOwner& owner, const FolderRecord& record) {
  return record.BelongsTo(owner.key) || record.BelongsTo(owner.looseKey);
}

// A folder that was noted for this very link comes before one of another spelling.
Text EarlierFolder(const Text& wanted, const FolderOwner& owner) {
  Text alike;
  for (int n = 1, gap = 0; gap < kLongestGap; ++n) {
    const Text path = NumberedPath(wanted, n);
    const FolderRecord record(path);
    const bool isThere = FolderExists(path);
    gap = isThere || record.HasOwner() ? 0 : gap + 1;
    if (!isThere) continue;
    const bool isOwn = IsNotedFor(owner, record) ? !record.IsOutdated()
                                                 : owner.isNamedIn && owner.isNamedIn(path) &&
                                                       (!record.HasOwner() || record.IsOutdated());
    if (!isOwn) continue;
    if (record.BelongsTo(owner.key)) return path;
    if (alike.empty()) alike = path;
  }
  return alike;
}

}  // namespace

// The title is part of the loose key because an id alone may not do: the articles that a WeChat
// account sends together have one id.
FolderOwner OwnerOfLink(const Text& link, const Text& id, const Text& title, const Text& shortcut) {
  const Text plain = PlainLink(link, id);
  return {link, plain + "\t" + title, [=](const Text& folder) {
            const Text file = TextOfBytes(ReadFile(folder + shortcut, kLargestShortcut));
            const Text named = GetTextBetween(file, "URL=", "\r\n");
            return !named.empty() && PlainLink(named, id) == plain;
          }};
}

ItemFolder ClaimItemFolder(const Text& wanted, const FolderOwner& owner, FileClaims& batch) {
  Text path = EarlierFolder(wanted, owner);
  const bool isOwn = !path.empty() && batch.NameFor(path, owner.key) == path;
  const auto isFree = [](const Text& name) { return !HoldsAnything(name); };
  path = isOwn ? batch.Claim(path, owner.key) : batch.Claim(wanted, owner.key, isFree);
  ItemFolder folder{path, FolderRecord(path)};
  if (!isOwn || !IsNotedFor(owner, folder.record)) folder.record.Clear();
  folder.record.NoteOwner(owner.key);
  folder.record.NoteOwner(owner.looseKey);
  return folder;
}

}  // namespace vantorel

#include "item/item_folder.h"

#include <algorithm>

#include "platform/disk.h"
#include "toolkit/search.h"
#include "toolkit/web_text.h"

namespace vantorel {
namespace {

constexpr size_t kLargestShortcut = 1 << 16;
constexpr TextView kMarkNumber = "行号";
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

// A folder that was noted for this very link comes before one of another spelling. None that
// another link of this batch has taken.
Text EarlierFolder(const Text& wanted, const FolderOwner& owner, const BatchLine& line) {
  Text alike;
  for (int n = 1, gap = 0; gap < kLongestGap; ++n) {
    const Text path = NumberedPath(wanted, n);
    const FolderRecord record(path, line.records());
    const bool isThere = FolderExists(path);
    gap = isThere || record.HasOwner() ? 0 : gap + 1;
    if (!isThere) continue;
    const bool isOwn = IsNotedFor(owner, record) ? !record.IsOutdated()
                                                 : owner.isNamedIn && owner.isNamedIn(path) &&
                                                       (!record.HasOwner() || record.IsOutdated());
    if (!isOwn || line.batch->files.NameFor(path, owner.key) != path) continue;
    if (record.BelongsTo(owner.key)) return path;
    if (alike.empty()) alike = path;
  }
  return alike;
}

ItemFolder Claim(const Text& wanted, const Text& own, const FolderOwner& owner,
                 const BatchLine& line) {
  FileClaims& batch = line.batch->files;
  const auto isFree = [](const Text& name) { return !HoldsAnything(name); };
  const Text path =
      own.empty() ? batch.Claim(wanted, owner.key, isFree) : batch.Claim(own, owner.key);
  ItemFolder folder{path, FolderRecord(path, line.records())};
  if (own.empty() || !IsNotedFor(owner, folder.record)) folder.record.Clear();
  folder.record.NoteOwner(owner.key);
  folder.record.NoteOwner(owner.looseKey);
  folder.markNumber = static_cast<int>(IntegerOf(folder.record.WordsOn(kMarkNumber)));
  if (folder.markNumber == 0) {
    folder.markNumber = line.nextLinkIndex;
    folder.record.NoteWords(kMarkNumber, NumberText(folder.markNumber));
  }
  return folder;
}

// What names are made of beside the page: "2019 3 5 8 7 9 12 3 1".
Text NamingOf(const BatchLine& line, const DateTime& now) {
  Text words;
  for (const int number : {now.year, now.month, now.day, now.hour, now.minute, now.second,
                           line.lineNumber, line.lineNumberWidth, line.positionInFolder}) {
    words += NumberText(number) + " ";
  }
  return words;
}

std::pair<BatchLine, DateTime> NamedAt(const Text& naming, BatchLine line) {
  DateTime moment;
  int* const numbers[] = {&moment.year,     &moment.month,         &moment.day,
                          &moment.hour,     &moment.minute,        &moment.second,
                          &line.lineNumber, &line.lineNumberWidth, &line.positionInFolder};
  const std::vector<Text> parts = Split(naming, " ");
  for (size_t n = 0; n < std::min(parts.size(), std::size(numbers)); ++n) {
    *numbers[n] = static_cast<int>(IntegerOf(parts[n]));
  }
  return {std::move(line), moment};
}

// Those that earlier batches have noted.
std::vector<Text> NamingsOf(const std::vector<Text>& keys, const BatchLine& line) {
  return line.batch->saveFolder.Change([&](std::optional<FolderRecord>& record) {
    if (!record) record.emplace(line.batchPath);
    std::vector<Text> namings;
    for (const Text& key : keys) namings.push_back(record->WordsOn(key));
    std::erase(namings, Text());
    return namings;
  });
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

ItemFolder ClaimItemFolder(const Text& wanted, const FolderOwner& owner, const BatchLine& line) {
  return Claim(wanted, EarlierFolder(wanted, owner, line), owner, line);
}

ItemFolder ClaimItemFolder(const ItemName& item, const BatchLine& line, const Text& above,
                           const std::function<FolderOwner(const ItemFolderName&)>& ownerOf) {
  const DateTime now = Now();
  const ItemFolderName names = NameItemFolder(item, line, now);
  const FolderOwner owner = ownerOf(names);
  const auto wanted = [&](const ItemFolderName& called) { return above + called.folder + "\\"; };
  const auto claim = [&](const ItemFolderName& called, const Text& own) {
    ItemFolder folder = Claim(wanted(called), own, owner, line);
    folder.names = called;
    return folder;
  };
  if (!line.records()) {
    const Text place = above + (item.inMarkerFolder ? line.subfolderName : Text()) + "\t";
    const std::vector<Text> keys{place + owner.key, place + owner.looseKey};
    for (const Text& noted : NamingsOf(keys, line)) {
      const auto [then, moment] = NamedAt(noted, line);
      const ItemFolderName first = NameItemFolder(AsOnLine(item, line, then), then, moment);
      const Text own = EarlierFolder(wanted(first), owner, line);
      if (!own.empty()) return claim(first, own);
    }
    line.batch->saveFolder.Change([&](std::optional<FolderRecord>& record) {
      for (const Text& key : keys) record->NoteWords(key, NamingOf(line, now));
    });
  }
  return claim(names, EarlierFolder(wanted(names), owner, line));
}

}  // namespace vantorel

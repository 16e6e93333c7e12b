#include "fetch/file_claims.h"

#include <algorithm>

#include "toolkit/search.h"

namespace vantorel {
namespace {

Text FolderOf(TextView path) {
  const size_t last = FindLast(path, "\\");
  return last == kNotFound ? Text() : Text(path.substr(0, last + 1));
}

}  // namespace

Text NumberedPath(TextView path, int n) {
  if (n == 1) return Text(path);
  const size_t folder = FindLast(path, "\\", path.size() - 1);
  const size_t dot = FindLast(path, ".");
  const size_t at = EndsWith(path, "\\")                                        ? path.size() - 1
                    : dot != kNotFound && (folder == kNotFound || dot > folder) ? dot
                                                                                : path.size();
  return Text(path.substr(0, at)) + "_" + NumberText(n) + Text(path.substr(at));
}

// The name that the owner has for this path, or else the first free one. Names numbered up to
// `after` are passed over.
FileClaims::Taken FileClaims::Take(TextView path, TextView owner, int after) {
  const Text wanted = LowerCase(path);
  return book_.Change([&](Book& book) -> Taken {
    Names& names = book.names[wanted];
    const auto own = names.ofOwner.find(Text(owner));
    if (own != names.ofOwner.end() && own->second > after) return {own->second, false};
    for (int n = std::max(after + 1, names.firstFree);; ++n) {
      const auto [entry, isNew] =
          book.holders.try_emplace(NumberedPath(wanted, n), Holder{owner, wanted, n});
      if (n == names.firstFree) ++names.firstFree;
      if (!isNew && entry->second.owner != owner) continue;
      names.ofOwner.try_emplace(Text(owner), n);
      return {n, isNew};
    }
  });
}

// The disk is asked without the lock: a name is taken first and given back when it doesn't fit.
Text FileClaims::Claim(TextView path, TextView owner,
                       const std::function<bool(const Text&)>& fits) {
  const Text folder = FolderOf(path);
  if (book_.Change([&](Book& book) { return book.tidiedFolders.insert(folder).second; })) {
    RemoveUnfinishedFiles(folder);
  }
  for (Taken taken;;) {
    taken = Take(path, owner, taken.number);
    Text candidate = NumberedPath(path, taken.number);
    if (!fits || fits(candidate)) return candidate;
    if (taken.isNew) Release(candidate);
  }
}

Text FileClaims::NameFor(TextView path, TextView owner) {
  const Taken taken = Take(path, owner, 0);
  Text name = NumberedPath(path, taken.number);
  if (taken.isNew) Release(name);
  return name;
}

bool FileClaims::IsClaimed(TextView path) {
  return book_.Change([&](Book& book) { return book.holders.contains(LowerCase(path)); });
}

StoredFile FileClaims::Place(TextView path, TextView owner, EarlierFiles earlier,
                             const std::function<bool(const Text&)>& isSame,
                             const std::function<bool(const Text&)>& write) {
  bool isThere = false;
  const Text file = Claim(path, owner, [&](const Text& candidate) {
    isThere = earlier == EarlierFiles::kOthers && FileExists(candidate);
    return !isThere || isSame(candidate);
  });
  if (isThere) return {file, false};
  return {write(file) ? file : Text(), true};
}

StoredFile FileClaims::Store(TextView path, TextView owner, const Bytes& content,
                             EarlierFiles earlier) {
  const auto isSame = [&](const Text& file) {
    return FileSize(file) == int64_t(content.size()) && ReadFile(file) == content;
  };
  return Place(path, owner, earlier, isSame, [&](const Text& file) {
    CreateFolder(FolderOf(file));
    return WriteFile(file, content);
  });
}

StoredFile FileClaims::Store(TextView path, TextView owner, UnfinishedFile& content,
                             EarlierFiles earlier) {
  const auto isSame = [&](const Text& file) { return content.IsSameAs(file); };
  return Place(path, owner, earlier, isSame, [&](const Text& file) { return content.Name(file); });
}

void FileClaims::Release(TextView path) {
  book_.Change([&](Book& book) {
    const auto released = book.holders.extract(LowerCase(path));
    if (!released) return;
    const Holder& holder = released.mapped();
    Names& names = book.names[holder.wanted];
    names.firstFree = std::min(names.firstFree, holder.number);
    const auto own = names.ofOwner.find(holder.owner);
    if (own != names.ofOwner.end() && own->second == holder.number) names.ofOwner.erase(own);
  });
}

void FileClaims::Clear() { book_ = Book(); }

}  // namespace vantorel

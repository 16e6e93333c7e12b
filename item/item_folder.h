// Which folder is an item's own. Without a batch folder, "春装" may be there already: from this
// item, which then goes on in it, or from another, and then this one takes "春装_2". For workers.
#pragma once

#include "item/batch_line.h"
#include "item/item_names.h"

namespace vantorel {

// How an item is known again in a later batch.
struct FolderOwner {
  Text key;       // its link; two items of one batch with different keys never share a folder
  Text looseKey;  // the same for all spellings of the link
  // For folders that have no record: whether what lies in one names this item. May be empty.
  std::function<bool(const Text& folder)> isNamedIn;
};

// `id` may be empty. `shortcut` is the name of the item's ".url" file.
FolderOwner OwnerOfLink(const Text& link, const Text& id, const Text& title, const Text& shortcut);

struct ItemFolder {
  Text path;  // ends in "\"; it is not made here
  FolderRecord record;
  int markNumber = 0;  // what "行号" stands for in its watermarks, from its first batch on
  ItemFolderName names = {};
};
// The owner's folder among `wanted`, "_2", "_3" and so on, else the first of these that is free.
// The owner is noted at once, so that the folder is found again after a kill.
ItemFolder ClaimItemFolder(const Text& wanted, const FolderOwner& owner, const BatchLine& line);

// The same below `above`, under the item's names. They may hold the moment or the line's number: an
// item that has its folder there from an earlier batch keeps the names of that batch.
ItemFolder ClaimItemFolder(const ItemName& item, const BatchLine& line, const Text& above,
                           const std::function<FolderOwner(const ItemFolderName&)>& ownerOf);

}  // namespace vantorel

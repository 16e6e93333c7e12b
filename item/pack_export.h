// The data packs that the program writes: one for each item or one for the whole batch, as the
// user chose, with the folder of its pictures beside it. For the item's worker.
#pragma once

#include "toolkit/data_pack.h"

namespace vantorel {

class ItemDownload;

// Where the pictures of the item's pack go, each as "NAME.tbi". Ends in "\".
Text PackPictureFolder(const ItemDownload& item);
// Puts this product into the pack, in front of those that the batch has had before.
// An item that has failed is left out.
void AddToPack(ItemDownload& item, const PackedProduct& product);

}  // namespace vantorel

// What is kept in writing of an item: its record file "下图记录.txt" and its row in the batch's
// table "下图记录.xls". Both follow the record options.
#pragma once

#include <map>

#include "fetch/picture_saver.h"
#include "item/picture_kinds.h"

namespace vantorel {

enum class RecordStyle {
  kNone,
  kMainOnly,
  kPlain,  // main and SKU pictures
  kFull,   // description pictures too
};

// What the record file says of a picture beside its place on disk.
struct RecordedAs {
  Text label, address;
};
inline RecordedAs ByPosition(const SavedPicture& picture) {
  return {NumberText(picture.position), picture.address};
}

class ItemRecord {
 public:
  // Sites may record another form of an address than the one that was read.
  std::function<Text(const Text&)> recordedForm;

  void Add(Kind kind, const SavedPicture& picture, const RecordedAs& as, RecordStyle style);
  // The text of the record file; empty when the options ask for none.
  Text FileText(TextView title, TextView link, TextView belowLink, RecordStyle style) const;
  // The addresses of a kind, newest first, each followed by "|".
  Text Addresses(Kind kind) const;

 private:
  struct Block {
    Text entries, addresses;
  };
  std::map<Kind, Block> blocks_;
};

// One item in the batch's table, in the order of its columns; texts are as a page writes them.
struct RecordRow {
  Text shop, title, link, mainAddresses, skuAddresses, price, number;
  Text choices;  // what the buyer chooses from; a column without a title, where there are any
};
void AddRecordRow(const RecordRow& row);  // to the batch's table

}  // namespace vantorel

// What the batch tells a downloader about the line that it is at: a copy, made for each item.
#pragma once

#include <chrono>
#include <memory>
#include <optional>
#include <set>

#include "fetch/file_claims.h"
#include "fetch/folder_record.h"
#include "fetch/trouble.h"
#include "item/batch_files.h"
#include "toolkit/text.h"

namespace vantorel {

// What the items of one batch share.
struct BatchMemory {
  FileClaims files;  // item folders, and the files of items that have no folder of their own
  BatchFiles tablesAndPack;
  Shared<std::map<Text, Text>> tables;  // rows of the tables that sites keep, by file name
  RecordsInMemory records;              // of a folder that no later batch comes to
  Shared<std::optional<FolderRecord>> saveFolder;  // read once a batch, for it may be long
};

struct BatchLine {
  Text currentUrl;           // the link, normalised
  Text boxLine;              // the line as it stands in the link box
  Text progressLabel;        // "3/120"
  int lineNumber = 1;        // among the links of the batch
  int lineNumberWidth = 1;   // digits of the number of links
  int positionInFolder = 1;  // since the last subfolder marker line
  int nextLinkIndex = 1;     // among all lines, marker lines included
  Text batchPath;            // save folder and batch folder, ends in "\"
  Text batchFolderName;      // empty: the user wants no batch folder
  Text batchTag;             // then it stands in the names of files that belong to the batch
  Text subfolderName;        // of the last marker line, or empty
  std::shared_ptr<BatchMemory> batch = std::make_shared<BatchMemory>();

  // Where the records of folders below `batchPath` are; nullptr: in files, for later batches.
  RecordsInMemory* records() const { return batchFolderName.empty() ? nullptr : &batch->records; }

  // Of a table or data pack of the whole batch; the ending is left to the caller. Without a batch
  // folder the name takes the tag, or it would replace the file of the batch before.
  Text PathOfBatchFile(TextView name) const {
    return batchPath + name + (batchFolderName.empty() ? "_" + batchTag : Text());
  }
};

// What an item is whole without. The batch adds up those of the same words.
struct ItemRemark {
  Text words;        // "缺少手机详情", said of a number of items
  int pictures = 0;  // with any, the words are said of them: "张动图保持原样"
};

// How a line ended.
struct LineOutcome {
  Trouble trouble = Trouble::kNone;  // with any, the link stays in the box and out of the history
  Text words;                        // in place of the trouble's own, where more is known
  std::vector<ItemRemark> remarks;
  int newFiles = 0;
  std::set<Text> tables;               // of the batch that hold the item, its data pack too
  std::chrono::milliseconds pause{0};  // the least time before the next link
};

// Where the user watches an item download. Called from the item's worker.
class ItemDisplay {
 public:
  virtual void ShowStatus(TextView text) = 0;
  virtual void ShowNotice(TextView text) = 0;  // the count of new files, or what takes long
  virtual void ShowProgress(int percent) = 0;

 protected:
  ~ItemDisplay() = default;
};

}  // namespace vantorel

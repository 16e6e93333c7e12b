// A batch: the links of the main window's box, one after another. Its state lives on the window
// thread; a downloader gets a copy of what it needs (BatchLine) and reports how its line ended.
#pragma once

#include <functional>

#include "batch/batch_links.h"
#include "item/batch_line.h"
#include "platform/window.h"

namespace vantorel {

class ItemDownload;
using Scraper = void (*)(ItemDownload& item);

// Which downloader a link goes to. It may put a better address in the link's place.
struct Route {
  const char* site = "";
  Scraper scrape;
};
using Router = Route (*)(Text& link);
void UseRouter(Router router);  // before the first batch

// The download button and Ctrl+Enter in the link box: starts a batch, or asks the running one
// to end after the item that is running.
void StartBatchDownload();
// The batch timer: takes one line and starts its downloader.
void DownloadDispatcher();
// Keys of the link box; false swallows the key.
bool UrlBoxKeyDown(const Key& key);

// From the worker, as the last thing of its item.
void FinishLine(const BatchLine& line, const LineOutcome& outcome);
// A whole item's link leaves the box and enters the history, where the user wants that, once the
// tables and the data pack on disk hold the item. Also for the program's end, when all is written.
void LetFinishedLinksLeave();

}  // namespace vantorel

// The link box of the main window: what fills, tidies and empties it. Its list survives a restart.
#pragma once

#include "shell/main_window.h"

namespace vantorel {

// Adds what the box doesn't hold yet. Links without a marker go above its first one, or they would
// be saved in that subfolder. Any thread.
void AddLinks(TextView links);
// What stood in the box comes back with Ctrl+Z.
void ReplaceLinks(TextView links);
// Not while a batch runs: what it fails to download stays in the box, where the user is told to
// look for it.
bool MayReplaceLinks();
// When the copied text holds the word, its lines go to the end of a box of links and the clipboard
// is emptied. What stands in the box already is left where it is.
void TakeCopiedLinks(EditBox& box, const Text& copied, TextView word);
// For a tool that takes links from the clipboard itself.
void StopMainClipboardCapture();
// Each with its line break, the last one too: what is pasted behind it is a link of its own.
Text AsLines(const std::vector<Text>& lines);

// Takes those lines out of the box, or of what it has left when the window has closed. Rewriting a
// long list costs more than downloading a small item, so links that finish in quick succession
// leave together, a moment later. Window thread.
void RemoveFinishedLinks(const std::vector<Text>& lines);
void RemoveFinishedLinksNow();

// "历史下图.txt": the links that batches have finished.
Text HistoryFile();
void OpenDownloadHistory();  // with the user's own program
// Under a name that the user chooses.
void SaveUrlBox();
// With the links of the last run, while the window opens.
void LoadUrlBox();

// Its events, for the window's constructor.
void BindLinkBox(MainWindow& window);

}  // namespace vantorel

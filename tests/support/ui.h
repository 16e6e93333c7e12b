// Uses a window as its user would: the mouse hits what lies on top at that point, keys go to
// what has the focus, and what is disabled or blocked by a modal window hears nothing. On the
// window thread; every step returns when what it caused has been handled.
#pragma once

#include <chrono>
#include <functional>
#include <vector>

#include "platform/window.h"

namespace vantorel {

void Click(const Unit& unit);
void RightClick(const Unit& unit);
void RightClick(const Window& window, int left, int top);  // on its own surface
void DoubleClick(const Unit& unit);
void MoveMouse(const Window& window, int left, int top);
void Drag(const Unit& unit, int right, int down);  // takes its middle that far

// Behind what the box holds.
void Type(const EditBox& box, TextView text);
void TypeAnew(const EditBox& box, TextView text);
// "Ctrl+Return", "F6": to what has the focus in the window.
void Press(const Window& window, TextView keys);

void ChooseItem(const DropList& list, TextView item);
void ClickRow(const ListView& list, int row);
void DoubleClickRow(const ListView& list, int row);
void TickRow(const ListView& list, int row);  // or clears its tick
void ClickTitle(const ListView& list, int column);

// Opens the menus above the entry one after another; a popup menu must be open.
void ChooseEntry(const MenuEntry& entry);
void DropFiles(const Unit& unit, const std::vector<Text>& files);
void DropText(const Unit& unit, TextView format, TextView text);  // "text/uri-list"
void AskToClose(const Window& window);  // by the close button of its frame

// Handles events until the condition holds; false when the time is over.
bool WaitUntil(const std::function<bool()>& condition,
               std::chrono::milliseconds most = std::chrono::seconds(10));

// What opens a modal window returns only when that one is closed. Say before what the user
// does in it; the test fails when it is still open after that.
void WhenOpen(Window& window, std::function<void()> steps);

// Captions that reach into another unit or out of their group, and those that are narrowed to
// fit their button.
std::vector<Text> CaptionsWithoutRoom(const Window& window);

// What the window shows now, as a PNG file.
void SaveView(const Window& window, TextView path);

}  // namespace vantorel

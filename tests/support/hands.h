// Mouse and keyboard on real widgets: what ui.h and seen_window.h are made of.
#pragma once

#include <QComboBox>
#include <QTreeView>
#include <QWindow>

#include "toolkit/text.h"

namespace vantorel {

enum class Mouse { kClick, kDoubleClick, kRightClick };

void BringToFront(QWindow* window);
void Use(Mouse how, QWidget* widget, QPoint at);
void Type(QWidget* box, TextView text);
void TypeAnew(QWidget* box, TextView text);
void ChooseItem(QComboBox* box, TextView item);
void TickRow(QTreeView* view, int row);

}  // namespace vantorel

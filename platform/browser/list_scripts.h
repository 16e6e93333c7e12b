// The scripts behind BrowserView::LookAtList, PressInList, CardsOfList and LinksBehindCards.
#pragma once

#include <QString>

#include "platform/browser_view.h"

namespace vantorel {

// A function of ("none" | "on" | "end" | "turn", number of cards known, selector of the cards,
// selector of what leads on, selector of a count, words on what leads on…) that returns the members
// of a ListOnPage as JSON.
const QString& LookAtListScript();
ListOnPage ListIn(const Text& reply);
// A function of (selector of the cards, selector of what may be clicked, word on it, words of a
// sort bar…) that clicks, and returns "" where there is nothing to click.
const QString& PressScript();

// Functions of (selector of the cards, index of the first one, index behind the last one) that
// return a text for each card: as JSON its HTML, and as lines where a click on it leads. The second
// one runs among the page's own scripts, whose window.open it replaces meanwhile.
const QString& CardsScript();
const QString& ClickScript();

}  // namespace vantorel

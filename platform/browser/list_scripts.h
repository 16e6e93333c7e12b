// The scripts behind BrowserView::LookAtList, CardsOfList and LinksBehindCards.
#pragma once

#include <QString>

namespace vantorel {

// A function of ("none" | "on" | "end" | "turn", number of cards known, selector of the cards,
// selector of what leads on, words on it…) that returns the members of a ListOnPage as JSON.
const QString& LookAtListScript();

// Functions of (selector of the cards, index of the first one) that return a text for each card:
// as JSON its HTML, and as lines where a click on it leads. The second one runs among the page's
// own scripts, whose window.open it replaces meanwhile.
const QString& CardsScript();
const QString& ClickScript();

}  // namespace vantorel

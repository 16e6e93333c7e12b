// A web page inside a window. Its cookies are those of every HTTP read (cookies.h); what sites
// keep beside them stays between runs, where only the user can read it.
//
// The browser starts with the first page that is opened. It opens http and https only, and plain
// http only where https can't be had. It asks nothing of the user while its window is hidden.
// Windows that a page opens after a click (a QR code, another account) stand above its own and
// close with it.
#pragma once

#include "platform/window.h"

namespace vantorel {

// The page itself, data or a script that a page has asked for.
struct AskedByPage {
  int number = 0;      // counted from 1 on each page
  Text kind;           // its address without the parts that hold digits; empty for the page itself
  bool isOwn = false;  // data of the site itself
  enum State { kUnderWay, kCame, kFailed } state = kUnderWay;
};

struct PageActivity {
  // What is under way, and what has come or failed since the last look.
  std::vector<AskedByPage> requests;
  // Its site still owes it data; or something else is on its way, pictures in the window too, of
  // which the last has come a moment ago.
  bool isBusy = false;
  // It may draw more: its site owes it data, or has sent some a moment ago.
  bool mayDraw = false;
  // Data of its site that the line or a server's error has cost it since it was opened: the
  // addresses, without queries and the parts that hold digits.
  std::vector<Text> lostData;
  // What the middle of the window shows: the address of a frame, and the HTML of a dialog that lies
  // over the page.
  Text frameOnTop, wordsOnTop;
};

// Elements of a page as they are at this moment.
struct PartOfPage : PageActivity {
  // Empty when there are none. Addresses of pictures are whole. Of what the page hides only the
  // pictures are kept. An innermost element that takes up no height has the attribute "data-flat".
  Text html;
  Text inView;                   // the innermost elements of it that are in the window
  bool goesOn = false;           // below the window
  bool picturesLoading = false;  // of those in the window
  int widestPicture = 0;         // in pixels of its file
};
// The last two go on by most of a window's height; kOnInPage begins anew behind the page's end.
enum class Scroll { kNone, kToPart, kOnInPart, kOnInPage };

// A list that scripts of a page draw, as it is at this moment.
struct ListMarks {
  Text card;  // a CSS selector of its entries
  // What leads on: the first element of that selector below the first entry which has one of these
  // words on it, and nothing more but signs and figures ("下一页 >"), or that number alone. Without
  // words any one. None that leads to another page of the site.
  Text next;
  std::vector<Text> words;
  Text count = {};  // a CSS selector of what says how many entries there are
};
struct ListOnPage : PageActivity {
  bool isThere = false;  // the page has replied
  // In their order, each by what doesn't change on it: its number, else its link or its words. Two
  // that look alike differ by their places. Below what leads on stands nothing of the list.
  std::vector<Text> entries;
  int first = 0;  // index of the first one among all that the selector finds
  int count = 0;  // 0 where the page doesn't say it
  enum Next { kNone, kOff, kOn } next = kNone;
  bool goesOn = false;  // below the window, after kOn
};
// On by most of a window's height, or back by half of it; to the end of the list, or that of the
// page; to the top; a click on what leads on.
enum class ListMove { kNone, kOn, kBack, kToList, kToBottom, kToTop, kTurn };

class BrowserView : public Unit {
 public:
  BrowserView(Container* on, Place place);

  // Return at once. "http://" is put in front of an address without a scheme. The page is always
  // read anew, never taken from a cache.
  void Navigate(TextView url);
  void Reload();
  Text url() const;     // of the page that is shown or on its way
  bool loaded() const;  // it has arrived, with its pictures and frames
  // In its place came nothing or a server's error, or the page's own process has ended.
  bool isLost() const;
  // It has asked for another page, which has not begun to arrive.
  bool isLeaving() const;
  // When the user last typed, clicked or moved the mouse in its window, or in one that the page has
  // opened. Long ago: never.
  std::chrono::steady_clock::time_point lastInput() const;

  // The page is asked: a worker waits for the reply, the window thread handles events meanwhile.
  // Empty when there is no page, none that arrived, or only a part of its text so far.
  Text PageSource();  // as the browser writes it down now
  // From the next opening of its window on PageActivity tells more than what lies over the page.
  void WatchActivity();
  // Scrolls, also in a hidden window, and tells of all elements that a CSS selector finds: the
  // first of the selectors that finds any.
  PartOfPage LookAt(const std::vector<Text>& selectors, Scroll scroll);

  // `known`: entries of a list that grows, which stood there before; -1 for others. What comes
  // elsewhere than they stand is another list's once more have come among them. Works in a hidden
  // window too.
  ListOnPage LookAtList(const ListMarks& marks, ListMove move, int known = -1);
  // Clicks an element of that selector with the word on it. Without a selector it is one of the bar
  // above the entries that sorts them, which has several of the words of `bar`, and always the
  // first. False where there is none, or it leads to another page.
  bool PressInList(const Text& card, const Text& selector, const Text& word,
                   const std::vector<Text>& bar = {});
  // The HTML of the cards from one index up to another.
  std::vector<Text> CardsOfList(const Text& card, int first, int end);
  // Where a click on each of them leads; empty where it leads nowhere. Nothing is opened.
  std::vector<Text> LinksBehindCards(const Text& card, int first, int end);
  Text VisibleWords();  // in lines

  // Types a text into the empty box of that name or id, on every page of the site that opens
  // from now on. The site is a domain; frames that belong to it count too.
  void FillIn(TextView site, TextView name, TextView text);

  std::function<void()> onChange;  // url() or loaded() is another now
};

}  // namespace vantorel

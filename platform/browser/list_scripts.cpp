/*
 * Builds the JavaScript that reads a list of cards in a page, moves it on, presses its sort words
 * and collects where its cards lead. Each script is the text of a whole function, put together on
 * the first call and then kept, so the returned references stay good. Two of them share helpers,
 * which are pasted in as source behind the opening brace. Between two looks the state lives in the
 * page's own global object, as rowBefore and placeOfNext, and so goes when the page does.
 */
#include "platform/browser/list_scripts.h"

#include "platform/browser/page_activity.h"

namespace vantorel {
namespace {

using namespace Qt::StringLiterals;

// Helpers for finding a node by its words. With the word "下一页", a node "下一页" gives 2 and "下一页 >"
// gives 1, as both come down to the same letters. A word without letters, such as "12", can only
// match exactly, or it would equal whatever has no letters. A text of 100 characters or more
// counts as empty, which keeps out large containers. innermost takes the first node in the page
// that holds no other candidate.
const QString& WordFunctions() {
  static const QString functions =
      uR"(
  // 2: the very word; 1: the same but for signs and figures, as "下一页 >".
  const letters = text => text.replace(/[^\p{L}]/gu, '');
  const says = (node, word) => {
    const text = node.textContent.length < 100 ? node.textContent.replace(/\s+/g, ' ').trim() : '';
    return text == word ? 2 : letters(word) && letters(text) == letters(word) ? 1 : 0;
  };
  const innermost = nodes => nodes.find(node => !nodes.some(o => o != node && node.contains(o)));
  const isAfter = (node, other) =>
      other.compareDocumentPosition(node) & Node.DOCUMENT_POSITION_FOLLOWING;
  const leadsAway = (node, partOf) => {
    const link = node.closest('a[href]');
    return link && /^http/.test(link.protocol) && partOf(link) != partOf(location);
  };
)"_s;
  return functions;
}

}  // namespace

// Looks first and moves afterwards: cards, row, next and goesOn tell how things stood before this
// call scrolls or clicks. The running sum is noted behind the card numbered `known`, so with 20
// known cards and 40 present, start is "20:" and the sum so far, which can be compared with an
// earlier row. With fewer cards, or none known, start is empty. Of the counts the largest is
// taken: "1,234 件" loses its comma and gives 1234, and no match gives 0.
const QString& LookAtListScript() {
  // isNew, isTurned, isMoved and waitsInVain are not defined in the body, so LookFunctions() has
  // to come before it. They are called ahead of the scrolling or the click, whose handlers may
  // change the page at once. For "end", a box that is already at its bottom goes back half a
  // screen, so that its end can come into view again.
  static const QString script = u"function(move, known, card, next, count, ...words) {"_s +
                                LookFunctions() + WordFunctions() +
                                uR"(
  const page = document.scrollingElement || document.documentElement;
  const cards = [...document.querySelectorAll(card)];

  // A lazy picture, a countdown or a number of sales may change while the card stays the same.
  const face = (card, at) => {
    // Of a card that is known by its picture alone, the words are around that.
    const isShared = node => [cards[at - 1], cards[at + 1]].some(o => o && node.contains(o));
    while (!card.textContent.trim() && card.parentElement && !isShared(card.parentElement)) {
      card = card.parentElement;
    }
    return [card, ...card.querySelectorAll('img, [title], [href]')]
               .map(node => [node.src, node.title, node.getAttribute('href')]).join() +
           card.textContent.replace(/[\d\s]+/g, '');
  };
  let sum = 7, start = '';
  cards.forEach((card, at) => {
    for (const c of face(card, at) + '\n') sum = (sum * 31 + c.codePointAt(0)) % 4294967291;
    if (at + 1 == known) start = known + ':' + sum;
  });
  const row = cards.length + ':' + sum;

  // What leads on, by the words on it ("下一页 >", "加载更多"), or by the number alone ("12"). That
  // of the list is the first below it, and leads to no other page of the site. At the end it may
  // be gone, while some other part of the page has one: so its place is remembered.
  const last = cards.at(-1);
  const place = globalThis.placeOfNext && placeOfNext.isConnected ? placeOfNext : document;
  const leads = !next || !last ? null : innermost([...document.querySelectorAll(next)].filter(
      node => place.contains(node) && isAfter(node, last) && !last.contains(node) &&
              node.getClientRects().length &&
              !leadsAway(node, ({host, pathname}) => host + pathname) &&
              (!words.length || words.some(word => says(node, word)))));
  if (leads) {
    globalThis.placeOfNext = leads;
    while (!placeOfNext.contains(last)) placeOfNext = placeOfNext.parentElement;
  }
  const isOff = node => {
    const style = getComputedStyle(node);
    return node.disabled || node.getAttribute('aria-disabled') == 'true' ||
           [...node.classList, ...node.parentElement.classList].some(
               name => /(^|[-_a-z])disabled?(--|__|$)/i.test(name) && !name.includes(':')) ||
           style.cursor == 'not-allowed' || style.color == 'rgb(204, 204, 204)' ||
           /没有更多|没有了|到底了|no more/i.test(node.textContent);
  };
  const state = !leads ? 'none' : isOff(leads) ? 'off' : 'on';

  // Lists also scroll inside an element of their own.
  const boxes = [page];
  for (let box = last; box; box = box.parentElement) {
    if (box != page && box.scrollHeight > box.clientHeight + 1 && box.clientHeight > 100 &&
        getComputedStyle(box).overflowY != 'visible') boxes.push(box);
  }
  const hasMore = box => box.scrollTop + box.clientHeight < box.scrollHeight - 2;
  const by = (box, screens) => box.scrollBy(
      {top: screens * Math.min(box.clientHeight, innerHeight), behavior: 'instant'});
  const goesOn = boxes.some(hasMore);
  if (row != globalThis.rowBefore) isNew();
  globalThis.rowBefore = row;
  if (move == 'turn') isTurned();
  if (move == 'end' || move == 'on') isMoved();
  if (move == 'give up') waitsInVain();
  if (move == 'on') boxes.filter(hasMore).forEach(box => by(box, 0.8));
  // What loads more may listen for the moment at which the end comes into view.
  // Entries that have come since are looked at before the next ones are asked for.
  if (move == 'end' && cards.length <= known) boxes.forEach(box => by(box, hasMore(box) ? 1e6 : -0.5));
  if (move == 'turn' && state == 'on') leads.click();

  const counts = !count ? [] : [...document.querySelectorAll(count)].map(
      node => +(node.textContent.replace(/(\d),(?=\d{3})/g, '$1').match(/\d+/) || 0));
  return JSON.stringify({cards: cards.length, row, start, next: state, goesOn: +goesOn,
                         isBusy: +isBusy(), isBroken: +isBroken(), count: Math.max(0, ...counts), ...onTop(cards)});
})"_s;
  return script;
}

// Without a selector the sort bar is found by its words. Visible matches above the first card are
// gathered, and from the last of them the search climbs until one element holds two different
// words. That element counts only if it has the first word of `bar` and not the first card;
// without a card nothing is found. An exact match is preferred to one by letters alone. A link may
// differ from the current address only behind "#", while the look above also lets the query
// differ, as page numbers often stand there.
const QString& PressScript() {
  static const QString script = u"function(card, selector, word, ...bar) {"_s + LookFunctions() +
                                WordFunctions() +
                                uR"(
  const inBar = () => {
    const first = document.querySelector(card), found = [];
    const texts = document.createTreeWalker(document.body, NodeFilter.SHOW_TEXT);
    while (first && texts.nextNode() && isAfter(first, texts.currentNode)) {
      const node = texts.currentNode.parentElement;
      if (bar.some(word => says(node, word)) && node.getClientRects().length) found.push(node);
    }
    const wordsIn = box => bar.filter(word => found.some(node => box.contains(node) && says(node, word)));
    let box = found.at(-1);
    while (box && wordsIn(box).length < 2) box = box.parentElement;
    // A shop's own buttons and menus have some of the words too, but none sorts by price.
    const isBar = box && !box.contains(first) && wordsIn(box).includes(bar[0]);
    return isBar ? found.filter(node => box.contains(node)) : [];
  };
  const nodes = selector ? [...document.querySelectorAll(selector)] : inBar();
  const [node] = nodes.filter(node => says(node, word) &&
                                      !leadsAway(node, ({href}) => href.split('#')[0]))
                      .sort((one, other) => says(other, word) - says(one, word));
  if (!node) return '';
  isTurned();
  node.click();
  return '1';
})"_s;
  return script;
}

// `first` counts from zero: with 50 cards and 20 given, the last 30 are returned. Beyond the end
// the array is empty. JSON keeps the cards apart although their HTML may have line breaks.
const QString& CardsScript() {
  static const QString script =
      uR"(function(card, first) {
  return JSON.stringify([...document.querySelectorAll(card)].slice(first).map(c => c.outerHTML));
})"_s;
  return script;
}

// Clicks each card from `first` on and notes the address instead of going there. A card that leads
// nowhere gives an empty line, so line and card keep the same position: a, nothing, b comes back
// as "a", "" and "b". The first address wins, and one that differs from the page only behind "#"
// doesn't count.
const QString& ClickScript() {
  // A page may lead on by a link, window.open, a link's click() or its location, so each way has
  // its own catch. The picture is clicked first, and the card itself only if that gave nothing.
  // Addresses count only while click() runs, and `finally` gives the page its own functions back
  // even when something throws.
  static const QString script =
      uR"(function(card, first) {
  let link = '';
  const take = url => {
    try {
      const {protocol, href} = new URL(url, document.baseURI);
      const isHere = href.split('#')[0] == location.href.split('#')[0];
      if (/^http/.test(protocol) && !isHere) link = link || href;
    } catch {}
  };
  // In place of the new window: a page may open an empty one and give it its address afterwards.
  const place = {assign: take, replace: take, set href(url) { take(url); }};
  const opened = {closed: false, opener: null, focus() {}, blur() {}, close() {},
                  get location() { return place; }, set location(url) { take(url); }};
  const onClick = event => {
    const anchor = event.composedPath().find(node => node.href && node.tagName == 'A');
    if (anchor && !event.defaultPrevented) take(anchor.href);
    event.preventDefault();
  };
  const onNavigate = event => {
    take(event.destination.url);
    if (event.cancelable) event.preventDefault();
  };
  const open = window.open, click = HTMLAnchorElement.prototype.click;
  window.open = url => { take(url); return opened; };
  HTMLAnchorElement.prototype.click = function() { take(this.href); };
  addEventListener('click', onClick);
  if (window.navigation) navigation.addEventListener('navigate', onNavigate);
  const links = [];
  try {
    for (const c of [...document.querySelectorAll(card)].slice(first)) {
      link = '';
      // The page listens on the card or on a part of it.
      for (const node of [c.querySelector('img'), c]) if (node && !link) node.click();
      links.push(link);
    }
  } finally {
    window.open = open;
    HTMLAnchorElement.prototype.click = click;
    removeEventListener('click', onClick);
    if (window.navigation) navigation.removeEventListener('navigate', onNavigate);
  }
  return links.join('\n');
})"_s;
  return script;
}

}  // namespace vantorel

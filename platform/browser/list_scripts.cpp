#include "platform/browser/list_scripts.h"

namespace vantorel {

using namespace Qt::StringLiterals;

const QString& LookAtListScript() {
  static const QString script =
      uR"(function(move, known, card, next, ...words) {
  const page = document.scrollingElement || document.documentElement;
  const cards = [...document.querySelectorAll(card)];

  // A lazy picture, a countdown or a number of sales may change while the card stays the same.
  const face = card => {
    // Of a card that is known by its picture alone, the words are around that.
    while (!card.textContent.trim() && card.parentElement) card = card.parentElement;
    return [card, ...card.querySelectorAll('img, [title], [href]')]
               .map(node => [node.src, node.title, node.getAttribute('href')]).join() +
           card.textContent.replace(/[\d\s]+/g, '');
  };
  const mark = cards => {
    let sum = 7;
    for (const c of cards.map(face).join('\n')) sum = (sum * 31 + c.codePointAt(0)) % 4294967291;
    return cards.length + ':' + sum;
  };

  // What leads on, by the words on it ("下一页 >", "加载更多"), or by the number alone ("12").
  const letters = text => text.replace(/[^\p{L}]/gu, '');
  const says = (node, word) => {
    const text = node.textContent.length < 100 ? node.textContent.replace(/\s+/g, ' ').trim() : '';
    return text == word ? 2 : letters(word) && letters(text) == letters(word) ? 1 : 0;
  };
  const match = node => !words.length || Math.max(...words.map(word => says(node, word)));
  const seen = !next ? [] : [...document.querySelectorAll(next)].filter(
      node => node.getClientRects().length && !cards.some(card => card.contains(node)) &&
              match(node));
  const best = Math.max(...seen.map(match));
  const found = seen.filter(node => match(node) == best);
  const leads = found.find(node => !found.some(o => o != node && node.contains(o)));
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
  for (let box = cards.at(-1); box; box = box.parentElement) {
    if (box != page && box.scrollHeight > box.clientHeight + 1 && box.clientHeight > 100 &&
        getComputedStyle(box).overflowY != 'visible') boxes.push(box);
  }
  const hasMore = box => box.scrollTop + box.clientHeight < box.scrollHeight - 2;
  const by = (box, screens) => box.scrollBy(
      {top: screens * Math.min(box.clientHeight, innerHeight), behavior: 'instant'});
  const goesOn = boxes.some(hasMore);
  if (move == 'on') boxes.filter(hasMore).forEach(box => by(box, 0.8));
  // What loads more may listen for the moment at which the end comes into view.
  // Entries that have come since are looked at before the next ones are asked for.
  if (move == 'end' && cards.length <= known) boxes.forEach(box => by(box, hasMore(box) ? 1e6 : -0.5));
  if (move == 'turn' && state == 'on') leads.click();

  return JSON.stringify({cards: cards.length, row: mark(cards), start: mark(cards.slice(0, known)),
                         next: state, goesOn: +goesOn});
})"_s;
  return script;
}

const QString& CardsScript() {
  static const QString script =
      uR"(function(card, first) {
  return JSON.stringify([...document.querySelectorAll(card)].slice(first).map(c => c.outerHTML));
})"_s;
  return script;
}

const QString& ClickScript() {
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

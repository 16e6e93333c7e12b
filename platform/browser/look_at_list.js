// Moves (by the names of ListMove) and returns the members of a ListOnPage. `known`: entries of a
// list that grows, else -1. `card`, `next` and `count` are selectors, `words` those on what leads on.
function run(move, known, card, next, count, ...words) {
  const page = document.scrollingElement || document.documentElement;
  const all = [...document.querySelectorAll(card)];
  const parentOf = (node, other) => {
    while (!node.contains(other)) node = node.parentElement;
    return node;
  };

  // What stands below the bar of its pages isn't the list's, also once the bar has gone, as long as
  // the list beside it still stands: a page may be drawn anew at each turn. Nor is what had come
  // elsewhere when the list grew on in its own place, as "you may like". So their places are
  // remembered, and where those are gone or empty the cards that were left out.
  const list = globalThis.theList ||= {others: new Set};
  if (!list.beside?.some(node => node.isConnected)) list.end = null;
  if (!list.bar?.isConnected) list.bar = null;
  if (!list.box?.isConnected) list.box = null;
  const isPlaced = card => (!list.end || list.end.comparePoint(card, 0) < 0) &&
                           (!list.box || list.box.contains(card));
  const listed = () => {
    const placed = list.end || list.box ? all.filter(isPlaced) : [];
    return placed.length ? placed : all.filter(card => !list.others.has(card));
  };
  let cards = listed();

  // What leads on, by the words on it ("下一页 >", "加载更多"), or by the number alone ("12"): the
  // first below the first entry. It leads to no other page of the site.
  const leads = !next || !cards[0] ? null : innermost([...document.querySelectorAll(next)].filter(
      node => (list.bar || document).contains(node) && isAfter(node, cards[0]) &&
              node.getClientRects().length &&
              !leadsAway(node, ({host, pathname}) => host + pathname) &&
              (!words.length || words.some(word => says(node, word))) &&
              !cards.some(card => card.contains(node))));
  if (leads) {
    // The first card may be one of "you may like", above all of the list.
    let part = leads;
    while (!all.some(card => part.parentElement.contains(card))) part = part.parentElement;
    list.bar = part.parentElement;
    list.end = new Range;
    list.end.setStartBefore(part);
    cards = listed();
    let beside = cards.at(-1);
    while (!beside.parentElement.contains(part)) beside = beside.parentElement;
    list.beside = [part, beside];
  }
  if (known > 0 && cards.length > known) {
    const box = parentOf(cards[0], cards[known - 1]), inside = cards.filter(card => box.contains(card));
    if (inside.length == known) list.hasOthers = true;
    else if (list.hasOthers) cards = inside, list.box = box;
  } else {
    list.hasOthers = false;
  }

  if (cards.length && (list.end || list.box)) {
    list.others = new Set(all);
    for (const card of cards) list.others.delete(card);
  }

  const isOff = node => {
    const style = getComputedStyle(node);
    return node.disabled || node.getAttribute('aria-disabled') == 'true' ||
           [...node.classList, ...node.parentElement.classList].some(
               name => /(^|[-_a-z])disabled?(--|__|$)/i.test(name) && !name.includes(':')) ||
           style.cursor == 'not-allowed' || style.color == 'rgb(204, 204, 204)' ||
           /没有更多|没有了|到底了|no more/i.test(node.textContent);
  };
  // Any words may stand below a list that grows. Only "加载中" promises more.
  const promises = leads && (known < 0 || /加载|loading/i.test(leads.textContent));
  const state = !leads ? 'none' : isOff(leads) ? 'off' : promises ? 'on' : 'none';

  // An entry is known by what doesn't change: a number of its own, else its link, its title or its
  // longest words. Pictures come late, and prices, sales and countdowns go on. What names a card is
  // kept until something else in it changes.
  const withoutFigures = text => text.replace(/[\d\s]+/g, '');
  const wordsIn = nodes => withoutFigures([...nodes].map(node => node.data ?? '<>').join(''));
  const isNews = ({type, target, attributeName, oldValue, removedNodes, addedNodes}) =>
      type == 'attributes' ? !/^(style|class|src)/.test(attributeName)
      : type == 'characterData' ? withoutFigures(oldValue) != wordsIn([target])
      : [...addedNodes].some(node => node.children) || wordsIn(removedNodes) != wordsIn(addedNodes);
  if (!list.names) {
    list.names = new WeakMap;
    new MutationObserver(changes => {
      for (let {target} of changes.filter(isNews)) {
        for (; target; target = target.parentNode) if (list.names.has(target)) list.names.get(target).isOld = true;
      }
    }).observe(document, {subtree: true, childList: true, attributes: true, characterDataOldValue: true});
  }
  const longest = html => html.split(/<[^>]*>/).reduce(
      ([words, length], text) => {
        const letters = withoutFigures(text).length;
        return letters > length ? [text, letters] : [words, length];
      }, ['', 0])[0];
  const namesIn = (face, before) => {
    const isPicture = word => /\.(jpe?g|png|gif|webp|avif)\b/i.test(word);
    const html = face.outerHTML.replace(/[^"'()\s]+/g, word => isPicture(word) ? '' : word);
    const [, name] = html.match(/\bhref="(?:https?:)?(?:\/\/[^\/"]+)?(\/[^"?#]+)/) ||
                     html.match(/\btitle="([^"]+)/) || [];
    const words = longest(html), hasKept = before && withoutFigures(before.words) == withoutFigures(words);
    return {name, words: hasKept ? before.words : words,
            numbers: new Set(html.replace(/>[^<]*/g, '>').match(/\d{8,}/g))};
  };
  const isShared = (node, at) => [cards[at - 1], cards[at + 1]].some(o => o && node.contains(o));
  const names = cards.map((card, at) => {
    // Of a card that is only a picture, the words are around that.
    while (!card.textContent.trim() && card.parentElement && !isShared(card.parentElement, at)) {
      card = card.parentElement;
    }
    const known = list.names.get(card);
    if (!known || known.isOld) list.names.set(card, namesIn(card, known));
    return list.names.get(card);
  });
  const owners = new Map();
  for (const {numbers} of names) for (const number of numbers) owners.set(number, (owners.get(number) || 0) + 1);
  const nameOf = ({numbers, name, words}, at) =>
      [...numbers].find(number => owners.get(number) == 1) || name || words || cards[at].src || '';
  const times = new Map();
  const entries = names.map(nameOf).map(name => {
    times.set(name, (times.get(name) || 0) + 1);
    return name + '#' + times.get(name);
  });

  // Lists also scroll inside an element of their own.
  const last = cards.at(-1), boxes = [page];
  for (let box = last; box; box = box.parentElement) {
    if (box != page && box.scrollHeight > box.clientHeight + 1 && box.clientHeight > 100 &&
        getComputedStyle(box).overflowY != 'visible') boxes.push(box);
  }
  const hasMore = box => box && box.scrollTop + box.clientHeight < box.scrollHeight - 2;
  const by = (box, screens) => box.scrollBy(
      {top: screens * Math.min(box.clientHeight, innerHeight), behavior: 'instant'});
  // Beyond its bar a list's end is out of view again, and may load no more.
  const isBarInView = leads && leads.getBoundingClientRect().top < innerHeight;
  const onward = move != 'on' ? [] : boxes.filter(
      box => hasMore(box) && !(isBarInView && box.contains(leads)));
  const told = activity(cards);
  onward.forEach(box => by(box, 0.8));
  const screens = {back: -0.5, top: -1e6, bottom: 1e6}[move];
  if (screens) boxes.forEach(box => by(box, screens));
  if (move == 'list' && last) last.scrollIntoView({behavior: 'instant'});
  if (move == 'turn' && state == 'on') leads.click();

  // Not "1.2万件", "999+" or "近7天上新 70".
  const countIn = text => +(text.match(/^\D*(\d+)(?![万千+])\D*$/) || [])[1] || 0;
  const counts = !count ? [] : [...document.querySelectorAll(count)].map(
      node => countIn(node.textContent.replace(/(\d),(?=\d{3})/g, '$1')));
  return JSON.stringify({...told, entries, first: all.indexOf(cards[0]), next: state,
                         goesOn: +(onward.length > 0), count: Math.max(0, ...counts)});
}

// Clicks what has the word on it: an element of the selector, or without one of the bar that sorts the
// entries. Returns "" where there is none.
function run(card, selector, word, ...bar) {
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
  node.click();
  return '1';
}

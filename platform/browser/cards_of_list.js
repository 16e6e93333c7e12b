// The HTML of the cards from one index up to another.
function run(card, first, end) {
  return JSON.stringify([...document.querySelectorAll(card)].slice(first, end).map(c => c.outerHTML));
}

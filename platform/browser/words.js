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

// Scrolls ("none", "to", "on" or "around") and returns the members of a PartOfPage, of the first selector
// that finds any.
function run(scroll, ...selectors) {
  const page = document.scrollingElement || document.documentElement;
  const matches = selectors.map(selector => [...document.querySelectorAll(selector)])
                           .find(found => found.length) || [];
  const parts = matches.filter(part => !matches.some(o => o != part && o.contains(part)));
  const placed = parts.filter(part => part.getClientRects().length);

  // Pages also scroll inside an element of their own, or fold a long part away in one.
  const scrolls = box => box != page && box.scrollHeight > box.clientHeight + 1 &&
                         box.clientHeight > 100 && getComputedStyle(box).overflowY != 'visible';
  const boxesAround = part => !part ? [page]
      : [...(scrolls(part) ? [part] : []), ...boxesAround(part.parentElement)];
  const hasMore = box => box.scrollTop + box.clientHeight < box.scrollHeight - 1;
  const move = (box, screens) => box.scrollBy(
      {top: screens * Math.min(box.clientHeight, innerHeight), behavior: 'instant'});
  // The box that has to move for more of the part to be seen.
  const boxToMove = () => {
    const last = placed[placed.length - 1];
    const end = box => box == page ? innerHeight : box.getBoundingClientRect().bottom;
    return last && boxesAround(last).find(box => hasMore(box) &&
        (box == last || last.getBoundingClientRect().bottom > end(box) - 50));
  };

  if (scroll == 'to' && placed.length) {
    placed[0].scrollIntoView({behavior: 'instant'});
    if (placed[0].getBoundingClientRect().top < 50) move(page, -0.15);
  } else if (scroll == 'on') {
    const box = boxToMove();
    if (box) move(box, 0.8);
  } else if (scroll != 'none') {
    const boxes = page.scrollHeight > page.clientHeight + 1
        ? [page] : [...document.querySelectorAll('*')].filter(scrolls);
    for (const box of boxes) move(box, hasMore(box) ? 0.8 : -box.scrollHeight);
  }

  // Copies belong to a document of their own, where no picture is fetched.
  const apart = document.implementation.createHTMLDocument('');
  let inView = '', widestPicture = 0, picturesLoading = false;
  const copy = (node, isHidden) => {
    const twin = apart.importNode(node, false);
    if (node.nodeType != Node.ELEMENT_NODE) return isHidden ? [] : [twin];
    const isPicture = node.tagName == 'IMG';
    isHidden ||= !parts.includes(node) && node.tagName != 'AREA' &&
                 getComputedStyle(node).display == 'none';
    const inside = [...(node.shadowRoot || node).childNodes].flatMap(n => copy(n, isHidden));
    if (isHidden && !isPicture) return inside;
    twin.append(...inside);
    if (twin.children.length) return [twin];
    const {top, bottom, height} = node.getBoundingClientRect();
    const isInView = !isHidden && bottom > 0 && top < innerHeight;
    if (height <= 2) twin.setAttribute('data-flat', '1');
    for (const name of isPicture ? ['src', 'data-src'] : []) {
      const address = node.getAttribute(name) || '';
      try {
        if (/[./]/.test(address)) twin.setAttribute(name, new URL(address, document.baseURI));
      } catch {}
    }
    if (isPicture) widestPicture = Math.max(widestPicture, node.naturalWidth);
    if (isPicture && isInView && !node.complete) picturesLoading = true;
    if (isInView) inView += twin.outerHTML;
    return [twin];
  };
  const html = parts.map(part => copy(part, false)[0].outerHTML).join('');
  return JSON.stringify({...activity(parts), html, inView, widestPicture,
                         picturesLoading: +picturesLoading, goesOn: +!!boxToMove()});
}

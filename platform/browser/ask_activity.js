// For the scripts that look at a page, which run apart from its own, and so speak to activity.js by
// events: the members of a PageActivity. `wanted` are elements.
const activity = wanted => {
  let told = {};
  const hear = ({detail}) => { told = JSON.parse(detail); };
  addEventListener('page-tells', hear);
  dispatchEvent(new Event('page-is-asked'));
  removeEventListener('page-tells', hear);
  const middle = document.elementFromPoint(innerWidth / 2, innerHeight / 2);
  let box = middle;
  while (box && getComputedStyle(box).position != 'fixed') box = box.parentElement;
  return {...told, frameOnTop: middle?.tagName == 'IFRAME' ? middle.src : '',
          wordsOnTop: box && !wanted.some(node => box.contains(node)) ? box.outerHTML : ''};
};

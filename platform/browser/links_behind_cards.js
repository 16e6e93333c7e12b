// Where a click on each of those cards leads, in lines. Runs among the page's own scripts, whose
// window.open it replaces meanwhile.
function run(card, first, end) {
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
    for (const c of [...document.querySelectorAll(card)].slice(first, end)) {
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
}

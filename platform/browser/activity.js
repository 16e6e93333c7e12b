// What the page asks for. Runs before the page's own scripts, and among them; ask_activity.js asks it.
(() => {
  const kUnderWay = 0, kCame = 1, kFailed = 2;
  const requests = new Map();
  const site = location.hostname.split('.').slice(-2).join('.');
  const kSilence = 8000;
  let count = 0, news = performance.now(), lastDrawn = 0;
  const lostData = new Set();

  // What a page asks for again and again is a clock and draws nothing new.
  const kClock = 4, times = {};
  const isClock = kind => (times[kind] = (times[kind] || 0) + 1) >= kClock;

  // "…?page=2&t=17" and "…?page=3&t=18" ask for the same.
  const kindOf = url => url.split(/%..|[^\p{L}\d.]+/u).filter(part => !/\d/.test(part)).join(' ');
  const begins = (request, address, isData) => {
    try {
      const url = new URL(address, document.baseURI);
      if (!/^http/.test(url.protocol)) return;
      const isOwn = isData && url.hostname.endsWith(site), kind = kindOf(url.href);
      news = performance.now();
      requests.set(request, {number: ++count, kind, isOwn: +isOwn, state: kUnderWay,
                             mayDraw: isOwn && !isClock(kind), source: kindOf(url.host + url.pathname)});
    } catch {}
  };
  // `status` is 0 where the line has lost it. Only what was lost by the line or by a server's error
  // may come when the page is opened anew: a counter that is refused (403) always is.
  const ends = (request, status = 200) => {
    const known = requests.get(request);
    if (!known || known.state) return;
    news = performance.now();
    if (known.mayDraw) lastDrawn = news;
    known.state = !status || (status >= 400 && status != 404) ? kFailed : kCame;
    if (known.isOwn && (!status || status >= 500)) lostData.add(known.source);
  };

  requests.set(document, {number: ++count, kind: '', isOwn: 0, state: kUnderWay});
  addEventListener('DOMContentLoaded', () => ends(document));

  // As the page knows them, but for what they tell here.
  const listen = (owner, name, apply) => { owner[name] = new Proxy(owner[name], {apply}); };
  const addresses = new WeakMap();
  listen(XMLHttpRequest.prototype, 'open', (open, request, texts) => {
    addresses.set(request, texts[1]);
    return Reflect.apply(open, request, texts);
  });
  listen(XMLHttpRequest.prototype, 'send', (send, request, texts) => {
    begins(request, addresses.get(request), true);
    for (const end of ['load', 'abort', 'error', 'timeout']) {
      request.addEventListener(end, () => ends(request, end == 'abort' ? 200 : request.status), {once: true});
    }
    try {
      return Reflect.apply(send, request, texts);
    } catch (error) {
      ends(request);
      throw error;
    }
  });
  listen(window, 'fetch', (fetch, self, texts) => {
    const reply = Reflect.apply(fetch, self, texts);
    begins(reply, texts[0] && texts[0].url || texts[0], true);
    reply.then(async came => {
      const isData = /json|text|script/.test(came.headers.get('Content-Type'));
      if (isData && came.body) await came.clone().body.pipeTo(new WritableStream());
      ends(reply, came.status || 200);  // 0 where the page may not know it
    }).catch(error => ends(reply, error.name == 'AbortError' ? 200 : 0));
    return reply;
  });
  // Data also come as scripts. Whether any other one ever runs isn't sure.
  new MutationObserver(changes => {
    if (document.readyState == 'loading') news = performance.now();
    for (const node of changes.flatMap(change => [...change.addedNodes])) {
      if (node.tagName != 'SCRIPT' || !node.src) continue;
      begins(node, node.src, /callback=|jsonp/i.test(node.src));
      node.addEventListener('load', () => ends(node));
      node.addEventListener('error', () => ends(node, 0));
    }
  }).observe(document, {childList: true, subtree: true});

  const isPictureComing = () => [...document.images].some(picture => {
    if (picture.complete) return false;
    const {top, bottom, width} = picture.getBoundingClientRect();
    return width && bottom > 0 && top < innerHeight;
  });
  for (const end of ['load', 'error']) {
    addEventListener(end, ({target}) => { if (target.tagName == 'IMG') news = performance.now(); }, true);
  }

  // An advert may never come. Only of what the site itself was asked for is it sure that it belongs
  // to the page.
  addEventListener('page-is-asked', () => {
    const told = [...requests.values()], open = told.filter(one => !one.state);
    const isBusy = open.some(one => one.isOwn) ||
        (performance.now() - news < kSilence && (open.length || isPictureComing()));
    // What has come a moment ago may still be at work.
    const mayDraw = open.some(one => one.mayDraw) || performance.now() - lastDrawn < 1000;
    dispatchEvent(new CustomEvent('page-tells', {detail: JSON.stringify(
        {requests: told, isBusy: +!!isBusy, mayDraw: +mayDraw, lostData: [...lostData]})}));
    for (const [request, {state}] of requests) if (state) requests.delete(request);
  });
})()

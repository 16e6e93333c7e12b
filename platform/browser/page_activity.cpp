/*
 * Holds two scripts as text that speak to each other through events on the window. The first wraps
 * XMLHttpRequest and fetch, watches the document for added script elements, and keeps requests in
 * `waiting` from their start to their end. The second gives the scripts that look at a page short
 * functions for asking and telling the first. A question is a cancelable event, and a listener
 * says yes with preventDefault(), which makes dispatchEvent return false. Dispatch is synchronous,
 * so the answer is there at once. Where the first script doesn't run, nobody objects and both
 * questions come out as no.
 */
#include "platform/browser/page_activity.h"

namespace vantorel {

using namespace Qt::StringLiterals;

// A page script that got hold of the original functions before this ran would ask unseen. Each
// request is filed under its own object, the XMLHttpRequest, the promise or the script element,
// and `ends` does nothing for one that is not in `waiting`, so those passed over by `begins` need
// no care later. `begins` passes over what starts more than 5 seconds after the last news or move,
// and names answered three times since the last page-is-new: the fourth counts as a counter.
const QString& ActivityScript() {
  // Names drop the parts with digits: "list/7?page=2&by=new" becomes "list,by=new". A fetch of
  // data ends only when a clone of its body has been read through, which leaves the page its own
  // body to read. Requests of the site itself keep the page busy without limit, others only until
  // 8 seconds after the last news. When waiting was in vain, a name whose answer once came within
  // a second before page-is-new marks the page as broken; other names are ignored from then on.
  static const QString script =
      uR"((() => {
  const waiting = new Map(), answers = new Map(), inVain = new Set(), bringers = new Set();
  const site = location.hostname.split('.').slice(-2).join('.');
  let news = performance.now(), moved = news, isBroken = false;
  let lastAnswer = {name: '', at: 0};

  // What is asked for long after anything has happened has nothing to do with it.
  const kTied = 5000;
  const isSilentFor = (time, since = news) => performance.now() - since > time;
  // "…?page=2&t=17" and "…?page=3&t=18" ask for the same.
  const nameOf = url => url.split(/[?&/]/).filter(part => !/\d/.test(part)).join();
  const isCounter = name => answers.get(name) > 2 || inVain.has(name);
  const begins = (request, address, isSure) => {
    try {
      const url = new URL(address, document.baseURI), name = nameOf(url.href);
      if (!/^http/.test(url.protocol) || isCounter(name)) return;
      if (isSilentFor(kTied, Math.max(news, moved))) return;
      news = performance.now();
      waiting.set(request, {name, isOwn: isSure && url.hostname.endsWith(site)});
    } catch {}
  };
  const ends = (request, isRefused = false) => {
    const {name, isOwn} = waiting.get(request) || {};
    if (!waiting.delete(request)) return;
    if (isOwn) isBroken = isRefused;
    lastAnswer = {name, at: performance.now()};
    news = performance.now();
    answers.set(name, (answers.get(name) || 0) + 1);
  };

  // As the page knows them, but for what they tell here.
  const listen = (owner, name, apply) => { owner[name] = new Proxy(owner[name], {apply}); };
  const addresses = new WeakMap();
  listen(XMLHttpRequest.prototype, 'open', (open, request, texts) => {
    addresses.set(request, texts[1]);
    return Reflect.apply(open, request, texts);
  });
  listen(XMLHttpRequest.prototype, 'send', (send, request, texts) => {
    begins(request, addresses.get(request), true);
    request.addEventListener('loadend', () => ends(request, request.status >= 500), {once: true});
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
      ends(reply, came.status >= 500);
    }).catch(() => ends(reply));
    return reply;
  });
  // Data also come as scripts. Whether any other one ever runs isn't sure.
  new MutationObserver(changes => {
    if (document.readyState == 'loading') news = performance.now();
    for (const node of changes.flatMap(change => [...change.addedNodes])) {
      if (node.tagName != 'SCRIPT' || !node.src) continue;
      begins(node, node.src, /callback=|jsonp/i.test(node.src));
      node.addEventListener('load', () => ends(node));
      node.addEventListener('error', () => ends(node, true));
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

  // An advert may never come, and a counter asks for ever. Only of what the site itself was asked
  // for is it sure that it belongs to the page.
  const kSilence = 8000;
  addEventListener('page-is-busy', event => {
    const open = [...waiting.values()].filter(one => !isCounter(one.name));
    const others = () => open.length || document.readyState == 'loading' || isPictureComing();
    if (open.some(one => one.isOwn) || (!isSilentFor(kSilence) && others())) {
      event.preventDefault();
    }
  });
  addEventListener('page-is-broken', event => isBroken && event.preventDefault());
  addEventListener('page-is-moved', () => { moved = performance.now(); });
  addEventListener('page-is-new', () => {
    if (!isSilentFor(1000, lastAnswer.at)) bringers.add(lastAnswer.name);
    answers.clear();
    isBroken = false;
    news = performance.now();
  });
  addEventListener('page-is-turned', () => waiting.clear());
  addEventListener('page-waits-in-vain', () => {
    for (const {name} of waiting.values()) {
      if (bringers.has(name)) isBroken = true;
      else inVain.add(name);
    }
    waiting.clear();
  });
})())"_s;
  return script;
}

// These events carry no data, only a name, which must match a listener in ActivityScript() to the
// letter. isTurned() relies on isNew() being true, which holds because that event can't be
// canceled; only then are the open requests forgotten.
const QString& LookFunctions() {
  // onTop climbs from the element in the middle of the window to the nearest one with a fixed
  // position. Without one both members are empty. A box that contains one of the `wanted` elements
  // is no obstacle, so its HTML is left out.
  static const QString functions =
      uR"(
  const isBusy = () => !dispatchEvent(new Event('page-is-busy', {cancelable: true}));
  const isBroken = () => !dispatchEvent(new Event('page-is-broken', {cancelable: true}));
  const isMoved = () => dispatchEvent(new Event('page-is-moved'));
  const isNew = () => dispatchEvent(new Event('page-is-new'));
  const isTurned = () => isNew() && dispatchEvent(new Event('page-is-turned'));
  const waitsInVain = () => dispatchEvent(new Event('page-waits-in-vain'));
  const onTop = wanted => {
    const middle = document.elementFromPoint(innerWidth / 2, innerHeight / 2);
    let box = middle;
    while (box && getComputedStyle(box).position != 'fixed') box = box.parentElement;
    return {frameOnTop: box && middle.tagName == 'IFRAME' ? middle.src : '',
            wordsOnTop: box && !wanted.some(node => box.contains(node)) ? box.outerHTML : ''};
  };
)"_s;
  return functions;
}

}  // namespace vantorel

// The HTML of the page, or "" while only a part of it is there. Qt's own toHtml() gives an empty page
// until the last picture and advert have come.
function run() {
  // A page that is written anew once it has loaded stays "loading".
  if (document.readyState != 'loading' || performance.timing.loadEventEnd) {
    return document.documentElement.outerHTML;
  }
  // Nothing behind a script is read before that has come, and a tracker's may never come. What
  // stands there is then taken from what the server sends to whoever asks once more.
  // Scripts that other scripts have added hold nothing up.
  const scripts = document.querySelectorAll('script[src]:not([defer], [type=module])');
  const holder = [...scripts].filter(script => !script.async &&
                                               !performance.getEntriesByName(script.src).length).at(-1);
  if (!holder) return '';
  if (globalThis.holderBefore != holder) {
    globalThis.holderBefore = holder;
    globalThis.heldSince = performance.now();
  }
  if (!globalThis.asSent && performance.now() - heldSince > 5000) {
    globalThis.asSent = new XMLHttpRequest();
    asSent.open('GET', location.href);
    asSent.responseType = 'document';
    asSent.send();
  }
  if (!globalThis.asSent || !asSent.response) return '';
  const sent = asSent.response.documentElement.outerHTML, html = document.documentElement.outerHTML;
  const end = sent.indexOf(holder.outerHTML);
  return end < 0 ? '' : html.slice(0, html.lastIndexOf(holder.outerHTML)) + sent.slice(end);
}

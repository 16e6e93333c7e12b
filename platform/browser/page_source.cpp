/*
 * Keeps a script that returns the page's HTML, or "" as long as it can't. If loading hangs at a
 * script element, it asks the server for the page once more and joins both texts at that element.
 */
#include "platform/browser/page_source.h"

namespace vantorel {

using namespace Qt::StringLiterals;

// Qt's own toHtml() gives an empty page until the last picture and advert have come.
const QString& PageSourceScript() {
  // Its memory lies in globals of the page, so it must be called repeatedly: one call notes the
  // holding script, one more than 5 seconds later sends the request, and a later one finds the
  // response. The live HTML is taken up to the holder's last occurrence and the sent HTML from its
  // first, so the holder itself stands there once. If the sent text lacks it, the result stays "".
  static const QString script =
      uR"(function() {
  // A page that is written anew once it has loaded stays "loading".
  if (document.readyState != 'loading' || performance.timing.loadEventEnd) {
    return document.documentElement.outerHTML;
  }
  // Nothing behind a script is read before that has come, and a tracker's may never come. What
  // stands there is then taken from what the server sends to whoever asks once more.
  const all = document.getElementsByTagName('*'), last = all[all.length - 1];
  const isHeld = last.matches('script[src]:not([async], [defer], [type=module])') &&
                 !performance.getEntriesByName(last.src).length;
  if (isHeld && globalThis.holder != last) {
    globalThis.holder = last;
    globalThis.heldSince = performance.now();
  }
  if (isHeld && !globalThis.asSent && performance.now() - heldSince > 5000) {
    globalThis.asSent = new XMLHttpRequest();
    asSent.open('GET', location.href);
    asSent.responseType = 'document';
    asSent.send();
  }
  if (!isHeld || !globalThis.asSent || !asSent.response) return '';
  const sent = asSent.response.documentElement.outerHTML, holder = last.outerHTML;
  const end = sent.indexOf(holder), html = document.documentElement.outerHTML;
  return end < 0 ? '' : html.slice(0, html.lastIndexOf(holder)) + sent.slice(end);
})"_s;
  return script;
}

}  // namespace vantorel

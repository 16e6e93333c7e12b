#include "platform/browser/page_source.h"

namespace vantorel {

using namespace Qt::StringLiterals;

// Qt's own toHtml() gives an empty page until the last picture and advert have come.
const QString& PageSourceScript() {
  static const QString script =
      uR"(function() {
  // Nothing behind a script is read before that has come, and a tracker's may never come. One that
  // is only slow holds the page up for less time.
  const isHeldForGood = () => {
    const all = document.getElementsByTagName('*'), last = all[all.length - 1];
    if (!last.matches('script[src]:not([async], [defer], [type=module])')) return false;
    if (performance.getEntriesByName(last.src).length) return false;  // it has come
    if (globalThis.holder != last) {
      globalThis.holder = last;
      globalThis.heldSince = performance.now();
    }
    return performance.now() - heldSince > 15000;
  };
  // A page that is written anew once it has loaded stays "loading".
  const isRead = document.readyState != 'loading' || performance.timing.loadEventEnd > 0;
  return isRead || isHeldForGood() ? document.documentElement.outerHTML : '';
})"_s;
  return script;
}

}  // namespace vantorel

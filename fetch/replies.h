// What a reply is: the one that was asked for, or something in its place. Shops throttle with
// status 200 (a "系统繁忙" page, an error in JSON, an empty body, a script that leads to a login),
// so a reply means "there is none" or "this is the end" only when it bears its own sign:
//
//   const Page list = Known(ReadOnce(url), "\"comments\"");  // there even when it has no entries
//   if (list.failed()) return Say(TroubleText(list.trouble));
//
// Pure functions; any thread.
#pragma once

#include <functional>
#include <initializer_list>

#include "fetch/trouble.h"
#include "toolkit/text.h"

namespace vantorel {

struct Page {
  Text text;  // empty unless it came whole and with a status of success
  Trouble trouble = Trouble::kNone;
  Text url;                // after redirects, where that is known
  bool isRefused = false;  // by a status that the same question would only bring again

  bool failed() const { return trouble != Trouble::kNone; }
};

// How the reply that was asked for is known, with entries or without: a description's wrapper, a
// list's frame or JSON key. A word, one of several words (in any letter case), or a test of the
// text. It has no default, so that no reader can leave it out.
class Sign {
 public:
  Sign(const char* word) : Sign({TextView(word)}) {}
  Sign(TextView word) : Sign({word}) {}
  Sign(std::initializer_list<TextView> anyOf);
  template <class Test>
  requires std::is_invocable_r_v<bool, const Test&, const Text&> Sign(Test test)
      : test_(std::move(test)) {}
  Sign() = delete;

  bool IsOn(const Text& reply) const { return !reply.empty() && test_(reply); }

 private:
  std::function<bool(const Text&)> test_;
};

// The sign of a description that comes without any wrapper: markup that is no notice, login or
// error page. Take it only where the site sends nothing better to go by.
bool IsBareMarkup(const Text& reply);
// The same for sites whose descriptions are never pages of their own: there a page with words and a
// logo or two is a notice, whatever it says.
bool IsFragment(const Text& reply);

// The page if it came and bears the sign; else no text, and the reason.
Page Known(Page page, const Sign& sign);

// The rest is for pages on which nothing was found. Ask only then: good pages link to logins, and
// a title may hold any word.

// The page's own trouble, else kLoginNeeded, kBusy or kGone where it says so, else kNotRecognised.
Trouble WhyNothingOn(const Page& page);
// Of any site: a login form, a slider or captcha, a script that leads to one, or its JSON form.
bool IsLoginOrCheck(const Page& page);
// That, or a page with words that good pages have too ("登录</span>"). Worth a look in the browser.
bool MayBeLoginOrCheck(const Page& page);
// A dialog over a page. Harmless ones have most words of a login too: "Choose your location. Sign
// in to see your addresses".
bool IsLayerOfLoginOrCheck(TextView layer);

}  // namespace vantorel

// How a page without entries is known for a list's own: the page behind its last one, a search
// without hits, an empty category. Anything else has come in the list's place. Pure functions.
#pragma once

#include "fetch/json_replies.h"
#include "fetch/replies.h"

namespace vantorel {

// Of a page on which no entry was found. Trouble::kNone when it is the list's own: it bears the
// sign, says "没有找到相关商品" or the like, or has `listTitle`, the <title> of a page with
// entries.
Trouble WhyNoEntriesOn(const Page& page, const Sign& sign, TextView listTitle = {});
// Of a page that should lead to a list and doesn't; never Trouble::kNone.
Trouble WhyNoListOn(const Page& page);
// False for a site that is dead or busy and for a page that is gone: a browser gets no more.
bool MayHelpToLogIn(Trouble why);

// Whether a page of a list says that another follows: a "下一页" that leads somewhere, or
// "has_more":true.
bool SaysNextFollows(const Text& page);
// "更多商品登录后即可查看"
bool SaysLoginShowsMore(const Text& page);

// For a list that its site gives to its own scripts only by now: what comes in its place says so,
// unless it is a login or a notice.
Trouble OrNotOffered(Trouble why);

// For an interface, which may leave its key out where it has no entries: {"ok":true,"data":{}}.
Sign OrEmptyJson(Sign sign);
// For a site that has no frame to go by: only its words and its title tell.
inline const Sign kNoFrame = [](const Text&) { return false; };

}  // namespace vantorel

// What a reply in JSON, bare or as "name({…})", says of itself, whichever site has sent it. Pure
// functions.
#pragma once

#include "fetch/replies.h"
#include "toolkit/json.h"

namespace vantorel {

// True for JSON, and not for a page whose scripts hold some.
bool IsJson(TextView reply);

// What JSON holds, or the objects of a page: some interfaces answer with a page of the site, which
// has the same data in a script.
std::vector<Json> DataIn(const Text& reply);

// {"success":false}, {"code":500,"data":[]}, or a message such as "人太多了" where nothing says
// that the request succeeded.
bool IsErrorInJson(const Text& reply);

// The sign of an interface's reply without entries: it tells of no error, and either holds an
// empty list or says that it succeeded.
bool IsOrderlyJson(const Text& reply);

// JSON that tells of no error, as "{}". For interfaces that leave their key out when they have
// nothing to list.
bool IsDataWithoutError(const Text& reply);

// The sign of an interface that has no entries: "key":[] or "key":null.
Sign EmptyListAt(TextView key);

// True where a page of a list says that another follows, as {"list":[],"has_more":1} does.
bool SaysMoreFollows(const Text& reply);

// JSON or a text in a call, as show("<p>…</p>"), that ends in its middle. It may bear its sign all
// the same: a reply without a stated length arrives as whole wherever it breaks off.
bool IsCutJson(TextView reply);

}  // namespace vantorel

// The texts of the web: addresses, header lines and cookies. Pure functions for any thread.
#pragma once

#include "toolkit/text.h"

namespace vantorel {

// In lower case. `mainDomainOnly` keeps the last two labels; the port stays when asked for.
Text GetUrlHost(TextView url, bool mainDomainOnly = false, bool keepPort = false);
// The scheme's own port where the address names none.
int GetUrlPort(TextView url);
// Path, query and fragment; begins with "/".
Text GetUrlPath(TextView url);
// What stands behind the last "/", without a query; ".jpg" is added where there is no extension.
Text FileNameFromUrl(TextView url);
// Everything from an "http" up to the next double quote, whatever lies between, in order.
std::vector<Text> QuotedAddresses(TextView text);
// "%41" as the byte it stands for. A "%" without two hexadecimal digits stays, and so does "+".
// The bytes are in the encoding of the page that the text came from.
Bytes PercentDecode(TextView text);

// Of a header line: what stands in front of the first ":" and behind it, both trimmed. Empty
// without a ":".
Text HeaderName(TextView line);
Text HeaderValue(TextView line);
// "content-type: x" as "Content-Type: x". Lines without a ":" go; no line break ends the block.
Text NormaliseHeaderNames(TextView headers);

// Cookie texts are "name=value" items with ";" between them. What is new replaces what is stored
// under the same name; "name=deleted" removes it. `stored` becomes the result, and both texts
// lose all their blanks.
Text MergeCookies(Text& stored, Text& fresh);
// The name of one item; an item without "=" is its own name.
Text CookieName(TextView item);
// Of the first cookie with that name, in any letter case.
Text FindCookieValue(TextView cookies, TextView name);
// "name=value" with the name as given, or only the value; nothing when there is none.
Text PickCookie(TextView cookies, TextView name, bool valueOnly = false);

// The address in front of its "?" and its "#".
Text UpToQuery(TextView address);
// The value of the first field of that name, compared whole and in any letter case: "7" for "id" of
// "…?sid=5&ID=7#top". Empty without one.
Text FieldOf(TextView address, TextView name);

}  // namespace vantorel

// Lists of links (or words), one a line, as they stand in the link boxes. Pure functions for any
// thread.
#pragma once

#include <functional>
#include <vector>

#include "toolkit/text.h"

namespace vantorel {

// Keeps the first of equal lines, compared as wholes but for blanks at their ends. Lines that
// name a subfolder ("-------->name<--------") all stay, empty ones go; no line break ends the
// result.
Text RemoveDuplicateLines(TextView lines);

// "-------->name<--------": the links below it are saved in a subfolder of that name.
inline constexpr TextView kMarkerStart = "-------->", kMarkerEnd = "<--------";
bool IsMarkerLine(TextView line);

// A data pack on this disk stands among the links by its path.
bool IsPackPath(TextView line);

// "http://a.com", "//a.com/1", "www.a.com", "a.com/1" and "a.com?id=1", but neither "2.5/3" nor
// "1.jpg".
bool BeginsAddress(TextView text);
// Whether there is something to download, and not only what else was copied with it: "59.9包邮".
bool HoldsLink(TextView line);

// What was pasted, one link a line, whatever stands between two: blanks and tabs of a table, words
// and marks of a chat, or nothing. A marker has its own line too. The title in front of a link
// stays with it, and what stands behind it ("XL 2件") goes: a blank ends an address, unless it is
// plainly broken there ("…/item.htm ?id=1"). No line has blanks at its ends.
std::vector<Text> LinkLines(TextView pasted);
// What a field for one address holds, without a title in front or words behind it.
Text AddressIn(TextView typed);
// Without the title in front of it: "红裙http://a.com/1".
Text WithoutTitle(TextView link);
// Beginning with "http://" whatever scheme it had or lacked, in any letter case, and its host in
// small letters: sites are told by it.
Text HttpLink(TextView link);

// Up to the first character that a box or another program may take for a line break.
TextView FirstLineOf(TextView text);

// Equal for two links exactly when they are the same link: titles, letter case and "http://" or
// "https://" don't count.
Text LinkKey(TextView link);
// One link a line, each once, and ended by a line break.
Text TidyLinks(TextView links);
// Both lists, tidied. Links in front of the first marker have no subfolder, and get none of the
// other list.
Text JoinedLinks(TextView a, TextView b);
// The list and what it doesn't hold yet. What it holds stays in its subfolder.
Text WithLinks(TextView list, TextView added);
// Without the links that are done, nor a marker whose last link is. A marker that had none stays:
// its links are still to come.
std::vector<Text> WithoutDone(const std::vector<Text>& lines,
                              const std::function<bool(const Text&)>& isDone);

}  // namespace vantorel

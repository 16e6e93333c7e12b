// Cleaning HTML that was cut out of a page. Texts that such markup isn't in come back as they
// are, but for blanks and line breaks where a routine says so. Pure functions for any thread.
#pragma once

#include "toolkit/elements.h"
#include "toolkit/search.h"

namespace vantorel {

// Everything from each opening marker to the closing one behind it goes. An opening marker that
// the next one follows before it is closed stays.
Text RemoveElements(TextView html, TextView open, TextView close,
                    Letters letters = Letters::kAnyCase);

// Each tag that begins so goes, whatever its attributes hold. One that nothing closes stays.
Text RemoveTags(TextView html, TextView open);

// The page without its styles and scripts: a class that they name is no place on it.
Text MarkupOf(TextView page);

// The text of a page's <title>, also where that tag has attributes or capitals.
Text TitleOf(TextView page);

// Plain text of what stands inside the first element with that mark (elements.h). Empty where there
// is none.
Text WordsIn(TextView page, TextView mark);

// Plain text: without tags, line breaks and tabs, runs of spaces shortened to one and "&amp;" as
// "&"; trimmed. A "<" that nothing closes takes the text up to the next one along.
Text StripHtmlTags(TextView html);
// Plain text on one line. Like StripHtmlTags, but a lone "<" or ">" and entities stay.
Text TrimLineBreaks(TextView html);
// The text on one line, trimmed; tags and runs of spaces stay.
Text RemoveLineBreaks(TextView text);

// Descriptions: without links and image maps. What a link encloses stays.
Text StripDetailLinks(TextView html);
// Descriptions: without links and all that they enclose, without pictures that carry an image
// map and without the map, empty paragraphs and backslashes.
Text CleanImageMaps(TextView html);
// Empties the list items that hold no address. The markers are those of an item, "<li" and
// "</li>". A text without any address stays as it is.
Text ClearUnlinkedListItems(TextView html, TextView opening, TextView closing);

// Browsers write down a quote within an attribute as "&quot;". Pages are searched as their sites
// write them: title='{"a":1}'.
Text QuotesAsSitesWriteThem(TextView html);

// What a character reference at the front of a text stands for: "&#39;" or "&#x27;".
struct NumberedCharacter {
  char32_t character = 0;  // 0: there is none
  size_t size = 0;         // of the reference
  bool isClosed = false;   // browsers take it without its ";" too
};
NumberedCharacter NumberedCharacterAt(TextView text);

// "&#x4F60;" and "%u4F60" as the characters that they stand for.
Text DecodeHexEntities(TextView text);
// A title as a browser shows it: "&amp;", "&nbsp;", "&ouml;", "&#39;" and their like as their
// characters, once ("&amp;lt;" is "&lt;"). All else stays, also "%20" and "\".
Text DecodeEntities(TextView text);

}  // namespace vantorel

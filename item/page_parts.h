// Parts of pages that come in many spellings: as sent or as a browser writes them down, with
// either kind of quotes or none. Pure functions; any thread.
#pragma once

#include <functional>
#include <vector>

#include "fetch/picture_saver.h"
#include "toolkit/text.h"

namespace vantorel {

// The first of ElementsWith, or nothing.
Text ElementWith(TextView page, TextView word);
// What the user reads of it, on one line.
Text TextOfElementWith(TextView page, TextView word);
Text FirstNotEmpty(std::initializer_list<Text> texts);
// What a buyer has typed, with a space for each line break.
Text OnOneLine(TextView text);

// WholeAddress, but "https:" stands before "//".
Text SecureAddress(TextView address, TextView base = {});
// The address that an <img> or <video> shows in the end: that of the first of the lazy attributes
// that holds one, else the real one of its sources (img_source.h).
Text SourceOf(TextView img, std::initializer_list<TextView> lazy = {});
// The pictures of the elements with that mark: the <img>s themselves, or the entries of a list,
// each with its first <img>. A picture's name is the first of the attributes that its own <img> or
// entry has; it may be empty.
std::vector<PictureToSave> PicturesWith(TextView html, TextView mark = "<img",
                                        std::initializer_list<TextView> names = {"title", "alt"});
// The file of the first <video> that names one.
Text VideoIn(TextView html);
// Each <img> as <img src="..."> with its size, its text and its image map, and with the address
// that `source` finds in its tag. One for which it finds none goes, and so do scripts.
Text WithPlainPictures(TextView html, const std::function<Text(const Text& img)>& source);

// A marker of several lines, written with CR LF, as the page ends its lines.
Text WithLineEndsOf(TextView page, TextView marker);

}  // namespace vantorel

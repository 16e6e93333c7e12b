// Between GBK texts and the encodings of the world outside.
//
// Bytes that mean nothing in their encoding and characters that GBK lacks become "?", but a
// no-break space becomes a space and the other yuan sign "￥". Zero bytes are left out of UTF-8
// and zero characters out of UTF-16; a byte-order mark at the beginning is no part of a text.
// All of these are pure functions and may be called from any thread.
#pragma once

#include <string>

#include "toolkit/text.h"

namespace vantorel {

// Names of files and what the user types may keep the characters that GBK lacks, as four-byte
// sequences of GB18030. Only the conversions below understand them.
enum class Lacking { kQuestionMark, kKept };

Text Utf8BytesToGbkText(const Bytes& utf8, Lacking lacking = Lacking::kQuestionMark);
Text Utf16BytesToAnsiText(const Bytes& utf16);  // little-endian
Text Utf16ToGbk(std::u16string_view utf16, Lacking lacking = Lacking::kQuestionMark);
// Says so, or can be nothing else. False for what is the same in GBK.
bool IsUtf8(const Bytes& bytes);
// A text file that the user hands in, in UTF-8 or GBK. Its lines are separated by CR LF
// afterwards, whatever separated them.
Text TextOfUserFile(const Bytes& content);

Bytes GbkToUtf8(TextView text);
std::u16string GbkToUtf16(TextView text);
// Takes the character off the front of the text, which must not be empty.
char32_t TakeCharacter(TextView& text);

}  // namespace vantorel

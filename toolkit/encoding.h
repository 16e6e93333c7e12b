// Between GBK texts and the encodings of the world outside.
//
// What GBK lacks ("ö", "⭐") comes in as the four bytes that GB18030 has for it, and goes out
// whole. Only bytes that mean nothing in their encoding become "?". Zero bytes are left out of
// UTF-8 and zero characters out of UTF-16; a byte-order mark at the beginning is no part of a text.
// All of these are pure functions and may be called from any thread.
#pragma once

#include <functional>
#include <string>

#include "toolkit/text.h"

namespace vantorel {

// Pages are full of no-break spaces and "¥", which become the space and the "￥" of GBK. Names of
// files and what the user types keep them.
enum class Alike { kReplaced, kKept };

Text Utf8BytesToGbkText(const Bytes& utf8, Alike alike = Alike::kReplaced);
Text Utf16BytesToAnsiText(const Bytes& utf16);  // little-endian
Text Utf16ToGbk(std::u16string_view utf16, Alike alike = Alike::kReplaced);
// Says so, or can be nothing else, though it may hold halves of characters. False for what is the
// same in GBK.
bool IsUtf8(const Bytes& bytes);
// A text file that the user hands in, in UTF-8, GBK or, with a byte-order mark, UTF-16. Its lines
// are separated by CR LF afterwards, whatever separated them.
Text TextOfUserFile(const Bytes& content);

Bytes GbkToUtf8(TextView text);
std::u16string GbkToUtf16(TextView text);
Text TextOfCharacter(char32_t character);  // as pages have it
// With something else for each character that GBK lacks, for who takes no more than GBK.
Text WithoutLacking(TextView text, const std::function<Text(char32_t)>& other);
// With "&#11088;" for it, which a browser shows as the character.
Text WithReferences(TextView html);
// Takes the character off the front of the text, which must not be empty.
char32_t TakeCharacter(TextView& text);

}  // namespace vantorel

// Texts as addresses and scripts write them: percent signs, Base64, backslashes. Pure functions
// for any thread.
#pragma once

#include "toolkit/text.h"

namespace vantorel {

// "%" and two capital hexadecimal digits a byte. The two encoders keep different characters
// as they are, and sites get the one that they are used to.
//
// Keeps digits, letters, ".", "-" and "_", but no second byte of a character.
Text UrlEncodeGbk(TextView text);
Text UrlEncodeGbk(const Bytes& utf8);
struct UrlEncoding {
  bool keepSafe = false;  // digits, letters, "." and "-" stay as they are
  bool utf8 = false;      // the bytes of the text's UTF-8 form
};
Text UrlEncodeText(TextView text, const UrlEncoding& encoding = {});

Text EncodeBase64(const Bytes& bytes);

// The text of a page's script: first the backslash escapes of a string literal, then "%u4F60",
// "\u4F60" and "%20". Nothing is ever run. "’" and "{$}" come out as "'" and a line break.
Text UnescapeViaScript(TextView text);
// The same for a text that holds "\u". Any other stays as it is, and so keeps its "%20".
Text UnescapeIfUnicode(TextView text);

}  // namespace vantorel

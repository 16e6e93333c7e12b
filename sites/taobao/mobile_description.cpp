#include "sites/taobao/mobile_description.h"

#include "sites/taobao/description_sources.h"
#include "sites/taobao/hosts.h"
#include "sites/taobao/picture_address.h"
#include "toolkit/html.h"
#include "toolkit/json.h"
#include "toolkit/search.h"

namespace vantorel {
namespace {

// Each picture with the size that stands behind it, if one does.
Text PicturesIn(TextView text) {
  Text pictures;
  for (const Text& piece : Pieces(text, "//")) {
    const Text address = "http://" + UpTo(UpTo(piece, "\""), "'");
    if (!MayBePicture(address)) continue;
    const Text width = GetTextBetween(piece, "width\":", ",");
    const Text height = UpTo(GetTextBetween(piece, "height\":", "}"), ",");
    pictures += "<img size=" + Remove(width + "x" + height, "\"") + ">" + address + "</img>";
  }
  return pictures;
}

}  // namespace

Text MobileDescriptionOnPage(TextView page) {
  const Text blocks = Join(Pieces(page, kMobileBlock, "]'"), "");
  // Pictures lead somewhere, often to a picture.
  return PicturesIn(RemoveElements(blocks, "url\":\"", "\"", Letters::kExact));
}

Text MobileDescriptionAddress(TextView page) {
  const Text server = "//" + Text(kStaticDescriptionHost) + "/";
  const Text path = GetTextBetween(page, server, "\"");
  return path.empty() ? Text() : "http:" + server + path;
}

Text MobileDescriptionInDocument(TextView document) {
  return PicturesIn(StripDetailLinks(DescriptionHtml(document)));
}

Text MobileDescriptionInReply(TextView reply) {
  constexpr Rewrite kRows[] = {{"\",\""}, {">//", ">http://"}, {"https://", "http://"}};
  return Rewritten(Piece(reply, "pages\":[\"", "\"],"), kRows);
}

bool IsMobileDescriptionReply(const Text& reply) {
  return Json::OfReply(reply) && ContainsAny(reply, {"pages\":[", "\"SUCCESS::"});
}

bool RefusesSignature(TextView reply) {
  // "ret":["FAIL_SYS_TOKEN_EMPTY::令牌为空"]
  const Text error = Piece(reply, "FAIL_SYS_", "\"");
  return ContainsAny(error, {"ILLEGAL_ACCESS", "TOKEN", "SIGN", "APPKEY"});
}

}  // namespace vantorel

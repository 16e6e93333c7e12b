#include "sites/taobao/mobile_description.h"

#include "fetch/json_replies.h"
#include "item/description.h"
#include "sites/taobao/description_sources.h"
#include "sites/taobao/hosts.h"
#include "sites/taobao/item_page.h"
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
  const Text blocks = WithoutBlanksAtColons(Join(Pieces(page, kMobileBlock, "]'"), ""));
  // Pictures lead somewhere, often to a picture.
  return PicturesIn(RemoveElements(blocks, "url\":\"", "\"", Letters::kExact));
}

Text MobileDescriptionAddress(TextView page) {
  const Text server = "//" + Text(kStaticDescriptionHost) + "/";
  const Text path = GetTextBetween(page, server, "\"");
  return path.empty() ? Text() : "http:" + server + path;
}

Text MobileDescriptionInDocument(TextView document) {
  const DescriptionPage page(WithWholeSources(StripDetailLinks(DescriptionHtml(document)), {}));
  Text pictures;
  for (size_t i = 0; i < page.addresses().size(); ++i) {
    const Text& address = page.addresses()[i];
    // Texts name pages: "微博 http://weibo.com/hong"
    if (!HasPictureEnding(address) && !page.IsForPicture(i)) continue;
    if (MayBePicture(address)) pictures += "<img size=x>" + address + "</img>";
  }
  return pictures;
}

Text MobileDescriptionInReply(TextView reply) {
  constexpr Rewrite kRows[] = {{">//", ">http://"}, {"https://", "http://"}};
  return Rewritten(Join(Json::OfReply(reply).Find("pages").texts(), ""), kRows);
}

bool IsMobileDescriptionReply(const Text& reply) {
  return !Json::OfReply(reply).Find("pages").texts().empty() || IsOrderlyJson(reply);
}

}  // namespace vantorel

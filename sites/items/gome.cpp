// 国美在线
#include "item/item_download.h"
#include "item/page_parts.h"
#include "item/signs.h"

namespace vantorel {
namespace {

Text FullSize(const Text& address) {
  return WholeAddress(Remove(Remove(address, "_800_pc"), "_50"));
}

constexpr Rewrite kDescriptionRewrites[] = {{"\r\n\r\n"},
                                            {"class='gomeImgLoad' "},
                                            {"align='absmiddle' "},
                                            {"charset=utf-8", "charset=gb2312"}};

// It comes as a script: jianjie("<p>…</p>")
Text DescriptionOf(const Text& reply) {
  if (reply.empty()) return {};
  constexpr TextView kCall = "jianjie";
  Text html = After(reply, kCall + Text("(\""));
  html = html.empty() ? reply : Text(html.substr(0, FindLast(html, "\")")));
  if (Contains(reply, kCall) && Contains(reply, "\\")) html = Json::Behind(reply, kCall).text();
  return "<!--Vantorel Halvecor软件-->\r\n" +
         Rewritten(WithoutPlaceholder(html, "/images/grey.gif"), kDescriptionRewrites);
}

}  // namespace

void ScrapeGomeItem(ItemDownload& item) {
  const Text page = item.ReadPage("rpic=", {.via = Via::kSession});
  item.Name({.title = UpTo(TitleOf(page), "-国美在线"),
             .layout = Layout::kSortedByBox,
             .slash = "-",
             .folder = "{idOrTitle}_Vantorel",
             .belowLink = "\r\n"},
            RecordStyle::kPlain);
  if (item.Begin(Kind::kMain)) {
    const Text gallery = item.InsideList(page, "pic-small j-gRbox j-pichover clearfix");
    item.SaveMain(Each(AttributesIn(gallery, "rpic"), FullSize));
  }
  if (item.Begin(Kind::kSku)) {
    const auto fullSize = [](const Text& address) { return Remove(address, "_60"); };
    const Text styles = item.InsideList(page, "id='booleanMainsale'", "</li>");
    item.SaveSku(Each(PicturesIn(styles, "gome-src", {}), WithHttp),
                 {.shrunk = true, .repeatsToo = true, .address = fullSize});
  }
  if (item.Begin(Kind::kDetail)) {
    constexpr TextView kKey = "htmlHref";
    const Text address = WholeAddress(Json::Behind(page, kKey).text());
    if (address.empty() && Contains(page, kKey)) item.verdict().FindPlace(Kind::kDetail);
    const Sign sign = AnyOf({"jianjie(", IsFragmentWithPictures});
    item.SaveDescription(DescriptionOf(address.empty() ? Text() : item.Read(address, sign)),
                         {.rewrites = kSchemeRewrites, .everyImg = true, .showsBackgrounds = true});
  }
  if (item.IsRecognised() && item.Begin(Kind::kOther, "其他图片")) {
    item.SaveOther(PicturesOnPage(page));
  }
}

}  // namespace vantorel

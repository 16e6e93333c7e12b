// 聚划算
#include "item/item_download.h"
#include "sites/taobao/hosts.h"
#include "toolkit/search.h"

namespace vantorel {
namespace {

constexpr TextView kJuDetailHost = "detail.ju.taobao.com";

// The description comes as a script, its addresses partly without quotes and scheme.
Text DescriptionOf(TextView script) {
  Text html = Remove(Remove(script, "var desc='"), "';");
  html = Replace(html, "\"//", "\"http://");
  html = Replace(html, "https://", "http://", Letters::kAnyCase);
  html = Replace(Replace(html, "=//", "=\"http://"), " //", " \"http://");
  for (TextView ending : {"jpg", "gif", "png", "jpeg", "html", "htm"}) {
    html = Replace(html, ending + Text(" "), ending + Text("\" "), Letters::kAnyCase);
  }
  return html;
}

}  // namespace

void ScrapeJuItem(ItemDownload& item) {
  const Text id = Piece(item.link(), "item_id=", "&");
  const Text address = "http://" + Text(kJuDetailHost) + "/home.htm?item_id=" + id;
  const Text page =
      item.UsePage(ReadUntil("thumbnails", address, {.encoding = Encoding::kGbk, .tries = 1}));
  item.Name({.title = TitleOf(page),
             .id = id,
             .slash = "-",
             .folder = "聚划算{id}_Vantorel",
             .shortcut = "聚划算ID：{id}",
             .markText = ""},
            RecordStyle::kMainOnly);
  if (item.Begin(Kind::kMain)) {
    std::vector<Text> pictures = Addresses(Piece(page, "thumbnails", "</ul>"), "big=\"");
    for (Text& picture : pictures) picture = WholeAddress(Remove(picture, "_Q90.jpg"));
    item.SaveMain(std::move(pictures));
  }
  const TextView host =
      Contains(page, kTaobaoDescriptionHost) ? kTaobaoDescriptionHost : kStaticDescriptionHost;
  const Text path = Piece(page, host, "\"");
  if (item.Begin(Kind::kDetail) && !id.empty() && !path.empty()) {
    const Text script = item.Read("http://" + Text(host) + path, {Encoding::kGbk});
    item.SaveDescription(DescriptionOf(script), {.rewrites = {}});
  }
}

}  // namespace vantorel

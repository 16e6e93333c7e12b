// 聚划算
#include "batch/hosts.h"
#include "batch/item_download.h"
#include "sites/items/items.h"
#include "toolkit/search.h"

namespace vantorel {
namespace {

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
      item.ReadPage("thumbnails", [&] { return ReadPlain(address, Encoding::kGbk); }, 1);
  item.Name({.title = TitleOf(page),
             .id = id,
             .shape = ItemName::kSiteAndId,
             .siteWord = "聚划算",
             .slash = "-",
             .marksWithoutTitle = true},
            RecordStyle::kMainOnly);
  if (item.Begin(Kind::kMain)) {
    std::vector<Text> pictures = Addresses(Piece(page, "thumbnails", "</ul>"), "big=\"");
    for (Text& picture : pictures) picture = WholeAddress(Remove(picture, "_Q90.jpg"));
    item.SaveMain(std::move(pictures));
  }
  const Text description = Piece(page, kTaobaoDescriptionHost, "\"");
  if (item.Begin(Kind::kDetail) && !id.empty() && !description.empty()) {
    const Text script =
        ReadPlain("http://" + Text(kTaobaoDescriptionHost) + description, Encoding::kGbk);
    item.SaveDescription(DescriptionOf(script), {.tidy = false, .withoutTitle = true});
  }
}

}  // namespace vantorel

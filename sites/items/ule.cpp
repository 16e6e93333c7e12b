// 邮乐网
#include "item/item_download.h"

namespace vantorel {
namespace {

// One of words alone is known by the site's name, which its notices hold too; those have a title.
bool IsDescription(const Text& reply) {
  return IsBareMarkup(reply) ||
         (Contains(reply, "ule") && Contains(reply, "<body>") && TitleOf(reply).empty() &&
          WhyNothingOn({reply}) == Trouble::kNotRecognised);
}

}  // namespace

void ScrapeUleItem(ItemDownload& item) {
  const Text page = item.ReadPage("邮乐网");
  item.Name({.title = UpTo(TitleOf(page), "-邮乐网"),
             .id = Piece(item.link(), "goods/", "/"),
             .slash = "-"});
  if (item.Begin(Kind::kMain)) {
    const Text list = Replace(Piece(page, "lh\">", "</ul>"), "_m.", ".", Letters::kAnyCase);
    item.SaveMain(WholeAddresses(Addresses(list, "src=\"")));
  }
  if (item.Begin(Kind::kSku)) {
    const Text map = Remove(Piece(page, "var skuMap =", "</script>"), "\\");
    item.SaveSku(UnnamedPictures(WholeAddresses(Addresses(map, "colorImg\":\""))));
  }
  const Text address = WholeAddress(Piece(page, "listDesc = '商品描述:", "'"));
  if (item.Begin(Kind::kDetail) && !address.empty()) {
    const auto read = [&] { return ReadOnce(address); };
    const Text document = item.Need(ReadUntilKnown(IsDescription, read), IsDescription);
    item.SaveDescription(
        Contains(document, "<body>") ? Piece(document, "<body>", "</body>") : document,
        {.behind = "src=\""});
  }
}

}  // namespace vantorel

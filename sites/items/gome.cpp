// 国美在线
#include "item/item_download.h"
#include "item/signs.h"

namespace vantorel {
namespace {

constexpr TextView kMainPicture = "rpic=\"";

Text FullSize(const Text& address) {
  return WholeAddress(Remove(Remove(address, "_800_pc"), "_50"));
}

std::vector<PictureToSave> SkuPictures(TextView page) {
  std::vector<PictureToSave> pictures;
  const Text list = Rewritten(Piece(page, "id='booleanMainsale'", "</li>"), kSchemeRewrites);
  for (const Text& entry : Pieces(list, "gome-src=\"")) {
    const Text rest = UpTo(Piece(entry, "http://", "\""), ")");
    pictures.push_back({rest.empty() ? rest : "http://" + rest});
  }
  return pictures;
}

// The description comes as a script: jianjie("<p>…</p>")
constexpr Rewrite kDescriptionRewrites[] = {{"\"//", "\"http://"},
                                            {"'//", "'http://"},
                                            {"https://", "http://"},
                                            {"\r\n\r\n"},
                                            {"jianjie(\""},
                                            {"\")"},
                                            {"class='gomeImgLoad' "},
                                            {"gome-src=", "src="},
                                            {"align='absmiddle' "},
                                            {"charset=utf-8", "charset=gb2312"},
                                            {"'", "\""},
                                            {"\"\"http", "\"http"}};

Text DescriptionOf(TextView script) {
  if (script.empty()) return {};
  return "<!--Vantorel Halvecor软件-->\r\n" +
         Rewritten(WithoutPlaceholder(script, "/images/grey.gif"), kDescriptionRewrites);
}

}  // namespace

void ScrapeGomeItem(ItemDownload& item) {
  const Text page = item.ReadPage(kMainPicture, {.via = Via::kSession});
  item.Name({.title = UpTo(TitleOf(page), "-国美在线"),
             .layout = Layout::kSortedByBox,
             .slash = "-",
             .folder = "{idOrTitle}_Vantorel",
             .belowLink = "\r\n"},
            RecordStyle::kPlain);
  if (item.Begin(Kind::kMain)) {
    const Text gallery = Piece(page, "pic-small j-gRbox j-pichover clearfix", "</ul>");
    item.SaveMain(Each(Addresses(gallery, kMainPicture), FullSize));
  }
  if (item.Begin(Kind::kSku)) {
    const auto fullSize = [](const Text& address) { return Remove(address, "_60"); };
    item.SaveSku(SkuPictures(page), {.shrunk = true, .repeatsToo = true, .address = fullSize});
  }
  const Text description = WholeAddress(Piece(page, "htmlHref:\"", "\""));
  if (item.Begin(Kind::kDetail) && !description.empty()) {
    item.SaveDescription(
        DescriptionOf(item.Read(description, AnyOf({"jianjie(", IsFragmentWithPictures}))),
        {.rewrites = {}, .everyImg = true, .showsBackgrounds = true});
  }
  if (item.IsRecognised() && item.Begin(Kind::kOther, "其他图片")) {
    item.SaveOther(PicturesOnPage(page));
  }
}

}  // namespace vantorel

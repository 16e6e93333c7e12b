// 一号店. Since late 2017 it sells JD's goods, under JD's numbers and with JD's pictures.
#include <set>

#include "browser/item_reader.h"
#include "item/item_download.h"
#include "item/page_parts.h"
#include "sites/jd/description.h"
#include "sites/jd/drawn_colours.h"
#include "sites/jd/picture_address.h"
#include "toolkit/json.h"
#include "toolkit/regex.h"

namespace vantorel {
namespace {

constexpr TextView kYhdItemHost = "item.yhd.com";
constexpr TextView kTitle = "productMainName";

std::vector<Text> MainPictures(TextView page) {
  std::vector<Text> pictures;
  for (const Text& element : ElementsWith(page, "detail_main_pic_class")) {
    pictures.push_back(AttributeOf(ElementWith(element, "original_src"), "original_src"));
  }
  pictures = JdFullSizePictures(pictures);
  if (!pictures.empty()) return pictures;
  for (const Text& img : ElementsWith(ElementWith(page, "jsproCrumb"), "<img")) {
    pictures.push_back(ReplacePattern(SourceOf(img), R"(^(.*)_\d+x\d+)", "$1_600x600"));
  }
  return pictures;
}

// Sizes have a name only. A name stands once, however often the script lists it.
std::vector<PictureToSave> SkuPictures(TextView parameters) {
  std::vector<PictureToSave> pictures;
  std::set<Text> names;
  for (const Text& value : Pieces(After(parameters, "attributes"), "{", "}")) {
    const Text address = Json::Behind(value, "\"attributePicUrl\"").text();
    const Text name = Json::Behind(value, "\"attributeValueName\"").text();
    if (address.empty() || !names.insert(name).second) continue;
    pictures.push_back({JdFullSizePicture(address), name});
  }
  return pictures;
}

Text Description(ItemDownload& item, TextView page, TextView parameters, const Text& id) {
  if (Contains(page, "desbox") && !Contains(page, "original_src")) {
    return PlainJdDescription(item, item.Inside(page, "class=\"desbox\""));
  }
  if (parameters.empty()) return {};
  const auto value = [&](TextView key, TextView form) {
    return FirstMatch(parameters, Text(key) + R"(["']?\s*:[\s"'\[]*()" + form + ")");
  };
  const bool isOtherSeller = !value("isPop", "1|true").empty();
  const Text reply = item.ReadIfAny(
      "http://" + Text(kYhdItemHost) + "/squ/item/ajaxGetDesc.do?params.channelId=0&params.skuId=" +
          id + "&params.cat=" + RemoveBlanks(value("categoryIds", R"(\d+(?:\s*,\s*\d+)*)")) +
          "&params.popType=" + (isOtherSeller ? "1" : "0") +
          "&params.venderId=" + value("venderId", R"(\d+)") + "&callback=detailProdDescCallback",
      {"\"tabDetail\"", "({\"data\":[]"});
  return PlainJdDescription(item, Json::OfReply(reply).At("data.0.tabDetail").text());
}

Page ReadItem(const Text& link, const Text& id) {
  ItemGate gate{
      .holdsItem = [](const Text& page) { return Contains(page, kTitle) || HoldsJdItem(page); },
      .reads = {[=] { return ReadUntil("", link, {.via = Via::kWebRequest, .tries = 3}); }},
      .inBrowser = WantedPage::kYhdItem,
      .scriptsFillPage = true};
  if (!id.empty() && id == JdItemIdOf(link)) {  // the shop has closed, JD may still have the item
    gate.reads.push_back([=] { return ReadJdDesktopPage(JdDesktopLink(id)); });
    gate.reads.push_back([=] { return ReadJdMobilePage(id); });
  }
  return ReadOrAskUser(link, gate);
}

}  // namespace

void ScrapeYhdItem(ItemDownload& item) {
  const Text id = FirstMatch(item.bareLink(), R"(\.com/(?:item/)?(?:\w+/)?(\d+))");
  const Text page = item.UsePage(ReadItem(item.link(), id));
  const Text parameters =
      UpTo(After(ReplacePattern(page, R"(detailParams\s*=)", "detailParams="), "detailParams="),
           "</script");
  const bool isOwn = Contains(page, kTitle);
  JdItem facts =
      isOwn ? JdItem{.title = FirstNotEmpty({TextOfElementWith(page, kTitle), TitleOf(page)}),
                     .mainPictures = MainPictures(page),
                     .skuPictures = SkuPictures(parameters)}
            : JdItemOn(page);
  facts.id = id;
  item.Name({.title = facts.title,
             .id = id,
             .folder = "一号店{id}_Vantorel",
             .shortcut = "一号店ID：{id}"});
  if (item.Begin(Kind::kMain)) item.SaveMain(facts.mainPictures);
  AddDrawnColours(item, facts);
  if (!facts.skuPictures.empty() && item.Begin(Kind::kSku)) {
    item.SaveSku(facts.skuPictures, {.shrunk = true, .repeatsToo = true});
  }
  if (item.Begin(Kind::kDetail)) {
    JdMobileDescription forPhones(item, facts);
    item.SaveDescription(
        isOwn ? Description(item, page, parameters, id) : ReadJdDescription(item, facts, forPhones),
        {.rewrites = {}, .isPicture = HasPictureEnding, .everyImg = true});
  }
}

}  // namespace vantorel

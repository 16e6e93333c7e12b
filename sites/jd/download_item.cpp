// 京东
#include "browser/item_reader.h"
#include "fetch/notices.h"
#include "item/full_item.h"
#include "item/pack_export.h"
#include "item/page_parts.h"
#include "item/sources_in_turn.h"
#include "pictures/picture_files.h"
#include "platform/disk.h"
#include "shell/wishes.h"
#include "sites/jd/description.h"
#include "sites/jd/drawn_colours.h"
#include "sites/jd/reviews.h"
#include "toolkit/escapes.h"
#include "toolkit/json.h"
#include "toolkit/names.h"
#include "toolkit/web_text.h"

namespace vantorel {
namespace {

constexpr TextView kPriceInterface = "https://p.3.cn/prices/mgets?skuIds=J_";
// Asked from the first on until one names a file. The "{}" in each gives way to the video's id.
constexpr TextView kVideoInterfaces[] = {
    "https://c.3.cn/tencent/video_v3?vid={}&type=1&from=1&appid=24",
    "https://api.m.jd.com/tencent/video_v3?vid={}&type=1&from=1&appid=item-v3"
    "&functionId=pc_tencent_video_v3",
    "https://cd.jd.com/tencent/video_v2?vid={}&type=1&from=1&appid=24"};

// An item that is gone leads to the home page at "/?d", one for members only to "/?reason=403".
Trouble Barrier(const Page& page) {
  // Must come before the test for the home page: an item that is gone leads there too, and its
  // title alone would make the item pass for one that needs a login.
  if (SaysItemIsGone(page)) return Trouble::kGone;
  const bool isHomePage =
      StartsWith(Trim(TitleOf(page.text)), "京东(JD.COM)") || Contains(page.url, "/?reason=403");
  const bool isCheck =
      IsOrLeadsTo(page, {"plogin.m.jd.com", "/risk_handler/", "pc-frequent-pro.", "频控"});
  return isHomePage || isCheck ? Trouble::kLoginNeeded : Trouble::kNone;
}

// The desktop page tells most, but today that for phones is the likelier to answer.
Page ReadItem(const Text& link, const Text& id) {
  // The reads hold copies of the link and the id, so they don't depend on this call's arguments. A
  // link without an id leaves the desktop page as the single read, since the address of the page
  // for phones is built from the id.
  ItemGate gate{.holdsItem = HoldsJdItem,
                .barrier = Barrier,
                .reads = {[=] { return ReadJdDesktopPage(link); }},
                .scriptsFillPage = !id.empty()};
  if (!id.empty()) gate.reads.push_back([=] { return ReadJdMobilePage(id); });
  return ReadOrAskUser(link, gate);
}

// Anything but a price above zero, such as "0.00" or a missing "p", becomes empty, which is how
// the table and the pack know that there is no price.
Text AskForPrice(ItemDownload& item, const Text& id) {
  const auto isList = [](const Text& text) { return Json::OfReply(text).IsList(); };
  const Text reply =
      item.ReadForCell("价格", isList, [&] { return AskJd(kPriceInterface + id, id); });
  const Text price = Json::OfReply(reply)[0]["p"].text();
  return NumberOf(price) > 0 ? price : Text();
}

// An interface that doesn't know the video answers "{}".
bool IsVideoReply(const Text& reply) {
  const Json data = Json::OfReply(reply);
  return Trim(reply) == "{}" || data["playUrl"] || data["code"].text() == "0";
}

// A refusal is told only after the whole list has failed: if the first interface refuses and the
// second names a file, the return inside the loop comes first and the user hears nothing of it.
Text AskForVideo(const FullItem& state, const Text& videoId) {
  SourcesInTurn sources(state.item);
  for (TextView interface : kVideoInterfaces) {
    const Text reply = sources.TakeIfAny(
        AskJd(Replace(interface, "{}", UrlEncodeGbk(videoId)), state.itemId), IsVideoReply);
    const Text address = SecureAddress(Json::OfReply(reply)["playUrl"].text());
    if (!address.empty()) return address;
  }
  sources.TellRefusal("视频");
  return {};
}

// `known` is the file that the page names, if it does.
void SaveVideo(FullItem& state, const Text& videoId, Text known, TextView tail, TextView notice) {
  // Tested before anything else, so that an unwanted video costs no request.
  if (!WantsVideos()) return;
  // The interfaces are asked only for a video that the page gives by id alone. With neither file
  // nor id, `known` goes on empty.
  if (known.empty() && !videoId.empty()) known = AskForVideo(state, videoId);
  // For item 100123 the main video is "100123_A.mp4" and that of the description "100123_B.mp4",
  // so neither takes the other's name.
  state.item.SaveVideo(known, SafeName(state.itemId) + tail, notice);
}

// The bar moves with each picture.
KindRules RulesOfKind(const FullItem& state, Kind kind) {
  KindRules rules = PictureRules(state, kind);
  rules.progressSteps = state.item.RulesFor(kind).progressSteps;
  return rules;
}

// What it returns is also the source of the pack's pictures. Where main pictures aren't begun it
// is empty, and the pack then gets none.
std::vector<SavedPicture> SaveMainPictures(FullItem& state, const JdItem& facts) {
  if (!BeginPictures(state, Kind::kMain)) return {};
  SaveVideo(state, facts.mainVideoId, facts.mainVideo, "_A.mp4", "正在下载主图视频");
  std::vector<PictureToSave> pictures;
  for (const Text& address : facts.mainPictures) pictures.push_back({address});
  KindRules rules = RulesOfKind(state, Kind::kMain);
  // The function refers to `state`, so these rules mustn't outlive this call.
  rules.fileName = [&](const PictureToSave& picture, int number) {
    return PictureFileName(state.pictureTitles, Kind::kMain, picture.address, number,
                           GetImageExtension(picture.address));
  };
  return SavePictures(state, pictures, rules);
}

// On JD each colour is an item of its own, which the page links to.
void SaveSkuPictures(FullItem& state, JdItem& facts) {
  // Asked first, because AddDrawnColours may read another page or wait for the browser. That in
  // turn must run before the test for emptiness, as it may be what fills the list.
  if (g_optJdNoSkuLinkedImages.on()) return;
  AddDrawnColours(state.item, facts);
  if (facts.skuPictures.empty()) return;
  if (!BeginPictures(state, Kind::kSku)) return;
  KindRules rules = RulesOfKind(state, Kind::kSku);
  rules.fileName = [&](const PictureToSave& picture, int number) {
    return SkuPictureFileName(state.pictureTitles, picture.address,
                              CleanTitleForFileName(picture.name), number);
  };
  SavePictures(state, facts.skuPictures, rules);
}

// The page is kept twice: `remote` with JD's own addresses, and a copy in which `files` puts the
// saved pictures in their place.
void SaveDescription(FullItem& state, const JdItem& facts, JdMobileDescription& forPhones) {
  if (!BeginPictures(state, Kind::kDetail)) return;
  const Text html = ReadJdDescription(state.item, facts, forPhones);
  // A file named in the description itself wins over the id. This stands outside the test below,
  // since an item without description text may still have such a video.
  SaveVideo(state, facts.descriptionVideoId, VideoIn(html), "_B.mp4", "正在下载描述视频");
  if (!html.empty()) {
    const DescriptionPage remote(WithoutLinkedPicturesIfUnwanted(html));
    std::vector<Text> addresses = JdDescriptionPictures(remote);
    std::erase_if(addresses, IsUnwantedPicture);
    const std::map<Text, Text> files =
        SaveDetailPictures(state, addresses, RulesOfKind(state, Kind::kDetail));
    state.remoteDescriptionHtml = remote.html();
    state.descriptionHtml = state.item.WriteDescriptionPages(remote.With(files), remote.html());
  }
  KeepDescriptionOfEarlierRun(state);
}

// The first call of Html() does the reading, and the later ones, also those for the ordinary
// description, get the kept result.
void SaveMobilePictures(FullItem& state, const JdItem& facts, JdMobileDescription& forPhones) {
  if (!KindOf(Kind::kMobile).wanted()) return;
  const std::vector<Text> addresses = JdDescriptionPictures(DescriptionPage(forPhones.Html()));
  // Empty alone is no failure, as an item may have no such description. Only together with a
  // refusal is it told.
  if (forPhones.Html().empty() && forPhones.sources.haveRefused())
    state.item.GoWithoutMobileDescription();
  if (addresses.empty() || !BeginPictures(state, Kind::kMobile)) return;
  // Addresses A and B become "<img>A</img><img>B</img>": the text and layout of the original are
  // dropped, and the order stays.
  const DescriptionPage description("<img>" + Join(addresses, "</img><img>") + "</img>");
  SaveMobileDescription(state, facts.id, description, addresses);
}

// The pack's pictures are copies of the item's own, named by the digests of their paths.
Text PackPictures(ItemDownload& item, const std::vector<SavedPicture>& mainPictures) {
  const Text folder = PackPictureFolder(item);
  Text entries;
  // Counts the copies that worked, not the pictures looked at. If the second of three is a
  // duplicate, the first and third get positions 0 and 1, without a gap.
  size_t position = 0;
  for (const SavedPicture& picture : mainPictures) {
    if (!picture.isThere() || picture.state == SavedPicture::kDuplicate) continue;
    const Text name = Md5Hex(BytesOfText(picture.path));
    CreateFolder(folder);
    if (CopyFileTo(picture.path, folder + name + ".tbi")) {
      entries += MainPictureEntry(name, position++);
    } else {
      item.verdict().Miss(Trouble::kCannotWrite);
    }
  }
  return entries;
}

// JD's categories and properties mean nothing to Taobao, so their columns hold stand-ins.
void ExportDataPack(FullItem& state, const JdItem& facts, const std::vector<SavedPicture>& main) {
  state.item.progress().Status("正在导出CSV数据包中……");
  PackedProduct product = ProductWithTexts(state, facts.title);
  if (!facts.price.empty()) {
    // Compared as numbers, so "19.90" and "19.9" are equal and JD's "19.90" is kept. If the user's
    // rule makes it 18.9, that is written instead. Without a price the column stays as
    // ProductWithTexts left it.
    const Text price = PriceForPack(NumberOf(facts.price));
    // As JD writes it, "19.90", unless the user asks for another.
    product["price"] = NumberOf(price) == NumberOf(facts.price) ? facts.price : price;
  }
  product["picture"] = PackPictures(state.item, main);
  product["picture_status"] = "2;2;2;2;2;2;2;2;";
  product["cateProps"] = "1:0";
  product["inputPids"] = "20000";
  product["video"] = product["skuProps"] = product["inputValues"] = product["propAlias"] = " ";
  product["user_name"] = product["subtitle"] = " ";
  product.WriteAs(PackField::kText, {"cid", "stuff_status", "user_name"});
  product.WriteAs(PackField::kValue, {"foodparame"});
  product.EndBefore("qualification");
  AddToPack(state.item, product);
}

}  // namespace

// `facts` starts as what the page tells and is completed on the way: the id first, then the
// colours, and the price last. The steps therefore can't be reordered freely.
void ScrapeJdItem(ItemDownload& item) {
  const Text id = JdItemIdOf(item.link());
  const Text page = item.UsePage(ReadItem(item.link(), id));
  if (page.empty()) return;
  JdItem facts = JdItemOn(page);
  // They prove the page, also where the user doesn't want them.
  if (!facts.mainPictures.empty()) item.verdict().FindPicture(Kind::kMain, true);
  FullItem state(item);
  // The id in the link wins over the one in the page. Both copies are set before the first file is
  // named or an interface asked, since names and requests are built from them.
  state.itemId = facts.id = FirstNotEmpty({id, facts.id});
  NameFullItem(state, facts.title, facts.articleNumber, Layout::kSorted);

  const std::vector<SavedPicture> mainPictures = SaveMainPictures(state, facts);
  SaveSkuPictures(state, facts);
  // Keeps a reference to `facts`, which must outlive it. One object serves both calls below, so
  // the slow description is read once at most.
  JdMobileDescription forPhones(item, facts);
  SaveMobilePictures(state, facts, forPhones);
  SaveDescription(state, facts, forPhones);
  // Reviews, price, pack and table row are left out for an item that isn't recognised by now.
  if (!item.IsRecognised()) return;
  if (!facts.id.empty() && item.Begin(Kind::kReview)) SaveJdReviews(item, facts.id);

  // The price is asked for only if something will show it, and before the pack and the table,
  // which both read it from `facts`.
  const bool needsPrice = WantsDataPack() || g_optRecordSpreadsheet.on();
  if (needsPrice && facts.price.empty() && !facts.id.empty())
    facts.price = AskForPrice(item, facts.id);
  if (WantsDataPack()) ExportDataPack(state, facts, mainPictures);
  item.AddToTable({.shop = facts.shop,
                   .title = facts.title,
                   .price = facts.price,
                   .number = facts.articleNumber});
}

}  // namespace vantorel

#include <algorithm>
#include <set>

#include "fetch/earlier_pictures.h"
#include "item/pack_export.h"
#include "platform/disk.h"
#include "platform/http.h"
#include "shell/wishes.h"
#include "sites/taobao/hosts.h"
#include "sites/taobao/item_names.h"
#include "sites/taobao/item_page.h"
#include "sites/taobao/item_state.h"
#include "sites/taobao/pack_facts.h"
#include "sites/taobao/property_codes.h"
#include "toolkit/html.h"
#include "toolkit/records.h"
#include "toolkit/search.h"

namespace vantorel {
namespace {

// Names under which the pictures stand in the pack, empty for those that did not arrive.
std::vector<Text> SavePackPictures(ItemDownloadState& state, Kind kind,
                                   const std::vector<Text>& addresses) {
  KindRules rules = PictureRules(state, kind);
  rules.folder = PackPictureFolder(state.item);
  rules.counted = false;
  rules.KeepEveryPictureAsWide();
  rules.fileName = [kind](const PictureToSave& picture, int) {
    const Text digest = Md5Hex(BytesOfText(AfterLast(picture.address, "/")));
    return (kind == Kind::kSku ? UpperCase(digest) : digest) + ".tbi";
  };
  CreateFolder(rules.folder);

  // The item's own file is the same picture, unless it was made smaller.
  const std::map<Text, Text>& own = state.newPictures[kind];
  // The pack of a whole batch is of that batch alone.
  const BatchLine& line = state.item.line();
  RecordsInMemory* const records = WantsPackForEachItem() ? line.records() : &line.batch->records;
  FolderRecord record(rules.folder, records);
  rules.record = &record;
  std::vector<PictureToSave> pictures;
  for (const Text& address : addresses) pictures.push_back({address});
  const EarlierPictures inPack(pictures, rules);
  const Text look = LookOf(rules.finishing);
  for (const PictureToSave& picture : pictures) {
    const Text& address = picture.address;
    const auto file = own.find(address);
    if (file == own.end() || KindOf(kind).limitOn->on()) continue;
    const Text path = line.batch->files.Claim(rules.folder + rules.fileName(picture, 0), address);
    if (inPack.Has(address) && inPack.IsAt(address, path)) continue;
    if (CopyFileTo(file->second, path)) NotePicture(address, path, rules, look);
  }
  record =
      FolderRecord(rules.folder, records);  // now with the copies, so that they are not fetched
  std::vector<Text> names;
  for (const SavedPicture& picture : SavePictures(pictures, rules, line.batch->files)) {
    state.item.progress().Count(picture, false);
    names.push_back(UpTo(AfterLast(picture.path, "\\"), ".tbi"));
  }
  return names;
}

void AddPictures(ItemDownloadState& state, PackedProduct& product) {
  Text main, skus;
  size_t position = 0;
  for (const Text& name : SavePackPictures(state, Kind::kMain, state.facts.mainPictures)) {
    if (!name.empty()) main += MainPictureEntry(name, position++);
  }
  if (PacksSaleProperties()) {
    std::vector<Text> ids, addresses;
    for (const SkuValue& value : state.facts.skuValues) {
      if (value.id.empty()) continue;
      ids.push_back(value.id);
      addresses.push_back(value.address);
    }
    const std::vector<Text> names = SavePackPictures(state, Kind::kSku, addresses);
    for (size_t i = names.size(); i-- > 0;) {
      if (names[i].empty()) continue;
      skus += SkuPictureEntry(names[i], UpTo(ids[i], ":"), After(ids[i], ":"));
    }
  }
  product["picture"] = main + skus;
  for (size_t n = CountOccurrences(main + skus, "|;"); n > 0; --n) {
    product["picture_status"] += skus.empty() ? "1;" : "2;";
  }
}

void AddSkus(const ItemFacts& facts, PackedProduct& product) {
  std::set<Text> known;
  for (const Sku& sku : facts.skus) {
    const Text& stock = sku.stock.empty() ? product["num"] : sku.stock;
    product["skuProps"] += PriceForPack(NumberOf(Remove(sku.price, ","))) + ":" + stock + "::";
    for (const Text& id : sku.ids) {
      product["skuProps"] += id + ";";
      // The tool takes only values that the item's properties name as well.
      if (known.insert(id).second) product["cateProps"] += id + ";";
    }
  }
  constexpr Rewrite kSeparators[] = {{":", " "}, {";", " "}};
  for (const NamedValue& value : facts.colours) {
    product["propAlias"] +=
        value.id + ":" + Rewritten(DecodeEntities(value.name), kSeparators) + ";";
  }
}

// 2019年03月01日 至 2019年03月05日
Text DateText(TextView date) {
  constexpr Rewrite kRows[] = {{"年", "-"}, {"月", "-"}, {"日"}};
  return Trim(Rewritten(date, kRows));
}

void AddAttributes(ItemDownload& item, const ItemFacts& facts, PackedProduct& product) {
  constexpr struct {
    TextView name, key;
  } kFood[] = {{"生产许可证编号", "prd_license_no"},
               {"产品标准号", "design_code"},
               {"厂名", "factory"},
               {"厂址", "factory_site"},
               {"厂家联系方式", "contact"},
               {"配料表", "mix"},
               {"储藏方法", "plan_storage"},
               {"保质期", "period"},
               {"食品添加剂", "food_additive"}};
  Text certificate;
  const ReadsWithin limit(std::chrono::seconds(8));  // for the codes of all attributes
  const auto addFood = [&](TextView key, const Text& value) {
    product["foodparame"] += Text(key) + ":" + Replace(value, ";", " ") + ";";
  };
  for (const Text& attribute : facts.attributes) {
    const Text text = Replace(DecodeEntities(attribute), "：", ":");
    const Text name = Trim(UpTo(text, ":")), value = Trim(After(text, ":"));
    if (name == "CCC证书编号") certificate = value;
    if (name == "生产日期") {
      addFood("product_date_start", DateText(UpTo(value, "至")));
      addFood("product_date_end", DateText(AfterLast("至" + value, "至")));
    }
    for (const auto& food : kFood) {
      if (name == food.name) addFood(food.key, value);
    }
    if (!PacksCategoryProperties()) continue;
    const std::optional<Text> code = PropertyCode(product["cid"], name, value);
    if (!code) item.verdict().Remark("的数据包缺少属性代码");
    if (code && !code->empty()) product["cateProps"] += *code + ";";
  }
  product["qualification"] = PackQualification(certificate);
}

Text PlaceOfItem(const ItemDownloadState& state, TextView page) {
  if (state.facts.isFromData) return state.facts.place;
  const Text document = WholeAddress(PlaceDocument(page, state.itemId));
  if (document.empty()) return PlaceOn(page);
  // The interface for phones says nowhere that it speaks UTF-8.
  const bool isForPhones = Contains(document, kTaobaoDetailCacheHost);
  return PlaceIn(state.item.ReadForCell("发货地", IsPlaceDocument, [&] {
    return isForPhones ? ReadOnce(document) : ReadDocument(document);
  }));
}

PackedProduct ProductOf(ItemDownloadState& state) {
  // What the markers of older pages find on newer ones is not the item's.
  const Text page = state.facts.isFromData ? Text() : WithoutBlanksAtColons(state.page);
  PackedProduct product = ProductWithTexts(state, state.facts.title);
  const PackCategory category = CategoryOn(page);
  product["cid"] = category.number;
  product["seller_cids"] = category.ofShop;

  const ShippingPlace place = PartsOf(PlaceOfItem(state, page));
  product["location_state"] = place.province;
  product["location_city"] = place.city;
  const bool hasPrice = state.facts.isFromData && !state.facts.price.empty();
  const std::optional<double> price =
      hasPrice ? NumberOf(Remove(state.facts.price, ",")) : PriceOn(page);
  if (price) product["price"] = PriceForPack(*price);

  if (!state.itemId.empty()) product["num_id"] = state.itemId;
  product["user_name"] = SellerNameOn(state.page);
  product["subtitle"] = SubtitleOn(page);
  if (PacksSaleProperties()) AddSkus(state.facts, product);
  AddAttributes(state.item, state.facts, product);
  AddPictures(state, product);
  return product;
}

}  // namespace

void ExportDataPack(ItemDownloadState& state) {
  ItemDownload& item = state.item;
  item.progress().MoveTo(70);
  if (!WantsDataPack() || Contains(item.link(), kAliExpressLabel)) return;
  item.progress().Status("正在导出CSV数据包中……");
  constexpr TextView kItems[] = {"id=", k1688ItemHost, kTaobaoWorldHost};
  const bool isItem =
      std::ranges::any_of(kItems, [&](TextView sign) { return Contains(item.link(), sign); });
  if (!isItem) return;
  const PackedProduct product = ProductOf(state);
  state.packPrice = product["price"];
  AddToPack(item, product);
}

}  // namespace vantorel

#include "sites/site_table.h"

#include <algorithm>

#include "batch/direct_images.h"
#include "batch/pack_images.h"
#include "item/item_download.h"
#include "platform/dialogs.h"
#include "shell/wishes.h"
#include "sites/taobao/download_item.h"
#include "toolkit/desktop_link.h"
#include "toolkit/links.h"
#include "toolkit/search.h"
#include "toolkit/web_text.h"

namespace vantorel {
namespace {

constexpr TextView kYupooDomain = "yupoo.com";
constexpr TextView kAliExpressHost = "www.aliexpress.com";

bool Holds(TextView link, TextView key) {
  // What passes a picture on is of no site that its parameters name: "…/go?to=www.ebay.com/3.jpg".
  const size_t end = MayBeFileAddress(link) ? UpToQuery(link).size() : link.size();
  if (Find(link, UpTo(key, "*")) >= end) return false;
  size_t from = 0;
  for (const Text& part : Split(key, "*")) {
    from = Find(link, part, from);
    if (from == kNotFound) return false;
    from += part.size();
  }
  return true;
}

// The older item pages, by which the old mode reads every item.
bool IsOldAliExpressItem(Text& link) {
  if (ReadsAliExpressTheOldWay()) {
    const std::vector<Text> pieces = Split(UpTo(link, "?"), "/");
    const Text page = pieces.empty() ? Text() : UpTo(pieces.back(), ".");
    link = "https://" + Text(kAliExpressHost) +
           "/item/AFS-ZDJP-Men-2018-New-Summer-Men-s-Solid-Military-Short-Sleeves-Shirts-Cotton-"
           "Breathable-Chemise/" +
           (Contains(page, "_") ? AfterLast(page, "_") : page) + ".html";
    return true;
  }
  return Contains(GetTextBetween(UpToQuery(link), "item/", "/"), "-") ||
         Contains(link, "store/product/");
}

void RefuseAlbum(ItemDownload& item) {
  item.verdict().Explain(Trouble::kNotRecognised, "这是又拍相册，请用又拍相册下图功能！");
  ShowMessage(item.link() + "\r\n这是又拍相册，请用又拍相册下图功能！", "Halvecor提醒您：");
}

}  // namespace

// Declares a site's routine where its row names it, so that no header lists them all.
#define ROUTINE(name)         \
  [] {                        \
    void name(ItemDownload&); \
    return &name;             \
  }()

const std::vector<Site>& Sites() {
  static const std::vector<Site> sites = {
      {"京东拍卖", {"paimai.jd.com/"}, ROUTINE(ScrapeJdAuctionItem)},
      {"京东", {".jd."}, ROUTINE(ScrapeJdItem)},
      {"易贝", {"www.ebay."}, ROUTINE(ScrapeEbayItem)},
      {"一号店", {"item.yhd.com"}, ROUTINE(ScrapeYhdItem)},
      {"衣联网", {"www.eelly.com/"}, ROUTINE(ScrapeEellyItem)},
      {"苏宁易购", {"product.suning.com/"}, ROUTINE(ScrapeSuningItem)},
      {"美丽说", {"www.meilishuo.com/share/item/"}, ROUTINE(ScrapeMeilishuoItem)},
      {"蘑菇街", {"shop.mogujie.com/detail/", "shop.mogu.com/detail/"}, ROUTINE(ScrapeMogujieItem)},
      {"顺丰优选", {"www.sfbest.com/html/products/"}, ROUTINE(ScrapeSfbestItem)},
      {"聚划算", {"detail.ju.taobao.com"}, ROUTINE(ScrapeJuItem)},
      {"贝贝网", {".beibei.com/detail/"}, ROUTINE(ScrapeBeibeiItem)},
      {"亚马逊", {"www.amazon."}, ROUTINE(ScrapeAmazonItem)},
      {"敦煌网", {".dhgate.com/"}, ROUTINE(ScrapeDhgateItem)},
      {"阿里巴巴国际站", {".alibaba.com/"}, ROUTINE(ScrapeAlibabaItem)},
      {"淘知", {"shop.taozhi."}, ROUTINE(ScrapeTaozhiItem)},
      {"洋码头", {"www.ymatou.com/product/"}, ROUTINE(ScrapeYmatouItem)},
      {"韩国饰品", {"www.richbon.*/shop/shopdetail.html?"}, ROUTINE(ScrapeRichbonItem)},
      {"国美在线", {"item.gome.com.cn/"}, ROUTINE(ScrapeGomeItem)},
      {"折800", {"shop.zhe800.com/"}, ROUTINE(ScrapeZhe800Item)},
      {"品质365", {"www.pinzhi365.com/product/"}, ROUTINE(ScrapePinzhi365Item)},
      {"杭州女装网", {"www.hznzcn.com/product-"}, ROUTINE(ScrapeHznzcnItem)},
      {"拼多多", {"yangkeduo.com/", "pinduoduo.com/"}, ROUTINE(ScrapePinduoduoItem)},
      {"天虹商城", {"www.tianhong.cn/"}, ROUTINE(ScrapeTianhongItem)},
      {"海尔商城", {".ehaier.com/product/"}, ROUTINE(ScrapeHaierMallItem)},
      {"九机网", {".9ji.com/"}, ROUTINE(Scrape9jiItem)},
      {"网易考拉海购", {".kaola.com/product/", ".kaola.com.hk/product/"}, ROUTINE(ScrapeKaolaItem)},
      {"行云全球汇", {".xyb2b.com/"}, ROUTINE(ScrapeXyb2bItem)},
      {"海带商城", {".seatent.com/"}, ROUTINE(ScrapeSeatentItem)},
      {"啪啪购", {".papago.hk/"}, ROUTINE(ScrapePapagoItem)},
      {"百度商城", {"mall.baidu.com/product?"}, ROUTINE(ScrapeBaiduMallItem)},
      {"蜜芽", {".mia.", ".miyabaobei."}, ROUTINE(ScrapeMiaItem)},
      {"楚楚街",
       {"chuchujie.com/index.php?s=/WebProduct/product_detail/product_id/",
        "m.chuchujie.com/details/detail.html?"},
       ROUTINE(ScrapeChuchujieItem)},
      {"美国etsy购物网", {"etsy."}, ROUTINE(ScrapeEtsyItem)},
      {"佳惠全球购", {".jhqqbuy.*/Detail/"}, ROUTINE(ScrapeJhqqbuyItem)},
      {"彼此间", {".bicijian.com/"}, ROUTINE(ScrapeBicijianItem)},
      {"俏货网", {".13qh.*/goods/"}, ROUTINE(Scrape13qhItem)},
      {"当当网", {"product.dangdang.com/"}, ROUTINE(ScrapeDangdangItem)},
      {"米兰站", {"milanzhan.", "/pd.jsp?id=", "/h-pd-"}, ROUTINE(ScrapeMilanzhanItem)},
      {"意法网", {"yffsc.com/shop/item-"}, ROUTINE(ScrapeYffscItem)},
      {"邮乐网", {".ule.com/item/"}, ROUTINE(ScrapeUleItem)},
      {"唯品会", {".vip.com/detail-"}, ROUTINE(ScrapeVipItem)},
      {"卷皮网", {".juanpi.com/deal/"}, ROUTINE(ScrapeJuanpiItem)},
      {"微店", {"weidian.com/item.html?"}, ROUTINE(ScrapeWeidianItem)},
      {"华为商城", {".vmall.com/product/"}, ROUTINE(ScrapeVmallItem)},
      {"好乐买", {".okbuy.com/"}, ROUTINE(ScrapeOkbuyItem)},
      {"微信公众号文章", {"mp.weixin.qq.com/s"}, ROUTINE(DownloadWechatArticleImages)},
      {"批发户", {".pfhoo.com/"}, ROUTINE(ScrapePfhooItem)},
      {"酷有拿货网", {".shop.nahuo.com/product"}, ROUTINE(ScrapeNahuoItem)},
      {"达令全球好货", {".daling.com/detail-"}, ROUTINE(ScrapeDalingItem)},
      {"网易严选", {".163.com/item/detail?"}, ROUTINE(ScrapeYanxuanItem)},
      {"一起火", {".17huo.com/"}, ROUTINE(Scrape17huoItem)},
      {"外贸chinabrands", {".chinabrands.com/item/product"}, ROUTINE(ScrapeChinabrandsComItem)},
      {"360好药", {".360haoyao.com/item/"}, ROUTINE(Scrape360haoyaoItem)},
      {"易批发", {".yipihuo.com"}, ROUTINE(ScrapeYipihuoItem)},
      {"随车行", {"365autogo.com/product/"}, ROUTINE(Scrape365autogoItem)},
      {"yahoo奇摩", {".mall.yahoo.com/item/"}, ROUTINE(ScrapeYahooMallItem)},
      {"lazada商城", {".lazada."}, ROUTINE(ScrapeLazadaItem)},
      {"有赞", {".youzan."}, ROUTINE(ScrapeYouzanItem)},
      {"贝店", {"m.beidian.com/"}, ROUTINE(ScrapeBeidianItem)},
      {"韩国SOIM网", {".soim."}, ROUTINE(ScrapeSoimItem)},
      {"多商网", {".ecduo.cn/product/"}, ROUTINE(ScrapeEcduoItem)},
      {"分期乐", {"item.fenqile.com"}, ROUTINE(ScrapeFenqileItem)},
      {"必要商城", {"biyao.com/products/"}, ROUTINE(ScrapeBiyaoItem)},
      {"有货", {"yohobuy.com/product/"}, ROUTINE(ScrapeYohobuyItem)},
      {"生意网", {".3e3e.cn/product/"}, ROUTINE(Scrape3e3eItem)},
      {"安踏商城", {".anta.cn/anta-"}, ROUTINE(ScrapeAntaItem)},
      {"小米有品", {"youpin.mi.com/detail?", ".xiaomiyoupin.com"}, ROUTINE(ScrapeYoupinItem)},
      {"虾皮网", {"shopee.", ".shopee", "xiapibuy."}, ROUTINE(ScrapeShopeeItem)},
      {"搜款网", {"vvic.com/item/"}, ROUTINE(ScrapeVvicItem)},
      {"网商园", {"wsy.com/"}, ROUTINE(ScrapeWsyItem)},
      {"名媛网", {"lv82.*/goods-"}, ROUTINE(ScrapeLv82Item)},
      {"MT优品", {"mtp18."}, ROUTINE(ScrapeMtp18Item)},
      {"青创网", {".17qcc."}, ROUTINE(Scrape17qccItem)},
      {"E宠商城", {"item.epet.com/"}, ROUTINE(ScrapeEpetItem)},
      {"寺库网", {"item.secoo.com/"}, ROUTINE(ScrapeSecooItem)},
      {"搜鞋网", {".sooxie."}, ROUTINE(ScrapeSooxieItem)},
      {"齐心商城", {"www.qx.com/", "www.comix.com.cn/"}, ROUTINE(ScrapeComixItem)},
      {"齐心渠道", {"b2b.comix.com.cn/"}, ROUTINE(ScrapeComixB2bItem)},
      {"小红书商城",
       {".xiaohongshu.com/goods/", ".xiaohongshu.com/goods-detail/"},
       ROUTINE(ScrapeXiaohongshuGoodsItem)},
      {"装象平台", {".supermarto.*/common/index.html#shop/item/"}, ROUTINE(ScrapeSupermartoItem)},
      {"微店日记",
       {"weidian.com/p5/diary/pages/diary.php", "h5.weidian.com/show/"},
       ROUTINE(DownloadWeidianDiaryImages)},
      {"企叮咚", {"www.7dingdong.com/goods/addCart"}, ROUTINE(Scrape7dingdongItem)},
      {"晨光文具", {"www.mgebuy.*/item.html"}, ROUTINE(ScrapeMgebuyItem)},
      {"净果商城", {".newjg."}, ROUTINE(ScrapeNewjgItem)},
      {"鹅漫U品", {"mall.vip.qq.com/"}, ROUTINE(ScrapeQqVipMallItem)},
      {"小红书社区",
       {"xiaohongshu.com/discovery/item/", "xiaohongshu.com/explore/",
        "xiaohongshu.com/search_result/", "xiaohongshu.com/user/profile/*/"},
       ROUTINE(DownloadXiaohongshuNoteImages)},
      {"格力商城", {"mall.gree.com/mall"}, ROUTINE(ScrapeGreeMallItem)},
      {"一起做网店", {".17zwd.com/item"}, ROUTINE(Scrape17zwdItem)},
      {"91家纺", {"/detail-id-*.html", ".91jf."}, ROUTINE(Scrape91jfItem)},
      {"环球华品", {"chinabrands."}, ROUTINE(ScrapeChinabrandsCnItem)},
      {"头条好货", {"/views/product/item2"}, ROUTINE(ScrapeHaohuoItem)},
      {"包牛牛", {"bao66.cn/"}, ROUTINE(ScrapeBao66Item)},
      {"速卖通", {"aliexpress."}, ROUTINE(ScrapeAliExpressItem), IsOldAliExpressItem},
      {"托尼斯", {"toonies.cn/item/"}, ROUTINE(ScrapeTooniesItem)},
      {"义乌购", {"yiwugo.com/product/"}, ROUTINE(ScrapeYiwugoItem)},
  };
  return sites;
}

namespace {

const Site* SiteOf(const Text& link) {
  const auto isIts = [&](const Site& site) {
    return std::ranges::any_of(site.keys, [&](TextView key) { return Holds(link, key); });
  };
  const auto site = std::ranges::find_if(Sites(), isIts);
  return site == Sites().end() ? nullptr : &*site;
}

}  // namespace

Route RouteLink(Text& link) {
  if (IsFileAddress(link) || Contains(link, "nos.netease.com/haitaoauth")) {
    return {"图片", DownloadDirectImages};
  }
  if (IsPackPath(link) || EndsWith(UpToQuery(link), ".csv"))
    return {"数据包", DownloadCsvPackImages};
  link = DesktopLink(link);
  const Site* site = SiteOf(link);
  if (const Text full = "http://www." + After(link, "//"); !site && (site = SiteOf(full))) {
    link = full;  // "dhgate.com/product/1.html"
  }
  if (site && !(site->isTaobaoLike && site->isTaobaoLike(link))) return {site->name, site->scrape};
  if (Holds(link, kYupooDomain)) return {"又拍相册", RefuseAlbum};
  if (MayBeFileAddress(link)) return {"图片", DownloadDirectImages};
  return {"淘宝网", DownloadAlibabaFamilyItem};
}

}  // namespace vantorel

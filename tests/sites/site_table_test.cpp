#include "sites/site_table.h"

#include <gtest/gtest.h>

#include <set>

#include "shell/main_window.h"
#include "shell/supported_sites_window.h"
#include "toolkit/search.h"

namespace vantorel {
namespace {

struct Example {
  const char* link;
  const char* site;
};

// As users paste them, made ready by the batch.
constexpr Example kExamples[] = {
    {"http://paimai.jd.com/113902", "京东拍卖"},
    {"http://item.jd.com/100012043978.html", "京东"},
    {"http://www.ebay.com/itm/264812339", "易贝"},
    {"http://item.yhd.com/35567", "一号店"},
    {"http://www.eelly.com/goods/6012345.html", "衣联网"},
    {"http://product.suning.com/0000000000/10606656136.html", "苏宁易购"},
    {"http://www.meilishuo.com/share/item/1kxy2", "美丽说"},
    {"http://shop.mogujie.com/detail/1m7xyzq", "蘑菇街"},
    {"http://shop.mogu.com/detail/1m7xyzq", "蘑菇街"},
    {"http://www.sfbest.com/html/products/57/1800056874.html", "顺丰优选"},
    {"http://detail.ju.taobao.com/home.htm?item_id=600123", "聚划算"},
    {"http://www.beibei.com/detail/318-3360.html", "贝贝网"},
    {"http://www.amazon.cn/dp/B07D6JXYZ1", "亚马逊"},
    {"http://www.dhgate.com/product/dress/421.html", "敦煌网"},
    {"http://www.alibaba.com/product-detail/dress_60801.html", "阿里巴巴国际站"},
    {"http://shop.taozhi.cn/goods/881", "淘知"},
    {"http://www.ymatou.com/product/b0a1.html", "洋码头"},
    {"http://www.richbon.com/shop/shopdetail.html?branduid=3351", "韩国饰品"},
    {"http://item.gome.com.cn/A0006-pop8010.html", "国美在线"},
    {"http://shop.zhe800.com/products/ze1612", "折800"},
    {"http://www.pinzhi365.com/product/5133.html", "品质365"},
    {"http://www.hznzcn.com/product-3300.html", "杭州女装网"},
    {"http://mobile.yangkeduo.com/goods.html?goods_id=123", "拼多多"},
    {"http://mobile.pinduoduo.com/goods2.html?x=7&goods_id=123", "拼多多"},
    {"http://www.tianhong.cn/item/90121.html", "天虹商城"},
    {"http://www.ehaier.com/product/9211.html", "海尔商城"},
    {"http://www.9ji.com/product/65291.html", "九机网"},
    {"http://goods.kaola.com/product/1312.html", "网易考拉海购"},
    {"http://goods.kaola.com.hk/product/1312.html", "网易考拉海购"},
    {"http://www.xyb2b.com/goods/5531", "行云全球汇"},
    {"http://www.seatent.com/goods/2801.html", "海带商城"},
    {"http://www.papago.hk/goods-1871.html", "啪啪购"},
    {"http://mall.baidu.com/product?id=7712", "百度商城"},
    {"http://www.mia.com/item-1210.html", "蜜芽"},
    {"http://www.miyabaobei.com/item-1210.html", "蜜芽"},
    {"http://www.chuchujie.com/index.php?s=/WebProduct/product_detail/product_id/77", "楚楚街"},
    {"http://m.chuchujie.com/details/detail.html?id=77", "楚楚街"},
    {"http://www.etsy.com/listing/6512/earrings", "美国etsy购物网"},
    {"http://www.jhqqbuy.com/Detail/1802", "佳惠全球购"},
    {"http://www.bicijian.com/goods/61", "彼此间"},
    {"http://www.13qh.com/goods/30101", "俏货网"},
    {"http://product.dangdang.com/25311.html", "当当网"},
    {"http://www.milanzhan.com/bag/6651.html", "米兰站"},
    {"http://www.yffsc.com/shop/item-900", "意法网"},
    {"http://www.ule.com/item/4121.html", "邮乐网"},
    {"http://detail.vip.com/detail-1711-59.html", "唯品会"},
    {"http://www.juanpi.com/deal/8102", "卷皮网"},
    {"http://weidian.com/item.html?wfr=c&itemID=2661", "微店"},
    {"http://www.vmall.com/product/10086.html", "华为商城"},
    {"http://item.vmall.com/product/comdetail/index.html?prdId=1", "华为商城"},
    {"http://www.okbuy.com/p-nike/171.html", "好乐买"},
    {"http://mp.weixin.qq.com/s/AbC-12", "微信公众号文章"},
    {"http://www.pfhoo.com/goods/81.html", "批发户"},
    {"http://yidian.shop.nahuo.com/product/5521", "酷有拿货网"},
    {"http://www.daling.com/detail-1001.html", "达令全球好货"},
    {"http://you.163.com/item/detail?from=a&id=1006013", "网易严选"},
    {"http://item.17huo.com/item/710", "一起火"},
    {"http://www.chinabrands.com/item/product/6612.html", "外贸chinabrands"},
    {"http://www.360haoyao.com/item/9.html", "360好药"},
    {"http://www.yipihuo.com/goods/881", "易批发"},
    {"http://www.365autogo.com/product/71", "随车行"},
    {"http://tw.mall.yahoo.com/item/p0612", "yahoo奇摩"},
    {"http://www.lazada.com.my/products/dress-i1.html", "lazada商城"},
    {"http://detail.youzan.com/show/goods?alias=2x", "有赞"},
    {"http://m.beidian.com/detail/detail.html?iid=91", "贝店"},
    {"http://www.soim.com/goods/171", "韩国SOIM网"},
    {"http://www.ecduo.cn/product/66.html", "多商网"},
    {"http://item.fenqile.com/S2018.html", "分期乐"},
    {"http://www.biyao.com/products/1300.html", "必要商城"},
    {"http://www.yohobuy.com/product/5100.html", "有货"},
    {"http://www.3e3e.cn/product/4412.html", "生意网"},
    {"http://www.anta.cn/anta-9182.html", "安踏商城"},
    {"http://youpin.mi.com/detail?gid=101", "小米有品"},
    {"http://www.xiaomiyoupin.com/detail?gid=101", "小米有品"},
    {"http://shopee.tw/dress-i.1.2", "虾皮网"},
    {"http://www.xiapibuy.com/product/1/2", "虾皮网"},
    {"http://www.vvic.com/item/5c01", "搜款网"},
    {"http://www.wsy.com/item.htm?id=91", "网商园"},
    {"http://www.lv82.com/goods-171.html", "名媛网"},
    {"http://www.mtp18.com/goods/1", "MT优品"},
    {"http://www.17qcc.com/goods/61.html", "青创网"},
    {"http://item.epet.com/121.html", "E宠商城"},
    {"http://item.secoo.com/3311.shtml", "寺库网"},
    {"http://www.sooxie.com/5512.aspx", "搜鞋网"},
    {"http://www.qx.com/product/81.html", "齐心商城"},
    {"http://b2b.comix.com.cn/product/81.html", "齐心渠道"},
    {"http://www.xiaohongshu.com/goods/5a", "小红书商城"},
    {"http://www.xiaohongshu.com/goods-detail/5a", "小红书商城"},
    {"http://www.supermarto.com/common/index.html#shop/item/12", "装象平台"},
    {"http://weidian.com/p5/diary/pages/diary.php?id=1", "微店日记"},
    {"http://h5.weidian.com/show/1", "微店日记"},
    {"http://www.7dingdong.com/goods/addCart?id=1", "企叮咚"},
    {"http://www.mgebuy.com/item.html?id=1", "晨光文具"},
    {"http://www.newjg.com/goods/1", "净果商城"},
    {"http://mall.vip.qq.com/goods/1", "鹅漫U品"},
    {"http://www.xiaohongshu.com/discovery/item/5b", "小红书社区"},
    {"http://www.xiaohongshu.com/explore/5b?xsec_token=AB=", "小红书社区"},
    {"http://www.xiaohongshu.com/search_result/5b?xsec_token=AB=", "小红书社区"},
    {"http://www.xiaohongshu.com/user/profile/6c/5b?xsec_token=AB=", "小红书社区"},
    {"http://mall.gree.com/mall/item?id=1", "格力商城"},
    {"http://gz.17zwd.com/item.htm?GID=1", "一起做网店"},
    {"http://gz.17zwd.com/item/1", "一起做网店"},
    {"http://www.91jf.com/goods/1", "91家纺"},
    {"http://www.jiafang.cn/detail-id-12.html", "91家纺"},
    {"http://www.chinabrands.cn/goods/1", "环球华品"},
    {"http://haohuo.snssdk.com/views/product/item2?id=1", "头条好货"},
    {"http://www.bao66.cn/web/1", "包牛牛"},
    {"http://www.aliexpress.com/item/4000012.html", "速卖通"},
    {"http://www.toonies.cn/item/1", "托尼斯"},
    {"http://www.yiwugo.com/product/detail/1.html", "义乌购"},

    {"http://item.taobao.com/item.htm?id=5501", "淘宝网"},
    {"http://detail.tmall.com/item.htm?id=5502", "淘宝网"},
    {"http://detail.1688.com/offer/5503.html", "淘宝网"},
    {"http://www.unknown-shop.com/7", "淘宝网"},
    {"http://www.aliexpress.com/item/Red-Dress/4000012.html", "淘宝网"},
    {"http://www.aliexpress.com/store/product/Red/12_4000012.html", "淘宝网"},
    {"http://shop.x.yupoo.com/albums/1", "又拍相册"},
    {"http://img.alicdn.com/i1/a.JPG", "图片"},
    {"http://haitao.nos.netease.com/haitaoauth12", "图片"},
    {"D:\\packs\\my pack.csv", "数据包"},

    // An item's address may end in a file's name, and that of a picture in a parameter.
    {"http://item.taobao.com/item.htm?id=5501&pic=a.jpg", "淘宝网"},
    {"http://item.taobao.com/item.htm?id=5501&file=a.csv", "淘宝网"},
    {"http://detail.1688.com/offer/5503.html?pic=http://a.com/1.png", "淘宝网"},
    {"http://www.amazon.cn/dp/B07D6JXYZ1?img=a.jpg", "亚马逊"},
    {"http://you.163.com/item/detail?id=1006013&pic=a.png", "网易严选"},
    {"http://www.etsy.com/listing/6512#a.jpg", "美国etsy购物网"},
    {"http://www.unknown-shop.com/7#a.jpg", "淘宝网"},
    {"http://www.unknown-shop.com/photo.php?file=a.jpg", "图片"},
    {"http://www.unknown-shop.com/image?url=http://www.ebay.com/a.jpg", "图片"},
    {"http://img.alibaba.com/a.jpg_400x400.jpg", "图片"},
};

TEST(SiteTable, EveryLinkReachesItsSite) {
  TheWindow<MainWindow>().Open();
  TheWindow<MainWindow>().旧模式.SetChecked(false);
  std::set<std::string> reached;
  for (const auto& [example, site] : kExamples) {
    Text link = example;
    EXPECT_EQ(Text(RouteLink(link).site), site) << example;
    EXPECT_EQ(link, example);
    reached.insert(site);
  }
  for (const Site& site : Sites()) EXPECT_TRUE(reached.contains(site.name)) << site.name;
}

TEST(SiteTable, EachLinkToAnItemLeadsToThePageThatIsRead) {
  const struct {
    Text link, site, desktop;
  } cases[] = {
      {"m.1688.com/offer/42.html?x=7", "淘宝网", "detail.1688.com/offer/42.html"},
      {"detail.m.1688.com/page/index.html?x=7&offerId=42&y=8", "淘宝网",
       "detail.1688.com/offer/42.html"},
      {"h5.m.taobao.com/awp/core/detail.htm?spm=a.id=1&id=42&id=7#x", "淘宝网",
       "item.taobao.com/item.htm?id=42"},
      {"m.intl.taobao.com/detail/detail.html?id=42", "淘宝网", "item.taobao.com/item.htm?id=42"},
      {"a.m.taobao.com/i42.htm", "淘宝网", "item.taobao.com/item.htm?id=42"},
      {"world.taobao.com/item/42.htm?x=7", "淘宝网", "item.taobao.com/item.htm?id=42"},
      {"detail.m.tmall.com/item.htm?x=7&id=42", "淘宝网", "detail.tmall.com/item.htm?id=42"},
      {"item.m.jd.com/product/42.html?x=/7.html", "京东", "item.jd.com/42.html"},
      {"item.m.jd.com/ware/view.action?wareId=42", "京东", "item.jd.com/42.html"},
      {"m.suning.com/product/0070/42.html", "苏宁易购", "product.suning.com/0070/42.html"},
      {"product.m.dangdang.com/42.html?x=7", "当当网", "product.dangdang.com/42.html"},
      {"m.you.163.com/item/detail?id=42", "网易严选", "you.163.com/item/detail?id=42"},
      {"you.163.com/item/detail?x=7&id=42", "网易严选", "you.163.com/item/detail?x=7&id=42"},
      {"m.dhgate.com/product/cup/42.html", "敦煌网", "www.dhgate.com/product/cup/42.html"},
      {"m.ebay.co.uk/itm/42", "易贝", "www.ebay.co.uk/itm/42"},
      {"m.vip.com/product-17-42.html", "唯品会", "detail.vip.com/detail-17-42.html"},
      {"item.m.gome.com.cn/product-17-42.html", "国美在线", "item.gome.com.cn/17-42.html"},
      {"www.taobao.com/list/item/42.htm", "淘宝网", "item.taobao.com/item.htm?id=42"},
      {"detail.liangxinyao.com/item.htm?x=7&id=42&y=8", "淘宝网",
       "detail.tmall.com/item.htm?id=42"},
      {"item.jingdonghealth.cn/42.html?x=7", "京东", "item.jd.com/42.html"},
      {"mitem.jkcsjd.com/product/42.html", "京东", "item.jd.com/42.html"},
      {"amazon.co.uk/Some-Book/dp/B0107QP1VE", "亚马逊",
       "www.amazon.co.uk/Some-Book/dp/B0107QP1VE"},
      {"smile.amazon.com/dp/B0107QP1VE", "亚马逊", "www.amazon.com/dp/B0107QP1VE"},
      {"www.befr.ebay.be/itm/42", "易贝", "www.ebay.be/itm/42"},
      {"rover.ebay.com/rover/1/7?mpre=https%3A%2F%2Fwww.ebay.com%2Fitm%2F42", "易贝",
       "rover.ebay.com/rover/1/7?mpre=https%3A%2F%2Fwww.ebay.com%2Fitm%2F42"},
      {"dhgate.com/product/cup/42.html", "敦煌网", "www.dhgate.com/product/cup/42.html"},
      {"lazada.com.my/products/cup-i42.html", "lazada商城",
       "www.lazada.com.my/products/cup-i42.html"},
      {"rednote.com/explore/42a?xsec_token=AB=", "小红书社区",
       "www.xiaohongshu.com/explore/42a?xsec_token=AB="},
      {"haohuo.jinritemai.com/ecommerce/trade/detail/index.html?x=7&id=42", "头条好货",
       "haohuo.jinritemai.com/views/product/item2?id=42"},
      {"www.aliexpress.com/ssr/300/BundleDeals2?spm=a&productIds=42%3A7&x=8", "速卖通",
       "www.aliexpress.com/item/42.html"},
      {"www.aliexpress.com/item/42.html?productIds=7", "速卖通",
       "www.aliexpress.com/item/42.html?productIds=7"},
      {"m.mogujie.com/x6/detail/1kx9?x=7", "蘑菇街", "shop.mogujie.com/detail/1kx9"},
      {"h5.mogu.com/detail-normal/index.html?x=7&itemId=1kx9", "蘑菇街",
       "shop.mogu.com/detail/1kx9"},
      {"www.unknown-shop.com/?to=amazon.com/dp/7", "淘宝网",
       "www.unknown-shop.com/?to=amazon.com/dp/7"},
      {"h5.m.taobao.com/app/shop.htm?shopId=42", "淘宝网",
       "h5.m.taobao.com/app/shop.htm?shopId=42"},
  };
  TheWindow<MainWindow>().Open();
  TheWindow<MainWindow>().旧模式.SetChecked(false);
  for (const auto& row : cases) {
    Text link = "http://" + row.link;
    EXPECT_EQ(Text(RouteLink(link).site), row.site) << row.link;
    EXPECT_EQ(After(link, "//"), row.desktop);
  }
}

TEST(SiteTable, UsersFindEverySiteInTheListOfSupportedOnes) {
  auto& list = TheWindow<SupportedSitesWindow>();
  list.Open();
  for (const Site& site : Sites()) {
    EXPECT_TRUE(Contains(list.超级编辑框1.text(), site.name)) << site.name;
  }
}

TEST(SiteTable, TheOldModeReadsAliExpressByItsOldPages) {
  TheWindow<MainWindow>().Open();
  TheWindow<MainWindow>().旧模式.SetChecked(true);
  for (TextView item : {"Red-Dress/4000012.html?x=1.2", "4000012.html", "32-9_4000012.html"}) {
    Text link = "http://www.aliexpress.com/item/" + Text(item);
    EXPECT_STREQ(RouteLink(link).site, "淘宝网");
    EXPECT_TRUE(link.ends_with("/4000012.html")) << link;
  }
}

}  // namespace
}  // namespace vantorel

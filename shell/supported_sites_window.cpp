#include "shell/supported_sites_window.h"

#include "platform/system.h"
#include "toolkit/search.h"

namespace vantorel {
namespace {

// Name, address where it is well known, and what there is beside pictures or which tool to use.
constexpr TextView kSites[] = {
    "淘宝网 https://www.taobao.com（批量获取商品地址，主图视频/描述视频）",
    "天猫旗靓店 https://www.tmall.com（批量获取商品地址，主图视频/描述视频）",
    "天猫电器城 https://3c.tmall.com",
    "国际天猫 https://www.tmall.hk（批量获取商品地址）",
    "速卖通 https://www.aliexpress.com（批量获取商品地址）",
    "拍拍网（无专用下载，按淘宝页面尝试）",
    "1688阿里巴巴 https://www.1688.com（批量获取商品地址，主图视频/描述视频）",
    "京东商城 https://www.jd.com（批量获取商品地址，主图视频/描述视频，评论图，京东拍卖）",
    "衣联网 https://www.eelly.com（批量获取商品地址）",
    "一号店 https://www.yhd.com",
    "易贝 https://www.ebay.com",
    "苏宁易购 https://www.suning.com（主图视频/描述视频，评论图）",
    "美丽说 https://www.meilishuo.com",
    "又拍相册 https://www.yupoo.com（请用又拍相册下载）",
    "蘑菇街 https://www.mogu.com",
    "管易商城/管易分销（无专用下载，按淘宝页面尝试）",
    "顺丰优选 https://www.sfbest.com（批量获取商品地址）",
    "阿里旅游去吧 https://www.fliggy.com",
    "聚划算 https://ju.taobao.com",
    "天猫超市 https://chaoshi.tmall.com",
    "贝贝网 https://www.beibei.com",
    "亚马逊 https://www.amazon.com",
    "敦煌网 https://www.dhgate.com（批量获取商品地址）",
    "淘宝全球站 https://world.taobao.com",
    "京东闪购 https://red.jd.com",
    "阿里巴巴国际站 https://www.alibaba.com",
    "淘知",
    "洋码头 https://www.ymatou.com",
    "韩国饰品",
    "国美在线 https://www.gome.com.cn",
    "京东全球购 https://www.jd.hk",
    "QQ相册（请用QQ相册下图）",
    "新浪爱拍相册（请用新浪爱拍相册下图）",
    "淘宝及天猫的评论晒图",
    "淘宝及天猫的手机详情图",
    "折800 https://www.zhe800.com",
    "品质365",
    "飞牛网 https://www.feiniu.com（无专用下载，按淘宝页面尝试）",
    "杭州女装网 https://www.hznzcn.com",
    "淘宝联盟 https://www.alimama.com（可能已不再向本程序提供）",
    "拼多多商城 https://www.pinduoduo.com（评论图）",
    "天虹商城",
    "海尔商城 https://www.ehaier.com",
    "九机网 https://www.9ji.com",
    "网易考拉海购 https://www.kaola.com",
    "行云全球汇",
    "海带商城",
    "啪啪购",
    "百度商城",
    "蜜芽 https://www.mia.com",
    "淘宝助理导出的CSV数据包转换",
    "新浪微博相册 https://weibo.com（请用新浪微博相册下图）",
    "楚楚街 https://www.chuchujie.com",
    "美国etsy购物网 https://www.etsy.com",
    "网商园 https://www.wsy.com",
    "佳惠全球购",
    "彼此间",
    "95095医药 https://www.95095.com",
    "俏货网",
    "当当网 https://www.dangdang.com",
    "格格家供应链（无专用下载，按淘宝页面尝试）",
    "意法网",
    "邮乐网 https://www.ule.com",
    "唯品会 https://www.vip.com（可能已不再向本程序提供）",
    "候鸟供应链（无专用下载，按淘宝页面尝试）",
    "卷皮网 https://www.juanpi.com",
    "天堂图片网 https://www.ivsky.com（请用天堂图片网下图）",
    "淘宝店铺装修模板（请用店铺装修模板下图）",
    "微店 https://www.weidian.com（微店日记）",
    "华为商城 https://www.vmall.com",
    "好乐买 https://www.okbuy.com",
    "微信公众号文章 https://mp.weixin.qq.com",
    "批发户 https://www.pfhoo.com",
    "酷有拿货网 https://www.nahuo.com",
    "达令全球好货 https://www.daling.com",
    "网易严选 https://you.163.com",
    "一起火 https://www.17huo.com",
    "外贸chinabrands https://www.chinabrands.com",
    "360好药 https://www.360haoyao.com",
    "易批发",
    "图虫摄影师相册 https://tuchong.com（请用图虫相册下图）",
    "随车行",
    "一起做网店 https://www.17zwd.com（可能已不再向本程序提供）",
    "yahoo奇摩 https://tw.mall.yahoo.com（商城已关闭）",
    "lazada商城 https://www.lazada.com",
    "优惠券精选（无专用下载，按淘宝页面尝试）",
    "有赞 https://www.youzan.com",
    "贝店 https://www.beidian.com",
    "韩国SOIM网",
    "多商网",
    "分期乐 https://www.fenqile.com",
    "米兰站",
    "必要商城 https://www.biyao.com",
    "有货 https://www.yohobuy.com",
    "POCO相册 https://www.poco.cn（请用POCO相册下载）",
    "生意网 https://www.3e3e.cn（主图视频/描述视频）",
    "有图相册 https://www.uootu.com（请用有图相册下载）",
    "微商相册 https://www.szwego.com（请用微商相册下载）",
    "安踏商城 https://www.anta.com",
    "小米有品 https://www.xiaomiyoupin.com",
    "虾皮网 https://shopee.com（可能已不再向本程序提供）",
    "1688企业相册（请用阿里巴巴相册下载）",
    "搜款网 https://www.vvic.com",
    "名媛网",
    "MT优品",
    "京东大药房 https://yiyao.jd.com",
    "淘宝直通车（请用直通车图片下载，可能已不再向本程序提供）",
    "青创网 https://www.17qcc.com",
    "E宠商城 https://www.epet.com",
    "寺库网 https://www.secoo.com",
    "搜鞋网 https://www.sooxie.com",
    "百度贴吧 https://tieba.baidu.com（请用贴吧图片批量下载）",
    "齐心商城",
    "齐心渠道",
    "小红书商城 https://www.xiaohongshu.com",
    "花瓣网 https://huaban.com（请用花瓣网图片批量下载）",
    "装象平台",
    "企叮咚",
    "晨光文具",
    "净果商城",
    "鹅漫U品",
    "小红书社区 https://www.xiaohongshu.com",
    "格力商城 https://mall.gree.com",
    "91家纺 https://www.91jf.com",
    "环球华品",
    "头条好货",
    "包牛牛 https://www.bao66.cn",
    "堆糖网 https://www.duitang.com（请用堆糖生活家批量下载）",
    "托尼斯",
    "义乌购 https://www.yiwugo.com",
};

Text SupportedSites() {
  std::vector<Text> lines;
  for (const TextView site : kSites) {
    lines.push_back(NumberText(lines.size() + 1) + "、" + Text(site));
  }
  return Join(lines, "\r\n");
}

}  // namespace

SupportedSitesWindow::SupportedSitesWindow()
    : Window("【Vantorel】暂时支持下图的平台", {740, 510}) {
  closesOnEscape = true;
  onCreated = [this] {
    超级编辑框1.SetReadOnly(true);
    超级编辑框1.SetText(SupportedSites());
  };
  超级编辑框1.onKeyDown = [this](const Key& key) {
    if (key.code != 13) return true;
    Close();
    return false;
  };
  按钮1.onClick = [this] { Close(); };
  超级编辑框1.onRightDown = [this] { 支持右键.PopUp(); };
  全选.onChoose = [this] {
    超级编辑框1.Focus();
    超级编辑框1.SelectAll();
  };
  复制.onChoose = [this] { SetClipboardText(超级编辑框1.selectedText()); };
}

}  // namespace vantorel

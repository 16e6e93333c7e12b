#include "toolkit/desktop_link.h"

#include "toolkit/encoding.h"
#include "toolkit/escapes.h"
#include "toolkit/links.h"
#include "toolkit/regex.h"
#include "toolkit/search.h"
#include "toolkit/web_text.h"

namespace vantorel {
namespace {

// 1688's phones write the words that were searched for in UTF-8, and its desktop page in GBK.
Text WithWordsInGbk(const Text& search) {
  const size_t words = Find(search, "=") + 1;
  const Bytes written = PercentDecode(Replace(search.substr(words), "+", " "));
  return search.substr(0, words) +
         UrlEncodeGbk(IsUtf8(written) ? Utf8BytesToGbkText(written) : TextOfBytes(written));
}

constexpr struct {
  TextView copied, known;
  Text (*rewrite)(const Text& known) = nullptr;
} kForms[] = {
    // Items
    {R"(^http://(?:detail\.)?m\.1688\.com/(?!winport/)(?:offer/|[^#]*?[?&]offerId=)(\d+).*)",
     "http://detail.1688.com/offer/$1.html"},
    {R"(^http://(?!shop)(?:[\w-]+\.)*m\.(?:intl\.)?taobao\.com/)"
     R"((?:i|[^#]*?[?&](?:item_?)?id=)(\d+).*)",
     "http://item.taobao.com/item.htm?id=$1"},
    {R"(^http://(?:[\w-]+\.)*taobao\.com/(?:list/)?item/(\d+).*)",
     "http://item.taobao.com/item.htm?id=$1"},
    {R"(^http://(?:detail|a)\.m\.tmall\.\w+/(?:i|[^#]*?[?&]id=)(\d+).*)",
     "http://detail.tmall.com/item.htm?id=$1"},
    {R"(^http://detail\.(?:m\.)?liangxinyao\.com/[^#]*?[?&]id=(\d+).*)",
     "http://detail.tmall.com/item.htm?id=$1"},
    {R"(^http://item\.m\.jd\.(\w+)/(?:product/|[^#]*?[?&](?:wareId|sku|skuId)=)(\d+).*)",
     "https://item.jd.$1/$2.html"},
    {R"(^http://m?item\.(?:m\.)?(?:jingdonghealth\.cn|yiyaojd\.com|jkcsjd\.com)/)"
     R"((?:product/|[^#]*?[?&](?:wareId|sku|skuId)=)?(\d+).*)",
     "https://item.jd.com/$1.html"},
    {R"(^http://m\.suning\.com/product/)", "http://product.suning.com/"},
    {R"(^http://product\.m\.dangdang\.com/(?:[^#]*?[?&]pid=)?(\d+).*)",
     "http://product.dangdang.com/$1.html"},
    {R"(^http://m\.you\.163\.com/)", "http://you.163.com/"},
    {R"(^http://m\.(dhgate|vvic)\.)", "http://www.$1."},
    {R"(^http://(?:(?:m|www)\.)?(?:xiaohongshu|rednote)\.com/)", "http://www.xiaohongshu.com/"},
    // "www.befr.ebay.be", "smile.amazon.com"
    {R"(^http://(?!rover\.)(?:[\w-]+\.)*(amazon|ebay)\.(?=(?:com?\.)?\w+(?![\w.])))",
     "http://www.$1."},
    {R"(^http://m\.vip\.com/product-)", "http://detail.vip.com/detail-"},
    {R"(^http://item\.m\.gome\.com\.cn/product-)", "http://item.gome.com.cn/"},
    {R"(^http://(haohuo\.\w+\.com)/(?!views/product/item2)[^#]*?[?&]id=(\d+)\b.*)",
     "http://$1/views/product/item2?id=$2"},
    {R"(^http://((?:[\w-]+\.)*aliexpress\.\w+)/(?!item/|store/)[^#]*?[?&]productIds=(\d+).*)",
     "http://$1/item/$2.html"},
    {R"(^http://(?:m|h5)\.(mogu(?:jie)?)\.com/(?:(?:[^?#]*/)?detail/|[^#]*?[?&]itemId=)(\w+).*)",
     "http://shop.$1.com/detail/$2"},

    // Shops
    {R"(^http://shop\.m\.jd\.(\w+)/[^#]*?[?&]shopId=(\d+).*)", "http://mall.jd.$1/index-$2.html"},
    {R"(^http://winport\.m\.1688\.com/[^#]*?[?&]memberId=([\w-]+).*)",
     "http://sale.1688.com/factory/card.html?memberId=$1"},
    {R"(^http://m\.1688\.com/winport/(?:company/)?([\w-]+).*)",
     "http://sale.1688.com/factory/card.html?memberId=$1"},
    {R"(^http://(?:store|shop\.m)\.(?:taobao|tmall)\.com/[^#]*?[?&]shop_?id=(\d+).*)",
     "http://shop$1.taobao.com/"},
    {R"(^http://(shop\d+)\.m\.taobao\.com/)", "http://$1.taobao.com/"},
    {R"(^http://([\w-]+)\.m\.tmall\.(com|hk)/)", "http://$1.tmall.$2/"},
    {R"(^http://m\.(?:\w+\.)?aliexpress\.\w+/store/[^#]*?[?&]shopId=(\d+).*)",
     "http://www.aliexpress.com/store/$1"},
    {R"(^http://(?:[\w-]+\.)*aliexpress\.(?:ru|us)/store/)", "http://www.aliexpress.com/store/"},

    // Lists
    {R"(^http://so\.m\.jd\.com/[^#]*?[?&]keyword=([^&#]+).*)",
     "http://search.jd.com/Search?keyword=$1&enc=utf-8"},
    {R"(^http://m\.1688\.com/offer_search/[^#]*?[?&]keywords=([^&#]+).*)",
     "http://s.1688.com/selloffer/offer_search.htm?keywords=$1", WithWordsInGbk},

    // Albums
    {R"(^(http://[\w.-]+)/static/index\.html[^#]*#/theme_detail/([\w-]+)/([\w-]+).*)",
     "$1/weshop/goods/$2/$3"},
    {R"(^(http://[\w.-]+)/static/index\.html[^#]*?[?&]shop_id=([\w-]+)[^#]*#/album_home.*)",
     "$1/weshop/store/$2"},
    {R"(^http://(?:\w+\.)?duitang\.com/people/\?(?!user_id=)(?:[^#]*?&)?(?:user_)?id=(\d+).*)",
     "https://www.duitang.com/people/?user_id=$1"},
    // Places and topics have longer numbers, and such with letters.
    {R"(^http://m\.weibo\.cn/p/\w+\?(?:[^#]*&)?containerid=\d{6}(\d{5,10})(?![0-9a-z]).*)",
     "https://weibo.com/u/$1"},
    {R"(^http://(?:m\.)?weibo\.cn/(?:profile/)?)", "https://weibo.com/"},
    {R"(^http://(?:m\.)?ivsky\.com/)", "http://www.ivsky.com/"},
    {R"(^http://(?:\w+\.)?uootu\.com/+(\d))", "https://www.uootu.com/$1"},
    {R"(^http://(\d+)\.qzone\.qq\.com)", "http://user.qzone.qq.com/$1"},
    {R"(^http://h5\.qzone\.qq\.com/[^#]*?[?&]hostuin=(\d+).*)", "http://user.qzone.qq.com/$1"},
};

}  // namespace

Text DesktopLink(TextView link) {
  const Text copied = HttpLink(WithoutTitle(link));
  for (const auto& form : kForms) {
    const Text known = ReplacePattern(copied, form.copied, form.known);
    if (known != copied) return form.rewrite ? form.rewrite(known) : known;
  }
  return Text(link);
}

}  // namespace vantorel

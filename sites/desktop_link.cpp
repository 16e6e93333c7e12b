#include "sites/desktop_link.h"

#include "toolkit/regex.h"
#include "toolkit/search.h"

namespace vantorel {

Text DesktopLink(TextView link) {
  constexpr struct {
    TextView forPhones, desktop;
  } kForms[] = {
      {R"(^http://(?:detail\.)?m\.1688\.com/(?:offer/|[^#]*?[?&]offerId=)(\d+).*)",
       "http://detail.1688.com/offer/$1.html"},
      {R"(^http://(?:[\w-]+\.)*m\.(?:intl\.)?taobao\.com/(?:i|[^#]*?[?&](?:item_?)?id=)(\d+).*)",
       "http://item.taobao.com/item.htm?id=$1"},
      {R"(^http://world\.taobao\.com/item/(\d+).*)", "http://item.taobao.com/item.htm?id=$1"},
      {R"(^http://(?:detail|a)\.m\.tmall\.\w+/(?:i|[^#]*?[?&]id=)(\d+).*)",
       "http://detail.tmall.com/item.htm?id=$1"},
      {R"(^http://item\.m\.jd\.(\w+)/(?:product/|[^#]*?[?&](?:wareId|sku|skuId)=)(\d+).*)",
       "https://item.jd.$1/$2.html"},
      {R"(^http://m\.suning\.com/product/)", "http://product.suning.com/"},
      {R"(^http://product\.m\.dangdang\.com/(?:[^#]*?[?&]pid=)?(\d+).*)",
       "http://product.dangdang.com/$1.html"},
      {R"(^http://m\.you\.163\.com/)", "http://you.163.com/"},
      {R"(^http://m\.(dhgate|ebay|vvic)\.)", "http://www.$1."},
      {R"(^http://m\.vip\.com/product-)", "http://detail.vip.com/detail-"},
      {R"(^http://item\.m\.gome\.com\.cn/product-)", "http://item.gome.com.cn/"},
  };
  for (const auto& [forPhones, desktop] : kForms) {
    if (const Text found = ReplacePattern(link, forPhones, desktop); found != link) return found;
  }
  return Text(link);
}

}  // namespace vantorel

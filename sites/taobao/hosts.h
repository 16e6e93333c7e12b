// The hosts and domains of Taobao, Tmall, 1688 and AliExpress, which many stages share.
#pragma once

#include "toolkit/text.h"

namespace vantorel {

inline constexpr TextView kTmallLabel = ".tmall.";
inline constexpr TextView kTmallDetailHost = "detail.tmall.com";
inline constexpr TextView kDomain1688 = "1688.com";
inline constexpr TextView kAliExpressLabel = ".aliexpress.";
inline constexpr TextView k1688ItemHost = "detail.1688.com";
inline constexpr TextView kTaobaoWorldHost = "world.taobao.com";  // 淘宝网全球站
inline constexpr TextView kTaobaoDescriptionHost = "dsc.taobaocdn.com";
inline constexpr TextView kStaticDescriptionHost = "desc.alicdn.com";
inline constexpr TextView kNewDescriptionHost = "descnew.taobao.com";
inline constexpr TextView kNewDescriptionShortHost = "dscnew.taobao.com";
inline constexpr TextView kTaobaoVideoHost = "cloud.video.taobao.com";
inline constexpr TextView kAliExpressVideoHost = "video.aliexpress-media.com";
inline constexpr TextView kShareDomain = "tb.cn";  // of the short links that phones pass on
inline constexpr TextView kTaobaoLoginHost = "login.taobao.com";
inline constexpr TextView kTaobaoDetailCacheHost = "hws.m.taobao.com";
inline constexpr TextView kTaobaoRateHost = "rate.taobao.com";
inline constexpr TextView kTmallRateHost = "rate.tmall.com";
inline constexpr TextView kTmallPriceService = "//mdskip.";  // how pages name its host
inline constexpr TextView kAlibabaPictureDomain = "alicdn.com";
inline constexpr TextView kAlibabaPictureHost = "gw.alicdn.com";
inline constexpr TextView kAlibabaAssetHost = "assets.alicdn.com";
inline constexpr TextView kTaobaoUploadHost = "img.alicdn.com";    // what shops have uploaded
inline constexpr TextView kTaobaoMobileHost = "api.m.taobao.com";  // the interface for phones
inline constexpr TextView kTmallMobileHost = "detail.m.tmall.com";
inline constexpr TextView kPharmacyDomain = "95095.com";  // 95095医药

}  // namespace vantorel

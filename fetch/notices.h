// The words by which sites say what stands in a page's place. Good pages may hold any of them, in
// a title or in what a seller writes: ask only for pages on which nothing was found. Pure
// functions.
#pragma once

#include "fetch/replies.h"

namespace vantorel {

// "温馨提示", "出错了".
bool HasTitleOfNotice(TextView page);

// "系统繁忙". Enough for a short text that says nothing else.
bool HasWordsOfBusySite(TextView words);
// "抱歉由于访问频繁导致无法搜索，请稍后再试！" Such a sentence tells on a page of any size.
bool AsksToComeBack(const Page& page);
// JD's "验证一下", "前往登录".
bool AsksForLogin(TextView page);

// A check: "向右滑动完成拼图". A gallery says "左右滑动" too.
bool AsksToSlide(TextView page);
// A login by QR code: "手机扫码登录". Shops also show it beside what is open to all.
bool AsksToScan(TextView words);

// The item that the link names has been removed.
bool SaysItemIsGone(const Page& page);
// There is no such shop, or it was closed.
bool SaysShopIsGone(const Page& page);

}  // namespace vantorel

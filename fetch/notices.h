// Notices that name no reason which replies.h knows. Pure functions.
#pragma once

#include "toolkit/html.h"
#include "toolkit/search.h"

namespace vantorel {

// "温馨提示", "出错了". An item's name may hold such a word too.
inline bool HasTitleOfNotice(TextView page) {
  return ContainsAny(TitleOf(page),
                     {"提示", "公告", "错误", "出错", "抱歉", "error", "sorry", "notice"});
}

}  // namespace vantorel

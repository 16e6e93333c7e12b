// The marketplaces that can be searched by keyword, one file each in this folder.
#pragma once

#include "collectors/link_run.h"

namespace vantorel {

// The sites' codes for the sort list stand in this order.
inline const std::vector<Text> kSearchSortLabels = {"默认", "销量高到低", "人气高到低",
                                                    "价格高到低", "价格低到高"};

struct KeywordQuery {
  Text keyword;
  std::pair<int, int> pages;  // the first and the last
};

void SearchTaobaoItems(LinkRun& run, const KeywordQuery& query);
void SearchTmallItems(LinkRun& run, const KeywordQuery& query);
void Search1688Offers(LinkRun& run, const KeywordQuery& query);
void SearchJdItems(LinkRun& run, const KeywordQuery& query);
void SearchPfhooItems(LinkRun& run, const KeywordQuery& query);
void SearchVipItems(LinkRun& run, const KeywordQuery& query);
void SearchPinduoduoItems(LinkRun& run, const KeywordQuery& query);  // has a first page only

}  // namespace vantorel

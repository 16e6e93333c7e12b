// Every site that the program knows, and which links belong to it.
#pragma once

#include <vector>

#include "batch/batch.h"

namespace vantorel {

struct Site {
  const char* name;
  // Parts of a link, any of which makes it the site's, letter case counting. "*" stands for
  // anything in between.
  std::vector<TextView> keys;
  Scraper scrape;
  // Links that Taobao's downloader takes instead. It may put a better address in the link's place.
  bool (*isTaobaoLike)(Text& link) = nullptr;
};

// In the order in which they are asked: a site's special links before its others.
const std::vector<Site>& Sites();

// For the batch: links that no site knows are taken for Taobao's, as are Tmall's and 1688's.
Route RouteLink(Text& link);

}  // namespace vantorel

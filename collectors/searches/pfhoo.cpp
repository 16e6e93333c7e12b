// 批发户: the pages of its search.
#include "collectors/link_cuts.h"
#include "collectors/searches/searches.h"
#include "toolkit/encoding.h"
#include "toolkit/escapes.h"
#include "toolkit/search.h"

namespace vantorel {

void SearchPfhooItems(LinkRun& run, const KeywordQuery& query) {
  const Text site = "http://www.pfhoo.com";
  const Text search = site + "/search?keywords=" + UrlEncodeGbk(GbkToUtf8(query.keyword)) +
                      run.Sort({"", "&sort=4", "&sort=5", "&sort=7", "&sort=8"});
  const auto read = [&](int number) {
    return ReadOnce(search + "&pagenumber=" + NumberText(number));
  };
  const auto links = [&](const Text& page) {
    return LinksOfIds(site + "/p/", Pieces(page, "<div id=\"pro_", "\""), ".html");
  };
  run.Walk({.read = read, .links = links, .sign = kNoFrame, .range = query.pages});
}

}  // namespace vantorel

#include "sites/taobao/item_page.h"

#include "sites/taobao/hosts.h"
#include "toolkit/elements.h"
#include "toolkit/search.h"

namespace vantorel {
namespace {

constexpr auto kAnyCase = Letters::kAnyCase;

// The property of the page's script that has pictures.
Text NameScriptProperty(TextView page) {
  const Text name = GetTextBetween(page, "prop\":\"", "\"");
  if (!Contains(page, "prop\":\"") || name.empty()) return Text(page);
  return Replace(page, ">" + name + "</span>", ">颜色</span>", kAnyCase);
}

}  // namespace

Text WithPlainSlashes(TextView page) { return Replace(page, "\\/", "/"); }

Text PageForPictureLists(TextView page) {
  constexpr Rewrite kRows[] = {
      {")", "\""}, {"J_ThumbNav", "J_UlThumb"}, {"_70x70.jpg", "_50x50.jpg"}, {"https:", "http:"}};
  Text lists = Rewritten(page, kRows);
  constexpr TextView kStart = "mainpic-";
  const size_t start = Find(lists, kStart, 0, kAnyCase);
  if (start == kNotFound) return lists;
  const size_t end = Find(lists, "</i>", start + kStart.size(), kAnyCase);
  if (end != kNotFound) lists.erase(start + kStart.size(), end - start - kStart.size());
  return lists;
}

Text PageForSkuLists(TextView page, TextView link) {
  constexpr TextView kMarker = "J_TSaleProp tb-clearfix tb-img";
  constexpr Rewrite kRows[] = {{"tb-img-alias", "", kAnyCase},
                               {">花型</span>", ">颜色</span>", kAnyCase},
                               {">花纹</span>", ">颜色</span>", kAnyCase},
                               {">图案</span>", ">颜色</span>", kAnyCase},
                               {">图形</span>", ">颜色</span>", kAnyCase},
                               {">外观颜色</span>", ">颜色</span>", kAnyCase},
                               {">规格</span>", ">颜色</span>", kAnyCase}};
  Text labelled(page);
  if (Contains(link, kTaobaoWorldHost)) {
    labelled = Remove(labelled, "class=\"tb-img\"", kAnyCase);
    const TextView label = Contains(labelled, ">颜色分类</dt>") ? ">颜色分类</dt>" : ">颜色</dt>";
    if (Contains(labelled, label)) labelled = Replace(labelled, label, kMarker, kAnyCase);
  }
  labelled = NameScriptProperty(Rewritten(labelled, kRows));
  if (!Contains(labelled, "tb-img") && Contains(link, "tmall")) {
    labelled = Replace(labelled, ">颜色分类</dt>", "tb-img", kAnyCase);
  }
  return labelled;
}

Text WithoutBlanksAtColons(TextView page) {
  if (!Contains(page, ": ")) return page;
  Text squeezed;
  for (const char c : page) {
    while (c == ':' && squeezed.ends_with(' ')) squeezed.pop_back();
    if (c != ' ' || !squeezed.ends_with(':')) squeezed += c;
  }
  return squeezed;
}

Text PageForDescription(TextView page) {
  constexpr TextView kFormA = "g_config.dynamicScript(\"location.protocol ? ";
  constexpr TextView kFormB = "g_config.dynamicScript(\"location.protocol ? \"//";
  constexpr Rewrite kRows[] = {{"tfsUrl\":\"", kFormA},
                               {"descUrl=\"", kFormB},
                               {"location.protocol==='http:' ? '//", kFormB, kAnyCase},
                               {"' :", "\""},
                               {"////", "//"},
                               {kStaticDescriptionHost, kTaobaoDescriptionHost, kAnyCase},
                               {kNewDescriptionShortHost, kNewDescriptionHost, kAnyCase},
                               {"valFlashUrl:\"", "valFlashUrl\":\"", kAnyCase},
                               {"descriptionUrl\":\"", "window.runParams.descUrl=\""}};
  // Its description addresses may hold brackets.
  const bool isAliExpress = Contains(page, "sku-attr sku-color clearfix") ||
                            Contains(page, "sku-attr-list util-clearfix");
  const Text told = Rewritten(WithoutBlanksAtColons(WithDoubleQuotes(
                                  isAliExpress ? Text(page) : PageForPictureLists(page))),
                              kRows);
  if (Contains(told, "data-tfs-url=")) return told;
  return Replace(told, "detailUrl\":\"", "data-tfs-url=\"");
}

}  // namespace vantorel

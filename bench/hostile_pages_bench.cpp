// Pages that are made to be costly: ten times the size may take at most twenty times as long.
#include <malloc.h>

#include <ctime>

#include "bench/ratio.h"
#include "item/description.h"
#include "sites/taobao/item_facts.h"
#include "toolkit/html.h"
#include "toolkit/json.h"
#include "toolkit/regex.h"
#include "toolkit/scripts.h"

namespace vantorel {
namespace {

// Each part between "《" and "》" is repeated up to that size; "№" in it counts the repetitions.
Text PageOf(TextView pattern, size_t size) {
  Text page = UpTo(pattern, "《");
  for (const Text& piece : Pieces(pattern, "《")) {
    const Text part = UpTo(piece, "》");
    for (size_t end = page.size() + size, n = 100'000; page.size() < end; ++n) {
      page += Replace(part, "№", NumberText(n));
    }
    page += After(piece, "》");
  }
  return page;
}

// Stands still while other programs have the processor.
struct ProcessorClock {
  static std::chrono::duration<double> now() {
    return std::chrono::duration<double>(double(std::clock()) / CLOCKS_PER_SEC);
  }
};

void Hostile(benchmark::State& state, TextView pattern, void (*read)(const Text& page)) {
  // Freed memory is kept, or the large page alone would pay for fresh memory in every round.
  mallopt(M_TRIM_THRESHOLD, 512 << 20);
  mallopt(M_MMAP_THRESHOLD, 32 << 20);
  const Text large = PageOf(pattern, 100'000), small = PageOf(pattern, 10'000);
  MeasureRatio<ProcessorClock>(
      state, 20, [&] { read(large); }, [&] { read(small); });
}

void ReadBlocks(const Text& page) { CutAllBetween(page, "{", "}"); }
void ReadVideos(const Text& page) { CutAllBetween(page, "//video", ".mp4", {Letters::kAnyCase}); }
void ReadElements(const Text& page) { ElementsWith(page, "word"); }
void ReadText(const Text& page) { StripHtmlTags(page); }
void ReadValues(const Text& page) { Json::AllBehind(page, "key"); }
void ReadEachKey(const Text& page) {
  const Json object = Json::Parse(page);
  for (const auto& member : object.members()) object[member.first];
}
void ReadByPattern(const Text& page) { ReplacePattern(page, "<link[^>]*>|b", ""); }
void ReadScripts(const Text& page) { WithoutScripts(page); }
void ReadDescription(const Text& page) {
  const DescriptionPage description(WithoutFirstDivTag(WithoutPlaceholder(page, "/blank.gif")));
  for (size_t i = 0; i < description.addresses().size(); ++i) description.IsImgSource(i);
}
void ReadTmall(const Text& page) { FactsOn(page, "http://detail.tmall.com/item.htm?id=1"); }

constexpr struct {
  const char* name;
  TextView pattern;
  void (*read)(const Text&);
} kPages[] = {
    {"open_braces", "《{》}", ReadBlocks},
    {"video_hosts", "《//video》.mp4", ReadVideos},
    {"tags_in_values", R"(<a《="<"》> word)", ReadElements},
    {"long_tag_name", R"(<a《="<a"》 word>《<a="<a"="<a"》)", ReadElements},
    {"spaces", "《 》《a》", ReadText},
    {"many_keys", R"({《"№":1,》})", ReadEachKey},
    {"values_cut_short", "《key:[/*》", ReadValues},
    {"values_in_values", "《key:[/*》*/《1,》]", ReadValues},
    {"deep_values", "《key:{》", ReadValues},
    {"open_links", "《<link b》", ReadByPattern},
    {"open_scripts", "《<script>》《<a b='<' onload=1 》", ReadScripts},
    {"addresses_in_addresses", "《http://a.com/?u=》", ReadDescription},
    {"addresses_without_tags", R"(《 src="http://a.com/№.jpg"》)", ReadDescription},
    {"placeholders", "《/blank.gif》", ReadDescription},
    {"long_div_tag", "《<div》>《<div》x《>》", ReadDescription},
    {"blanks_at_a_colon", "a:《 》", ReadTmall},
    {"many_skus",
     R"h(tb-img《<li data-value="1:№"><a style="background:url(//img.alicdn.com/№.jpg)">)h"
     R"(<span>c№</span></li>》</ul>propertyMemoMap:{《"1:№":"c№",》})"
     R"("skuMap":{《";1:№;2:№;":{"price":"1"},》}})",
     ReadTmall},
};

const bool kRegistered = [] {
  for (const auto& page : kPages) {
    benchmark::RegisterBenchmark(page.name, Hostile, page.pattern, page.read)
        ->Iterations(3)
        ->Unit(benchmark::kMillisecond);
  }
  return true;
}();

}  // namespace
}  // namespace vantorel

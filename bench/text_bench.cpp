// Pages of megabytes are cut again and again, and link boxes hold thousands of lines.
#include <malloc.h>

#include <cstring>

#include "bench/ratio.h"
#include "toolkit/links.h"
#include "toolkit/search.h"

namespace vantorel {
namespace {

constexpr TextView kMarker = "\"price\":\"";

// 2 MB of Chinese text, with markup or without any byte below 0x80 in it, and a value at its end.
Text Page(bool markup) {
  Text page;
  for (uint32_t i = 1; page.size() < 2'000'000; i = i * 1'664'525 + 1'013'904'223) {
    page += static_cast<char>(0xB0 + (i >> 8) % 0x40);
    page += static_cast<char>(0xA1 + (i >> 16) % 0x5E);
    if (markup && (i >> 24) % 32 == 0) page += "</a></li>\r\n<li class=\"item\"><a href=\"//h/\">";
  }
  return page.append(kMarker).append("12.5\"}");
}

void CutFromTheEnd(benchmark::State& state, bool markup, Letters letters, double most) {
  const Text page = Page(markup);
  MeasureRatio(
      state, most,
      [&] { benchmark::DoNotOptimize(GetTextBetween(page, kMarker, "\"", 0, letters)); },
      [&] {
        benchmark::DoNotOptimize(memmem(page.data(), page.size(), kMarker.data(), kMarker.size()));
      });
}
BENCHMARK_CAPTURE(CutFromTheEnd, exact, true, Letters::kExact, 2);
BENCHMARK_CAPTURE(CutFromTheEnd, any_case, true, Letters::kAnyCase, 10);
BENCHMARK_CAPTURE(CutFromTheEnd, exact_without_markup, false, Letters::kExact, 2);
BENCHMARK_CAPTURE(CutFromTheEnd, any_case_without_markup, false, Letters::kAnyCase, 10);

// Ten times the links may take ten times as long, and somewhat more for memory that is farther.
void RemoveDuplicates(benchmark::State& state, Text (*remove)(TextView)) {
  // Freed memory is kept, or the long list alone would pay for fresh pages in every round.
  mallopt(M_TRIM_THRESHOLD, 64 << 20);
  mallopt(M_MMAP_THRESHOLD, 16 << 20);
  const auto links = [](int count) {
    Text lines;
    for (int i = 0; i < count; ++i) {
      lines += "https://item.shop.example/item.htm?id=" + NumberText(i * 7 % (count / 2)) + "\r\n";
    }
    return lines;
  };
  const Text many = links(10'000), few = links(1'000);
  MeasureRatio(
      state, 20, [&] { benchmark::DoNotOptimize(remove(many)); },
      [&] { benchmark::DoNotOptimize(remove(few)); });
}
BENCHMARK_CAPTURE(RemoveDuplicates, lines, RemoveDuplicateLines);
BENCHMARK_CAPTURE(RemoveDuplicates, link_box, TidyLinks);

}  // namespace
}  // namespace vantorel

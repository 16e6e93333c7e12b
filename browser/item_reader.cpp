#include "browser/item_reader.h"

#include <memory>

#include "platform/shared.h"
#include "toolkit/html.h"

namespace vantorel {
namespace {

Page Judged(Page page, const ItemGate& gate) {
  if (!page.text.empty() && gate.holdsItem(page.text)) return {.text = page.text, .url = page.url};
  const Trouble known = gate.barrier ? gate.barrier(page) : Trouble::kNone;
  return {.trouble = known == Trouble::kNone ? WhyNothingOn(page) : known};
}

}  // namespace

// All plain reads are tried before the browser, since the user may be away while the batch runs.
Page ReadOrAskUser(const Text& url, const ItemGate& gate) {
  std::vector<std::function<Page()>> reads = gate.reads;
  if (reads.empty()) {
    reads.push_back([&] { return ReadUntil("", url, {.via = Via::kWebRequest, .tries = 3}); });
  }
  Trouble trouble = Trouble::kNone;
  for (const auto& read : reads) {
    const Page page = Judged(read(), gate);
    if (!page.failed()) return page;
    if (trouble == Trouble::kNone) trouble = page.trouble;
  }
  const bool mayBeFilled = gate.scriptsFillPage && trouble == Trouble::kNotRecognised;
  if (trouble != Trouble::kLoginNeeded && !mayBeFilled) return {.trouble = trouble};

  const auto last = std::make_shared<Shared<Page>>();  // that the window has shown
  const auto troubleOn = [gate, last](const Page& shown) {
    *last = Judged(shown, gate);
    return last->get().trouble;
  };
  if (!AskBrowser(gate.inBrowser, {.url = url, .troubleOn = troubleOn, .isBarred = !mayBeFilled}))
    return {.trouble = trouble};
  Page page = last->get();
  if (page.trouble == Trouble::kNotRecognised) page.trouble = trouble;
  return page;
}

bool IsOrLeadsTo(const Page& page, std::initializer_list<TextView> words) {
  constexpr size_t kTiny = 5'000;
  return ContainsAny(page.url, words) ||
         ContainsAny(page.text.size() < kTiny ? page.text : TitleOf(page.text), words);
}

}  // namespace vantorel

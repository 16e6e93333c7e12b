/*
 * Fills in the pictures of an item's choices where the desktop page has only an empty panel, and
 * turns to the browser only if the page for phones tells nothing.
 */
#include "sites/jd/drawn_colours.h"

#include <algorithm>

#include "browser/late_parts.h"
#include "toolkit/json.h"

namespace vantorel {
namespace {

using Pictures = std::vector<PictureToSave>;

// Nothing where that page doesn't tell them. An item may come in sizes only, which have none.
std::optional<Pictures> ColoursForPhones(const Text& id) {
  const Text page = ReadJdMobilePage(id).text;
  const std::vector<Json> choices = Json::Behind(page, "\"newColorSize\"").items();
  const auto hasColour = [](const Json& choice) { return !choice["color"].text().empty(); };
  // This empty list is an answer, unlike nullopt: it spares an item with sizes only the wait for
  // the browser.
  if (!choices.empty() && std::ranges::none_of(choices, hasColour)) return Pictures();
  Pictures pictures = JdItemOn(page).skuPictures;
  return pictures.empty() ? std::nullopt : std::optional(std::move(pictures));
}

}  // namespace

void AddDrawnColours(ItemDownload& item, JdItem& facts) {
  if (!facts.leavesColoursToScript || !KindOf(Kind::kSku).wanted()) return;
  if (auto pictures = ColoursForPhones(facts.id)) {
    facts.skuPictures = std::move(*pictures);
    return;
  }
  const LateParts late =
      WaitForLateParts(item, JdDesktopLink(facts.id), {{"属性图", {"#" + Text(kJdColourPanel)}}});
  // Only the colours are taken from the finished page.
  facts.skuPictures = JdItemOn(late.page).skuPictures;
}

}  // namespace vantorel

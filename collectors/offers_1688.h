// 1688's lists of offers, as its scripts draw them: those of a shop, of one of its categories, and
// of a search. For workers.
#pragma once

#include "collectors/link_run.h"

namespace vantorel {

inline constexpr TextView kOfferStem = "detail.1688.com/offer/";
Links OfferLinks(TextView text);
// Factories have a site of their own, "https://sale.1688.com/factory/ab12.html?memberId=b2b-1".
inline constexpr TextView k1688Factory = "//sale.1688.com/factory/";

// In front of the name of a category that has no address of its own, behind that of its shop's
// list: "http://red.1688.com/page/offerlist.htm#category=T恤".
inline constexpr TextView kNamedCategory = "#category=";

// A shop's list, that of one of its categories, or that of a factory.
void WalkShopOffers(LinkRun& run, const Text& list, const Pace& pause = {});
// The address without the number of its page.
void WalkFoundOffers(LinkRun& run, const Text& search,
                     std::optional<std::pair<int, int>> pages = {});

// The page of a shop's list, and the names of its categories in their order.
Page ReadDrawnCategories(const Text& list, std::vector<Text>& names);

}  // namespace vantorel

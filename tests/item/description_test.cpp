#include "item/description.h"

#include <gtest/gtest.h>

namespace vantorel {
namespace {

TEST(Description, EachPictureIsTakenOnceAndWhole) {
  const struct {
    Text html;
    std::vector<Text> shown;
  } cases[] = {
      {R"(<img src="http://a.com/1.jpg" srcset="http://a.com/1.jpg, http://a.com/2.jpg 2x">)",
       {"http://a.com/1.jpg"}},
      {R"(<img src="http://a.com/blank.gif" data-srcset="http://a.com/1.jpg, http://a.com/2.jpg 2x">)",
       {"http://a.com/1.jpg"}},
      {R"(<img srcset="http://a.com/1.jpg 1x, /2.jpg 2x">)", {"http://a.com/1.jpg"}},
      {R"(<img src="http://a.com/my 2x photo.jpg">)", {"http://a.com/my 2x photo.jpg"}},
  };
  for (const auto& c : cases) {
    const DescriptionPage page(c.html);
    std::vector<Text> shown;
    for (size_t i = 0; i < page.addresses().size(); ++i) {
      if (!page.IsPlaceholder(i)) shown.push_back(page.addresses()[i]);
    }
    EXPECT_EQ(shown, c.shown) << c.html;
  }
}

TEST(Description, ABackgroundEndsWithItsQuoteInAnySpelling) {
  for (const TextView quote :
       {"", "'", "&#39;", "&#039;", "&#x27;", "&#X27;", "&apos;", "&quot;", "&#34;"}) {
    const DescriptionPage page("<p style=\"background:url(" + Text(quote) +
                               "http://a.com/1.jpg?a=1&amp;b=2" + Text(quote) + ");color:red\">");
    EXPECT_EQ(page.addresses(), std::vector<Text>{"http://a.com/1.jpg?a=1&b=2"}) << quote;
  }
}

TEST(Description, APictureThatLoadsLateStandsInItsSource) {
  const std::pair<Text, Text> cases[] = {
      {R"(<img alt="180>160" src="/blank.gif" data-src="http://a.com/1.jpg">)",
       R"(<img alt="180>160" src="http://a.com/1.jpg">)"},
      {"<img src=\" //a.com/1.jpg\r\n\">", "<img src=\"http://a.com/1.jpg\">"},
      {R"(<img src lazyload="http://a.com/1.jpg">)", R"(<img src="http://a.com/1.jpg">)"},
  };
  for (const auto& [html, whole] : cases) EXPECT_EQ(WithWholeSources(html, "http://b.com/"), whole);
}

}  // namespace
}  // namespace vantorel

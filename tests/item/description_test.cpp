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

TEST(Description, APictureThatLoadsLateStandsInItsSource) {
  const std::pair<Text, Text> cases[] = {
      {R"(<img alt="180>160" src="/blank.gif" data-src="http://a.com/1.jpg">)",
       R"(<img alt="180>160" src="http://a.com/1.jpg">)"},
      {R"(<img src lazyload="http://a.com/1.jpg">)", R"(<img src="http://a.com/1.jpg">)"},
  };
  for (const auto& [html, whole] : cases) EXPECT_EQ(WithWholeSources(html, "http://b.com/"), whole);
}

}  // namespace
}  // namespace vantorel

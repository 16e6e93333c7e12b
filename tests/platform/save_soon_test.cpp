#include "platform/save_soon.h"

#include <gtest/gtest.h>

#include <atomic>

#include "tests/support/ui.h"

namespace vantorel {
namespace {

TEST(SaveSoon, SavesTheLastStateOnceAndAMomentLater) {
  std::vector<Text> saved;
  std::atomic<bool> done = false;
  for (TextView key : {"h", "ht", "htt"}) SaveSoon("links", [&, key] { saved.emplace_back(key); });
  SaveSoon("size", [&] {
    saved.emplace_back("9");
    done = true;
  });
  EXPECT_TRUE(saved.empty());
  EXPECT_TRUE(WaitUntil([&] { return done.load(); }));
  EXPECT_EQ(saved, (std::vector<Text>{"htt", "9"}));

  SaveSoon("links", [&] { saved = {"end"}; });
  SaveWhatIsDue();
  EXPECT_EQ(saved, std::vector<Text>{"end"});
}

}  // namespace
}  // namespace vantorel

/*
 * Checks that saving is put off for a moment, that a later state under the same key replaces the
 * one still waiting, and that waiting states can be saved at once.
 */
#include "platform/save_soon.h"

#include <gmock/gmock.h>

#include "platform/shared.h"
#include "tests/support/ui.h"

namespace vantorel {
namespace {

using testing::IsEmpty;
using testing::UnorderedElementsAre;

TEST(SaveSoon, SavesTheLastStateOnceAndAMomentLater) {
  Shared<std::vector<Text>> saved;
  const auto keep = [&](TextView state) {
    return [&saved, state] { saved.Change([&](auto& all) { all.emplace_back(state); }); };
  };
  // Three states under one key, of which only the last is saved.
  for (TextView key : {"h", "ht", "htt"}) SaveSoon("links", keep(key));
  SaveSoon("size", keep("9"));
  EXPECT_THAT(saved.get(), IsEmpty());
  EXPECT_TRUE(WaitUntil([&] { return saved.get().size() == 2; }));
  EXPECT_THAT(saved.get(), UnorderedElementsAre("htt", "9"));

  SaveSoon("links", keep("end"));
  SaveSoon("size", keep("10"));
  // Only this key is saved now. The size may wait until SaveWhatIsDue.
  SaveNow("links");
  EXPECT_EQ(saved.get().back(), "end");
  SaveWhatIsDue();
  EXPECT_EQ(saved.get().back(), "10");
}

}  // namespace
}  // namespace vantorel

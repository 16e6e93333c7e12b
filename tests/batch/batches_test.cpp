// Every file below data/ is a batch: see fixture.h.
#include "tests/support/batch/fixture.h"

namespace vantorel {
namespace {

class Batch : public FixtureTest {};

TEST_P(Batch, LeavesItsFiles) { Run(TEST_DATA); }

INSTANTIATE_TEST_SUITE_P(All, Batch, testing::ValuesIn(FixturesIn(TEST_DATA)),
                         [](const auto& info) { return info.param; });

}  // namespace
}  // namespace vantorel

// Every file below data/ is a test: see fixture.h.
#include "tests/support/batch/fixture.h"

namespace vantorel {
namespace {

class Site : public FixtureTest {};

TEST_P(Site, LeavesItsFiles) { Run(TEST_DATA); }

INSTANTIATE_TEST_SUITE_P(All, Site, testing::ValuesIn(FixturesIn(TEST_DATA)),
                         [](const auto& info) { return info.param; });

}  // namespace
}  // namespace vantorel

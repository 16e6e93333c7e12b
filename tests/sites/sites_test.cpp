// Every file below data/ is a test: see fixture.h.
#include "tests/support/batch/fixture.h"

namespace vantorel {
namespace {

FIXTURE_TESTS(Site, LeavesItsFiles);

}  // namespace
}  // namespace vantorel

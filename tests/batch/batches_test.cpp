// Every file below data/ is a batch: see fixture.h.
#include "tests/support/batch/fixture.h"

namespace vantorel {
namespace {

FIXTURE_TESTS(Batch, LeavesItsFiles);

}  // namespace
}  // namespace vantorel

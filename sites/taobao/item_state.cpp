#include "sites/taobao/item_state.h"

namespace vantorel {

Page ReadDocument(TextView address, bool post) {
  return ReadOnce(
      address, {.via = Via::kWebRequestText, .form = post ? std::optional(Text()) : std::nullopt});
}

}  // namespace vantorel

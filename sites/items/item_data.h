// Items that a site's interface gives to everybody, as JSON. For the item's worker.
#pragma once

#include "fetch/page_reader.h"

namespace vantorel {

// Reads until the reply holds the key, or says that there is nothing to wait for. An error that
// tells of no login, check or crowd means that the item is gone.
Page ReadItemData(TextView key, TextView url, const Reading& how = {});

}  // namespace vantorel

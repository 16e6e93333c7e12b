// SKU pictures as several wholesale shops write them into a script: {"pic":"…","text":"红色"}
#pragma once

#include "item/addresses.h"

namespace vantorel {

std::vector<PictureToSave> SkusInPicData(TextView page);

}  // namespace vantorel

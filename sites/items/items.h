// The item downloaders, one a site. site_table.cpp says which links they get.
#pragma once

namespace vantorel {

class ItemDownload;

void ScrapeDalingItem(ItemDownload& item);

}  // namespace vantorel

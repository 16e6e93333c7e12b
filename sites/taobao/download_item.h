// Items of Taobao, Tmall, 1688, AliExpress' older pages and Fliggy, and every link that belongs to
// no other site.
#pragma once

namespace vantorel {

class ItemDownload;

void DownloadAlibabaFamilyItem(ItemDownload& item);

}  // namespace vantorel

#pragma once

#include "toolkit/text.h"

namespace vantorel {

class ItemDownload;

// A line that is the path of a data pack on this disk: the pictures of all its products, a folder
// each, below "NAME_CSV文件下图". The pack itself and its picture folder are copied there too.
void DownloadCsvPackImages(ItemDownload& item);

// With all that it holds, over what is there. Both end in "\".
void CopyFolderTree(TextView source, TextView target);

}  // namespace vantorel

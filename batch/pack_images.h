#pragma once

#include "toolkit/text.h"

namespace vantorel {

class ItemDownload;

// A line that is the path of a data pack on this disk: the pictures of all its products, a folder
// each, below "NAME_CSV文件下图". The pack itself and its picture folder are copied there too.
void DownloadCsvPackImages(ItemDownload& item);

// With all the pictures that it holds, over what is there; links to folders are not followed. Both
// end in "\". False when a copy could not be written.
bool CopyFolderTree(TextView source, TextView target);

}  // namespace vantorel

// File managers hand over addresses in place of paths. Only included inside platform/.
#pragma once

#include <QString>
#include <filesystem>

namespace vantorel {

// "/home/u/图片" for "file:///home/u/%E5%9B%BE%E7%89%87". For "smb://nas/photo" the folder under
// which the desktop shows that share. Empty for a share that isn't open, and for all else.
std::filesystem::path PathOfAddress(const QString& address);

}  // namespace vantorel

/*
 * Makes a folder with a unique name under the system's temporary one and deletes it with all its
 * contents at the end.
 */
#include "tests/support/test_folder.h"

#include <cstdlib>
#include <stdexcept>
#include <string>

namespace vantorel {

TestFolder::TestFolder() {
  std::string pattern = (std::filesystem::temp_directory_path() / "vantorel-XXXXXX").string();
  // mkdtemp replaces the X's in place, hence the writable string.
  if (!mkdtemp(pattern.data())) throw std::runtime_error("no folder for the test");
  folder_ = pattern;
}

TestFolder::~TestFolder() {
  // A destructor must not throw.
  std::error_code ignored;
  std::filesystem::remove_all(folder_, ignored);
}

Text TestFolder::path(TextView inside) const {
  Text path = folder_.string();
  if (!inside.empty()) path.append("\\").append(inside);
  return path;
}

}  // namespace vantorel

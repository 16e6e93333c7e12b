// A folder of the test's own, gone with the object.
#pragma once

#include <filesystem>

#include "toolkit/text.h"

namespace vantorel {

class TestFolder {
 public:
  TestFolder();
  ~TestFolder();
  TestFolder(const TestFolder&) = delete;
  TestFolder& operator=(const TestFolder&) = delete;

  const std::filesystem::path& native() const { return folder_; }
  // The folder, or a path inside it, as the program writes paths.
  Text path(TextView inside = {}) const;

 private:
  std::filesystem::path folder_;
};

}  // namespace vantorel

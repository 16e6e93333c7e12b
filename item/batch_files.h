// The tables and the data pack of a whole batch. Each item adds to them, and each time they would
// be written whole: of a long batch every item would take longer than the one before. So at most a
// twentieth of the time goes into writing each of them, and what is put off comes by itself, at the
// batch's end or with the program's. Any thread.
#pragma once

#include <chrono>
#include <functional>
#include <map>
#include <memory>
#include <set>
#include <vector>

#include "platform/shared.h"

namespace vantorel {

class BatchFiles {
 public:
  using Clock = std::chrono::steady_clock;
  BatchFiles();

  // Writes what the file has to hold by then, and says whether it could.
  using Write = std::function<bool(const Text& path)>;

  // The file has to hold more now. False when it can't be written.
  bool Update(const Text& path, Write write);
  // Whether all that these files had got by then is on disk.
  bool AreOnDisk(const std::set<Text>& paths, Clock::time_point by);
  // At the batch's end, on a worker: writes the rest. The files that can't be written.
  std::vector<Text> Finish();

 private:
  struct File;
  using Files = Shared<std::map<Text, File>>;
  bool IsWhole(const Text& path);
  static void Save(Files& files, const Text& path);

  std::shared_ptr<Files> files_;  // what is put off may outlast the batch
};

}  // namespace vantorel

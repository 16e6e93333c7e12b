// Signed packages as the maker publishes them.
#pragma once

#include <string>
#include <vector>

#include "toolkit/text.h"

namespace vantorel {

class Signer {
 public:
  Signer();
  ~Signer();
  Signer(const Signer&) = delete;
  Signer& operator=(const Signer&) = delete;

  Text PublicKey() const;  // PEM
  Bytes Sign(const Bytes& data) const;

 private:
  void* const key_;
};

struct PackedFile {
  std::string name;  // with "/" at its end: a folder
  std::string content;
  bool program = false;
};
void Pack(const Text& zipFile, const std::vector<PackedFile>& files);

}  // namespace vantorel

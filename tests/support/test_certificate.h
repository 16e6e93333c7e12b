// A certificate for 127.0.0.1 that signs itself, made anew for each test server.
#pragma once

#include <openssl/types.h>

#include "tests/support/test_folder.h"
#include "toolkit/text.h"

namespace vantorel {

class TestCertificate {
 public:
  TestCertificate();
  ~TestCertificate();
  TestCertificate(const TestCertificate&) = delete;
  TestCertificate& operator=(const TestCertificate&) = delete;

  SSL_CTX* server() const { return server_; }
  // Without the key.
  std::filesystem::path file() const { return folder_.native() / "certificate.pem"; }

 private:
  TestFolder folder_;
  SSL_CTX* server_;
};

}  // namespace vantorel

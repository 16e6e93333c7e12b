#include "platform/package.h"

#include <gtest/gtest.h>
#include <openssl/evp.h>
#include <openssl/pem.h>
#include <zip.h>

#include "platform/disk.h"
#include "tests/support/test_folder.h"

namespace vantorel {
namespace {

struct KeyPair {
  EVP_PKEY* key = EVP_PKEY_Q_keygen(nullptr, nullptr, "ED25519");
  ~KeyPair() { EVP_PKEY_free(key); }

  Text PublicPem() const {
    BIO* out = BIO_new(BIO_s_mem());
    PEM_write_bio_PUBKEY(out, key);
    char* data;
    const long size = BIO_get_mem_data(out, &data);
    const Text pem(data, size);
    BIO_free(out);
    return pem;
  }
  Bytes Sign(const Bytes& data) const {
    EVP_MD_CTX* sign = EVP_MD_CTX_new();
    EVP_DigestSignInit(sign, nullptr, nullptr, nullptr, key);
    unsigned char signature[64];
    size_t size = sizeof signature;
    EVP_DigestSign(sign, signature, &size, reinterpret_cast<const unsigned char*>(data.data()),
                   data.size());
    EVP_MD_CTX_free(sign);
    return Bytes(signature, size);
  }
};

TEST(Package, OnlyTheOwnerOfTheKeyCanSign) {
  const KeyPair maker, stranger;
  const Bytes package(std::string("package"));
  const Text key = maker.PublicPem();
  EXPECT_TRUE(SignatureFits(package, maker.Sign(package), key));
  EXPECT_FALSE(SignatureFits(Bytes(std::string("Package")), maker.Sign(package), key));
  EXPECT_FALSE(SignatureFits(package, stranger.Sign(package), key));
  EXPECT_FALSE(SignatureFits(package, Bytes(), key));
  EXPECT_FALSE(SignatureFits(package, maker.Sign(package), ""));
}

struct Packed {
  std::string name, content;
  unsigned long mode = 0644;
};

void Pack(const Text& file, const std::vector<Packed>& entries) {
  zipFile zip = zipOpen(NativePath(file).string().c_str(), APPEND_STATUS_CREATE);
  for (const Packed& entry : entries) {
    zip_fileinfo info{};
    info.external_fa = entry.mode << 16;
    zipOpenNewFileInZip(zip, entry.name.c_str(), &info, nullptr, 0, nullptr, 0, nullptr, Z_DEFLATED,
                        Z_DEFAULT_COMPRESSION);
    zipWriteInFileInZip(zip, entry.content.data(), entry.content.size());
    zipCloseFileInZip(zip);
  }
  zipClose(zip, nullptr);
}

TEST(Package, UnpacksFoldersChineseNamesAndPrograms) {
  const TestFolder folder;
  const Text zip = folder.path("a.zip"), target = folder.path("程序");
  WriteFile(target + "\\说明.txt", "旧");
  Pack(zip, {{"说明.txt", "新"}, {"工具/", ""}, {"工具/新版.exe", "run", 0755}});
  ASSERT_TRUE(UnpackZip(zip, target));
  EXPECT_EQ(TextOfBytes(ReadFile(target + "\\说明.txt")), "新");
  const auto program = NativePath(target + "\\工具\\新版.exe");
  EXPECT_NE(std::filesystem::status(program).permissions() & std::filesystem::perms::owner_exec,
            std::filesystem::perms::none);
}

TEST(Package, AnEntryThatWouldLeaveTheFolderHasNothingUnpacked) {
  const TestFolder folder;
  const Text zip = folder.path("a.zip"), target = folder.path("in");
  for (const char* name : {"../out.txt", "sub/../../out.txt", "..\\out.txt", "/tmp/out.txt",
                           "C:\\out.txt", "c:out.txt"}) {
    Pack(zip, {{"first.txt", "1"}, {name, "2"}});
    EXPECT_FALSE(UnpackZip(zip, target)) << name;
  }
  EXPECT_FALSE(FileExists(target));
  EXPECT_EQ(ListFiles(folder.path()), std::vector<Text>{"a.zip"});
}

TEST(Package, ADamagedFileIsNoPackage) {
  const TestFolder folder;
  const Text zip = folder.path("a.zip");
  Pack(zip, {{"a.txt", "content that is stored as it is"}});
  const Bytes whole = ReadFile(zip);
  WriteFile(zip, Bytes(whole.data(), whole.size() / 2));
  EXPECT_FALSE(UnpackZip(zip, folder.path("in")));
}

}  // namespace
}  // namespace vantorel

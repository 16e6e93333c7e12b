/*
 * Signs data with a fresh Ed25519 key and packs files from memory into a zip archive. Each Signer
 * has a key pair of its own, so a signature fits only the public key of the same object.
 */
#include "tests/support/test_package.h"

#include <openssl/evp.h>
#include <openssl/pem.h>
#include <zip.h>

#include "platform/disk.h"

namespace vantorel {
namespace {

EVP_PKEY* KeyOf(void* key) { return static_cast<EVP_PKEY*>(key); }

}  // namespace

Signer::Signer() : key_(EVP_PKEY_Q_keygen(nullptr, nullptr, "ED25519")) {}
Signer::~Signer() { EVP_PKEY_free(KeyOf(key_)); }

Text Signer::PublicKey() const {
  BIO* out = BIO_new(BIO_s_mem());
  PEM_write_bio_PUBKEY(out, KeyOf(key_));
  char* data;
  const long size = BIO_get_mem_data(out, &data);
  // Copied here, since the data belongs to the BIO and goes with it.
  Text pem(data, size);
  BIO_free(out);
  return pem;
}

Bytes Signer::Sign(const Bytes& data) const {
  EVP_MD_CTX* sign = EVP_MD_CTX_new();
  // Ed25519 hashes by itself and takes no digest, which also means signing in one call. Its
  // signatures are 64 bytes long.
  EVP_DigestSignInit(sign, nullptr, nullptr, nullptr, KeyOf(key_));
  unsigned char signature[64];
  size_t size = sizeof signature;
  EVP_DigestSign(sign, signature, &size, reinterpret_cast<const unsigned char*>(data.data()),
                 data.size());
  EVP_MD_CTX_free(sign);
  return Bytes(signature, size);
}

void Pack(const Text& zipFile, const std::vector<PackedFile>& files) {
  void* const zip = zipOpen(NativePath(zipFile).string().c_str(), APPEND_STATUS_CREATE);
  for (const PackedFile& file : files) {
    zip_fileinfo info{};
    // The upper 16 bits hold the Unix permissions: 0755 lets a program be run, 0644 does not.
    info.external_fa = (file.program ? 0755ul : 0644ul) << 16;
    zipOpenNewFileInZip(zip, file.name.c_str(), &info, nullptr, 0, nullptr, 0, nullptr, Z_DEFLATED,
                        Z_DEFAULT_COMPRESSION);
    zipWriteInFileInZip(zip, file.content.data(), file.content.size());
    zipCloseFileInZip(zip);
  }
  zipClose(zip, nullptr);
}

}  // namespace vantorel

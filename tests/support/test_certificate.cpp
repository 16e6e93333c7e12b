/*
 * Makes a P-256 key and a certificate signed with it, puts both into a TLS server context and
 * writes the certificate alone to the folder as PEM. The context lives as long as the object, the
 * file as long as its folder.
 */
#include "tests/support/test_certificate.h"

#include <openssl/ec.h>
#include <openssl/pem.h>
#include <openssl/ssl.h>
#include <openssl/x509v3.h>

#include <cstdio>

namespace vantorel {
namespace {

void AddExtension(X509* certificate, int kind, const char* value) {
  X509V3_CTX context;
  // Issuer and subject are the same certificate here.
  X509V3_set_ctx(&context, certificate, certificate, nullptr, nullptr, 0);
  X509_EXTENSION* const extension = X509V3_EXT_conf_nid(nullptr, &context, kind, value);
  X509_add_ext(certificate, extension, -1);
  X509_EXTENSION_free(extension);
}

}  // namespace

TestCertificate::TestCertificate() : server_(SSL_CTX_new(TLS_server_method())) {
  EVP_PKEY* const key = EVP_EC_gen("P-256");
  X509* const certificate = X509_new();
  X509_set_version(certificate, X509_VERSION_3);
  ASN1_INTEGER_set(X509_get_serialNumber(certificate), 1);
  // Valid from an hour ago until an hour from now.
  X509_gmtime_adj(X509_getm_notBefore(certificate), -3600);
  X509_gmtime_adj(X509_getm_notAfter(certificate), 3600);
  X509_NAME* const name = X509_get_subject_name(certificate);
  X509_NAME_add_entry_by_txt(name, "CN", MBSTRING_ASC,
                             reinterpret_cast<const unsigned char*>("test server"), -1, -1, 0);
  X509_set_issuer_name(certificate, name);
  // Marked as an authority, so that a client given the file can accept it as its own root.
  AddExtension(certificate, NID_basic_constraints, "critical,CA:TRUE");
  // Clients that connect by address compare it with this entry, not with the common name.
  AddExtension(certificate, NID_subject_alt_name, "IP:127.0.0.1");
  X509_set_pubkey(certificate, key);
  // The signature covers the fields above, so they must all be set by now.
  X509_sign(certificate, key, EVP_sha256());

  SSL_CTX_use_certificate(server_, certificate);
  SSL_CTX_use_PrivateKey(server_, key);
  const std::string path = file().string();
  if (std::FILE* const file = std::fopen(path.c_str(), "w")) {
    PEM_write_X509(file, certificate);
    std::fclose(file);
  }
  // The context holds references of its own.
  X509_free(certificate);
  EVP_PKEY_free(key);
}

TestCertificate::~TestCertificate() { SSL_CTX_free(server_); }

}  // namespace vantorel

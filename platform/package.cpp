/*
 * Checks Ed25519 signatures with OpenSSL and unpacks ZIP files with minizip. The two don't call
 * each other, so checking before unpacking is up to the caller. UnpackZip walks the archive twice
 * through ForEachEntry, first to judge the names and then to write. The archive handle carries the
 * current entry from step to step: ReadEntry and ReadContent both work on whichever one the walk
 * has reached.
 */
#include "platform/package.h"

#include <openssl/evp.h>
#include <openssl/pem.h>
#include <unzip.h>

#include <memory>

#include "platform/disk.h"

namespace vantorel {
namespace {

using Archive = std::unique_ptr<void, decltype(&unzClose)>;

struct Entry {
  std::filesystem::path name;
  bool folder = false;
  bool program = false;  // may be started
};

bool ReadEntry(unzFile archive, Entry& entry) {
  unz_file_info64 info;
  if (unzGetCurrentFileInfo64(archive, &info, nullptr, 0, nullptr, 0, nullptr, 0) != UNZ_OK) {
    return false;
  }
  std::string name(info.size_filename, '\0');
  if (unzGetCurrentFileInfo64(archive, &info, name.data(), name.size(), nullptr, 0, nullptr, 0) !=
      UNZ_OK) {
    return false;
  }
  constexpr uLong kUtf8Name = 1 << 11;
  constexpr uLong kOwnerMayRun = 0100;
  // Names without the flag are GBK, as Chinese packers write them.
  entry.name = NativePath(info.flag & kUtf8Name ? PathText(std::u8string(name.begin(), name.end()))
                                                : Text(name));
  // A path that ends in a separator has no file name: "docs/" is a folder, "docs/a.txt" is not.
  entry.folder = !entry.name.has_filename();
  // Packers on Unix put the file mode into the upper 16 bits: 0755 has the bit 0100, 0644 hasn't.
  entry.program = (info.external_fa >> 16) & kOwnerMayRun;
  return true;
}

bool StaysInside(const std::filesystem::path& name) {
  if (name.empty() || name.is_absolute() || name.has_root_name()) return false;
  // Part by part, so "a..b" passes, while "a/../b" is refused though it would end up inside.
  for (const auto& part : name) {
    // A colon names a drive or a hidden stream where the system knows them.
    if (part == ".." || part.string().find(':') != std::string::npos) return false;
  }
  return true;
}

bool ReadContent(unzFile archive, Bytes& content) {
  if (unzOpenCurrentFile(archive) != UNZ_OK) return false;
  std::string buffer(1 << 16, '\0');
  int read;
  // Zero is the end and a negative number an error; the return below tells them apart.
  while ((read = unzReadCurrentFile(archive, buffer.data(), buffer.size())) > 0) {
    content.Append(buffer.data(), read);
  }
  // Closing compares the checksum.
  return unzCloseCurrentFile(archive) == UNZ_OK && read == 0;
}

bool WriteEntry(unzFile archive, const Entry& entry, TextView folder) {
  const std::filesystem::path path = NativePath(folder) / entry.name;
  if (entry.folder) return CreateFolder(PathText(path));
  Bytes content;
  // The content is read whole and its checksum compared before WriteFile is called, so a damaged
  // entry doesn't touch the file that is there.
  if (!CreateFolder(PathText(path.parent_path())) || !ReadContent(archive, content) ||
      !WriteFile(PathText(path), content)) {
    return false;
  }
  std::error_code error;
  if (entry.program) {
    std::filesystem::permissions(path, std::filesystem::perms::owner_exec,
                                 std::filesystem::perm_options::add, error);
  }
  return !error;
}

// step(entry) for each entry; false as soon as one of them is.
template <class F>
bool ForEachEntry(unzFile archive, F step) {
  int found = unzGoToFirstFile(archive);
  for (; found == UNZ_OK; found = unzGoToNextFile(archive)) {
    Entry entry;
    if (!ReadEntry(archive, entry) || !step(entry)) return false;
  }
  return found == UNZ_END_OF_LIST_OF_FILE;
}

}  // namespace

bool SignatureFits(const Bytes& data, const Bytes& signature, TextView publicKey) {
  const std::unique_ptr<BIO, decltype(&BIO_free)> pem(
      BIO_new_mem_buf(publicKey.data(), static_cast<int>(publicKey.size())), BIO_free);
  const std::unique_ptr<EVP_PKEY, decltype(&EVP_PKEY_free)> owner(
      PEM_read_bio_PUBKEY(pem.get(), nullptr, nullptr, nullptr), EVP_PKEY_free);
  if (!owner || EVP_PKEY_id(owner.get()) != EVP_PKEY_ED25519) return false;

  const std::unique_ptr<EVP_MD_CTX, decltype(&EVP_MD_CTX_free)> check(EVP_MD_CTX_new(),
                                                                      EVP_MD_CTX_free);
  // Ed25519 takes the whole message at once and hashes it itself, hence no digest. Errors may be
  // negative, so only 1 counts as a match.
  return check && EVP_DigestVerifyInit(check.get(), nullptr, nullptr, nullptr, owner.get()) == 1 &&
         EVP_DigestVerify(check.get(), reinterpret_cast<const unsigned char*>(signature.data()),
                          signature.size(), reinterpret_cast<const unsigned char*>(data.data()),
                          data.size()) == 1;
}

bool UnpackZip(TextView zipFile, TextView folder) {
  const Archive archive(unzOpen64(NativePath(zipFile).string().c_str()), unzClose);
  if (!archive) return false;
  // The second walk starts again at the first entry, once all names have passed. If it fails
  // midway, what it has written stays.
  return ForEachEntry(archive.get(), [](const Entry& entry) { return StaysInside(entry.name); }) &&
         ForEachEntry(archive.get(),
                      [&](const Entry& entry) { return WriteEntry(archive.get(), entry, folder); });
}

}  // namespace vantorel

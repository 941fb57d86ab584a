/*
 * Keeps each secret in its own file, sealed with libsodium's XChaCha20-Poly1305 under one key
 * stored in the same folder. The constructor reads or makes that key; if this fails the key stays
 * empty, `supported` is false, and reading, writing and removing give up at once. Writing goes
 * through a scratch path and `replaceFile`, whose result counts as true when it failed.
 */
#include "platform/services/EncryptedStore.h"

#include <sodium.h>

#include <filesystem>

#include "platform/core/DebugOutput.h"
#include "platform/data/FormEncoding.h"
#include "platform/data/ReplaceFile.h"

namespace fs = std::filesystem;

namespace {

// The limit is for the whole file: with 24 bytes of nonce and 16 of seal, a secret may have
// 1048536 bytes.
constexpr std::size_t MaxSecretBytes = 1 << 20;
constexpr std::size_t KeyBytes = crypto_aead_xchacha20poly1305_ietf_KEYBYTES;
constexpr std::size_t NonceBytes = crypto_aead_xchacha20poly1305_ietf_NPUBBYTES;
constexpr std::size_t SealBytes = crypto_aead_xchacha20poly1305_ietf_ABYTES;

class FolderEncryptedStore : public EncryptedStore {
 public:
  explicit FolderEncryptedStore(std::string folder)
      : _folder(std::move(folder)), _scratch(_folder + "/.writing") {
    if (sodium_init() < 0) return;
    clearScratch(_scratch);
    _key = readOrMakeKey();
    if (_key.empty()) debugOutput("The encrypted store cannot be used");
  }
  ~FolderEncryptedStore() override { sodium_memzero(_key.data(), _key.size()); }

  bool supported() const override { return !_key.empty(); }

  // A file: nonce, then the sealed secret. The name is sealed in as well: files cannot be swapped.
  std::optional<Bytes> read(std::string_view name) override {
    const auto file = supported() ? readWholeFile(path(name), MaxSecretBytes) : std::nullopt;
    // Also keeps the subtraction below from wrapping round. A 45-byte file holds a secret of 5
    // bytes, one of 40 an empty secret.
    if (!file || file->size() < NonceBytes + SealBytes) return std::nullopt;
    Bytes secret(file->size() - NonceBytes - SealBytes);
    const int opened = crypto_aead_xchacha20poly1305_ietf_decrypt(
        secret.data(), nullptr, nullptr, file->data() + NonceBytes, file->size() - NonceBytes, bytesOf(name),
        name.size(), file->data(), _key.data());
    if (opened == 0) return secret;
    debugOutput("A stored secret is damaged");
    return std::nullopt;
  }

  bool write(std::string_view name, const Bytes& secret) override {
    if (!supported() || secret.size() > MaxSecretBytes - NonceBytes - SealBytes) return false;
    Bytes file(NonceBytes + secret.size() + SealBytes);
    // Each write needs a fresh nonce, since the key stays the same and a nonce must not serve
    // twice under it.
    randombytes_buf(file.data(), NonceBytes);
    crypto_aead_xchacha20poly1305_ietf_encrypt(file.data() + NonceBytes, nullptr, secret.data(),
                                               secret.size(), bytesOf(name), name.size(), nullptr,
                                               file.data(), _key.data());
    return !replaceFile(path(name), file, _scratch);
  }

  bool remove(std::string_view name) override {
    std::error_code ignored;
    return supported() && fs::remove(path(name), ignored);
  }

 private:
  static const unsigned char* bytesOf(std::string_view text) {
    return reinterpret_cast<const unsigned char*>(text.data());
  }
  // The ending keeps a secret named "key" apart from the key's own file.
  std::string path(std::string_view name) const { return _folder + "/" + percentEncode(name) + ".secret"; }

  // `replaceFile` makes files with mode 0600. A key that cannot be read is never replaced: what it has sealed
  // may be readable again tomorrow. One of a wrong length opens nothing any more.
  Bytes readOrMakeKey() const {
    const std::string path = _folder + "/key";
    std::error_code problem;
    Bytes key = readWholeFile(path, KeyBytes, &problem).value_or(Bytes());
    if (key.size() == KeyBytes) return key;
    // Too long, or read without a problem but too short, means damaged: the file is put aside
    // before a new key is made. A missing file leads straight to a new key; other problems leave
    // the store unusable.
    const bool isDamaged = !problem || problem == std::errc::file_too_large;
    if (isDamaged) debugOutput("The key of the encrypted store is damaged: a new one takes its place");
    if (isDamaged && putAside(path)) return {};
    if (!isDamaged && problem != std::errc::no_such_file_or_directory) return {};
    key.resize(KeyBytes);
    randombytes_buf(key.data(), key.size());
    // A key that was not stored is not used: what it sealed could not be opened after a restart.
    return replaceFile(path, key, _scratch) ? Bytes() : key;
  }

  std::string _folder;
  std::string _scratch;
  Bytes _key;  // empty: nothing works
};

}  // namespace

std::shared_ptr<EncryptedStore> makeEncryptedStore(std::string folder) {
  return std::make_shared<FolderEncryptedStore>(std::move(folder));
}

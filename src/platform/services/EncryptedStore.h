#pragma once

#include <map>
#include <memory>
#include <optional>
#include <string>
#include <string_view>

#include "platform/data/Files.h"

// A few secrets that outlive the program: the maker account's name, e-mail and access token.
class EncryptedStore {
 public:
  virtual ~EncryptedStore() = default;
  virtual bool supported() const { return true; }
  virtual std::optional<Bytes> read(std::string_view name) = 0;  // none also when it cannot be read
  // False: failed, the old value stays.
  [[nodiscard]] virtual bool write(std::string_view name, const Bytes& secret) = 0;
  virtual bool remove(std::string_view name) = 0;
};

// Each secret is a file of its own in `folder`, sealed with a key that lies beside it; only the user may read
// them. This keeps secrets out of copies, backups of single files and casual looks, not from the user's own
// programs.
std::shared_ptr<EncryptedStore> makeEncryptedStore(std::string folder);

// Secrets in memory, for tests.
class MemoryEncryptedStore : public EncryptedStore {
 public:
  std::map<std::string, Bytes, std::less<>> secrets;
  bool available = true;
  int failingWrite = 0;  // this one, counted from 1, fails
  int writes = 0;

  bool supported() const override { return available; }
  std::optional<Bytes> read(std::string_view name) override {
    const auto found = secrets.find(name);
    return available && found != secrets.end() ? std::optional(found->second) : std::nullopt;
  }
  bool write(std::string_view name, const Bytes& secret) override {
    if (!available || ++writes == failingWrite) return false;
    secrets[std::string(name)] = secret;
    return true;
  }
  bool remove(std::string_view name) override { return available && secrets.erase(std::string(name)) > 0; }
};

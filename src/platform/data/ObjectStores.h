#pragma once

#include <map>
#include <memory>
#include <string>
#include <string_view>
#include <system_error>
#include <vector>

#include "platform/data/Value.h"

class ObjectStores;

// A named map that outlives the program. Changes live in memory until `flush`.
class ObjectStore {
 public:
  ValueMap data;

  // Saves the whole map or nothing; `data` is untouched either way. Asks for free room on the disk, at least
  // `roomBytes`.
  [[nodiscard]] std::error_code flush(double roomBytes = 10000);
  // Empties and flushes.
  std::error_code clear();

 private:
  friend class ObjectStores;
  ObjectStore(std::weak_ptr<ObjectStores> owner, std::string name)
      : _owner(std::move(owner)), _name(std::move(name)) {}

  std::weak_ptr<ObjectStores> _owner;
  std::string _name;
};

// All stores of the device: where the game's settings, the player's state and finished holes are kept.
class ObjectStores : public std::enable_shared_from_this<ObjectStores> {
 public:
  struct Opened {
    std::shared_ptr<ObjectStore> store;  // none: `error` tells why
    std::error_code error;
  };
  using Keys = std::vector<std::string_view>;

  virtual ~ObjectStores() = default;

  // Any text is a name. The same store each time. What is damaged or lost on disk comes from an earlier copy,
  // if there is one; of the keys that count only `together`, all come from the same.
  Opened open(std::string_view name, const Keys& together = {});

  virtual std::string folder() const { return {}; }  // for the player, when it can't be written to

 protected:
  // What was saved last under a name, unless nothing was.
  virtual std::error_code load(const std::string& name, const Keys& together, ValueMap& data) = 0;
  virtual std::error_code save(const std::string& name, const Bytes& content, double roomBytes) = 0;

 private:
  friend class ObjectStore;
  std::map<std::string, std::shared_ptr<ObjectStore>, std::less<>> _open;
};

// One file a store, in a folder of their own, and beside it a copy that makes up for damage.
std::shared_ptr<ObjectStores> makeObjectStores(std::string folder);

// Stores in memory, for tests.
class MemoryObjectStores : public ObjectStores {
 public:
  std::map<std::string, Bytes> saved;  // as on disk, by store name: to be damaged, or given to a next "run"
  std::error_code openError, flushError;
  std::string folder() const override { return "memory"; }

 protected:
  std::error_code load(const std::string& name, const Keys& together, ValueMap& data) override;
  std::error_code save(const std::string& name, const Bytes& content, double roomBytes) override;
};

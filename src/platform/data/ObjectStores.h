#pragma once

#include <map>
#include <memory>
#include <optional>
#include <string>
#include <string_view>

#include "platform/data/Value.h"

class ObjectStores;

// A named map that outlives the program. Changes live in memory until `flush`.
class ObjectStore {
 public:
  ValueMap data;

  // Saves the whole map or nothing. Empty when done, else what went wrong; `data` is untouched either way.
  // Asks for free room on the disk, at least `roomBytes`.
  [[nodiscard]] std::string flush(double roomBytes = 10000);
  // Empties and flushes.
  std::string clear();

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
    std::string error;
  };

  virtual ~ObjectStores() = default;

  // Any text is a name. The same store each time. Entries that are damaged on disk are left out and logged;
  // all others are there.
  Opened open(std::string_view name);

 protected:
  // What was saved last under a name, unless nothing was. An error is a text.
  virtual std::string load(const std::string& name, std::optional<Bytes>& content) = 0;
  virtual std::string save(const std::string& name, const Bytes& content, double roomBytes) = 0;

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
  std::string openError, flushError;   // not empty: opening, flushing fails with it

 protected:
  std::string load(const std::string& name, std::optional<Bytes>& content) override;
  std::string save(const std::string& name, const Bytes& content, double roomBytes) override;
};

#include "platform/data/ObjectStores.h"

#include <sys/stat.h>

#include <algorithm>
#include <exception>
#include <filesystem>

#include "platform/core/DebugOutput.h"
#include "platform/data/ByteArray.h"
#include "platform/data/FormEncoding.h"
#include "platform/data/Md5.h"
#include "platform/data/ReplaceFile.h"
#include "platform/data/StoreFile.h"

std::string ObjectStore::flush(double roomBytes) {
  const auto owner = _owner.lock();
  if (!owner) return "the store is closed";
  try {
    return owner->save(_name, encodeStore(data), roomBytes);
  } catch (const std::exception& error) {  // a value that cannot be written
    return error.what();
  }
}

std::string ObjectStore::clear() {
  data.clear();
  return flush();
}

ObjectStores::Opened ObjectStores::open(std::string_view name) {
  if (const auto open = _open.find(name); open != _open.end()) return {open->second, {}};
  std::optional<Bytes> content;
  const std::string error = load(std::string(name), content);
  if (!error.empty()) return {nullptr, error};

  const std::shared_ptr<ObjectStore> store(new ObjectStore(weak_from_this(), std::string(name)));
  if (content) {
    DecodedStore decoded = decodeStore(*content);
    if (decoded.damaged) debugOutput("An object store is damaged: some of its entries are lost");
    store->data = std::move(decoded.data);
  }
  _open.emplace(name, store);
  return {store, {}};
}

namespace {

class FolderObjectStores : public ObjectStores {
 public:
  explicit FolderObjectStores(std::string folder)
      : _folder(std::move(folder)), _scratch(_folder + "/.writing") {
    clearScratch(_scratch);
  }

 protected:
  std::string load(const std::string& name, std::optional<Bytes>& content) override {
    bool missing = false;
    content = readWholeFile(path(name), MaxStoreBytes, &missing);
    if (!content && !missing) return "the store's file cannot be read";
    if (content) repair(path(name), *content);
    return {};
  }

  std::string save(const std::string& name, const Bytes& content, double roomBytes) override {
    if (content.size() > MaxStoreBytes) return "the store is too large";
    std::error_code error;
    std::filesystem::create_directories(_folder, error);
    const auto space = std::filesystem::space(_folder, error);
    if (error) return error.message();
    if (static_cast<double>(space.available) < std::max(roomBytes, static_cast<double>(content.size()))) {
      return "no room on the disk";
    }
    // Each flush waits for the disk: spare it what this run has written already.
    const auto last = _saved.find(name);
    if (last != _saved.end() && last->second == content) return {};
    std::string problem = replaceFile(path(name), content, _scratch);
    if (!problem.empty()) return problem;
    _saved[name] = content;
    replaceFile(path(name) + CopyEnding, content, _scratch, Durability::Whenever);
    return {};
  }

 private:
  static constexpr std::size_t MaxStoreBytes = 64 << 20;
  static constexpr const char *CopyEnding = ".good", *DamagedEnding = ".damaged";

  // What a damaged or emptied file has lost is taken from its copy. The file itself is put aside.
  void repair(const std::string& file, Bytes& content) const {
    DecodedStore store = decodeStore(content);
    if (!store.damaged && !content.empty()) return;
    const Bytes copy = readWholeFile(file + CopyEnding, MaxStoreBytes).value_or(Bytes());
    if (!store.damaged && copy.empty()) return;  // it was saved empty
    replaceFile(file + DamagedEnding, content, _scratch);
    if (copy.empty()) return;
    debugOutput("An object store is damaged: what it has lost is taken from its copy");
    for (const auto& [key, value] : decodeStore(copy).data) {
      if (!store.data.contains(key)) store.data[key] = value;
    }
    content = encodeStore(store.data);
  }

  // Names hold ids of outside services: any text, of any length.
  std::string path(const std::string& name) const {
    constexpr std::size_t LongestFileName = 200;
    std::string file = percentEncode(name);
    if (file.size() > LongestFileName) file = md5Hex(toBytes(name));
    return _folder + "/" + file + ".store";
  }

  std::string _folder;
  std::string _scratch;
  std::map<std::string, Bytes> _saved;
};

}  // namespace

std::shared_ptr<ObjectStores> makeObjectStores(std::string folder) {
  return std::make_shared<FolderObjectStores>(std::move(folder));
}

std::string MemoryObjectStores::load(const std::string& name, std::optional<Bytes>& content) {
  if (const auto found = saved.find(name); found != saved.end()) content = found->second;
  return openError;
}

std::string MemoryObjectStores::save(const std::string& name, const Bytes& content, double) {
  if (flushError.empty()) saved[name] = content;
  return flushError;
}

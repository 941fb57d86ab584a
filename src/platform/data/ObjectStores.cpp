/*
 * Keeps named maps in memory and saves each as one encoded block of bytes. `open` fills a new
 * store through `load` and remembers it, and `flush` encodes the map and passes it to `save`; a
 * derived class decides where the bytes go. The folder version writes a file and a copy, and
 * merges the two when the file turns out damaged or missing. The memory version keeps the same
 * encoded bytes in a map.
 */
#include "platform/data/ObjectStores.h"

#include <algorithm>
#include <exception>
#include <filesystem>

#include "platform/core/DebugOutput.h"
#include "platform/data/ByteArray.h"
#include "platform/data/FormEncoding.h"
#include "platform/data/Md5.h"
#include "platform/data/ReplaceFile.h"
#include "platform/data/StoreFile.h"

std::error_code ObjectStore::flush(double roomBytes) {
  // A store can outlive its owner, and then has nowhere to save to.
  const auto owner = _owner.lock();
  if (!owner) return std::make_error_code(std::errc::bad_file_descriptor);
  Bytes content;
  try {
    // Encoding is complete before `save` is called, so a value that can't be encoded leaves the
    // earlier saved state alone.
    content = encodeStore(data);
  } catch (const std::exception& error) {
    debugOutput("A value cannot be stored: " + std::string(error.what()));
    return std::make_error_code(std::errc::invalid_argument);
  }
  return owner->save(_name, content, roomBytes);
}

std::error_code ObjectStore::clear() {
  data.clear();
  return flush();
}

ObjectStores::Opened ObjectStores::open(std::string_view name, const Keys& together) {
  if (const auto open = _open.find(name); open != _open.end()) return {open->second, {}};
  // The constructor is private and open to this class as a friend, which `std::make_shared` is
  // not.
  const std::shared_ptr<ObjectStore> store(new ObjectStore(weak_from_this(), std::string(name)));
  // A store that fails to load is not entered in `_open`, so the next `open` of that name tries
  // again.
  if (const std::error_code error = load(std::string(name), together, store->data)) return {nullptr, error};
  _open.emplace(name, store);
  return {store, {}};
}

namespace {

// What the file has lost, and its copy has.
void takeLost(ValueMap& data, const ValueMap& copy, const ObjectStores::Keys& together) {
  const auto isLost = [&](std::string_view key) { return copy.contains(key) && !data.contains(key); };
  // One lost key of the group brings in the copy's whole group. With `together` = {a, b}, a file
  // that has only a, and a copy with both, a is overwritten too, so that it matches b. Keys
  // outside the group keep the file's value if it has one.
  const bool takesGroup = std::any_of(together.begin(), together.end(), isLost);
  for (const auto& [key, value] : copy) {
    const bool isOfGroup = std::find(together.begin(), together.end(), key) != together.end();
    if (isLost(key) || (isOfGroup && takesGroup)) data[key] = value;
  }
}

class FolderObjectStores : public ObjectStores {
 public:
  explicit FolderObjectStores(std::string folder)
      : _folder(std::move(folder)), _scratch(_folder + "/.writing") {
    // Done before this object can save anything, as saving puts its unfinished files there.
    clearScratch(_scratch);
  }

  std::string folder() const override { return _folder; }

 protected:
  std::error_code load(const std::string& name, const Keys& together, ValueMap& data) override {
    const std::string file = path(name);
    std::error_code problem;
    const auto content = readWholeFile(file, MaxStoreBytes, &problem);
    // A file that can't be read is decoded as empty bytes, which count as damaged, so it takes the
    // same way to the copy as a broken one.
    DecodedStore store = decodeStore(content.value_or(Bytes()));
    data = std::move(store.data);
    if (!store.damaged) return {};

    const bool isMissing = problem == std::errc::no_such_file_or_directory;
    const auto copy = readWholeFile(file + CopyEnding, MaxStoreBytes);
    // Without a copy, a missing file is simply a new store. A file that was read but is damaged
    // leaves `problem` empty, so its readable entries are kept and the store opens; other failures
    // are returned.
    if (!copy) return isMissing ? std::error_code() : problem;
    debugOutput("An object store is damaged or lost: what it lacks is taken from its copy");
    takeLost(data, decodeStore(*copy).data, together);
    if (content) replaceFile(file + AsideEnding, *content, _scratch);  // it counts until the next save
    // What could not be read at all is moved away, since a folder of that name, for one, would
    // make the rename of the next save fail.
    if (!content && !isMissing) putAside(file);
    return {};
  }

  std::error_code save(const std::string& name, const Bytes& content, double roomBytes) override {
    if (content.size() > MaxStoreBytes) return std::make_error_code(std::errc::file_too_large);
    // Each flush waits for the disk: spare it what this run has written already.
    const auto last = _saved.find(name);
    if (last != _saved.end() && last->second == content) return {};
    // The larger of the two counts: with `roomBytes` at 10000, a store of 300 bytes asks for
    // 10000, and one of 50000 asks for 50000.
    if (const std::error_code error = findRoom(std::max(roomBytes, static_cast<double>(content.size())))) {
      return error;
    }
    if (const std::error_code error = replaceFile(path(name), content, _scratch)) return error;
    // The copy comes second, so the old copy still stands if the store's own file can't be
    // written. A failed copy is not reported, because the store itself is saved by then;
    // forgetting the content makes even an unchanged flush write again.
    if (replaceFile(path(name) + CopyEnding, content, _scratch, Durability::Whenever)) {
      _saved.erase(name);  // the next flush tries again
    } else {
      _saved[name] = content;
    }
    return {};
  }

 private:
  static constexpr std::size_t MaxStoreBytes = 64 << 20;
  static constexpr const char* CopyEnding = ".good";

  std::error_code findRoom(double bytes) const {
    std::error_code error;
    std::filesystem::create_directories(_folder, error);
    if (error) return error;
    const auto space = std::filesystem::space(_folder, error);
    // One return for two cases: a failed query passes on its error, and enough room passes on the
    // empty one.
    if (error || static_cast<double>(space.available) >= bytes) return error;
    return std::make_error_code(std::errc::no_space_on_device);
  }

  // Names hold ids of outside services: any text, of any length.
  std::string path(const std::string& name) const {
    // Encoding can triple a name's length. Common file systems allow 255 bytes, and 200 leaves
    // space for the endings, such as ".store.damaged". Longer names become a digest of 32 digits.
    constexpr std::size_t LongestFileName = 200;
    std::string file = percentEncode(name);
    if (file.size() > LongestFileName) file = md5Hex(toBytes(name));
    return _folder + "/" + file + ".store";
  }

  // Stands before `_scratch`, whose first value is built from it.
  std::string _folder;
  std::string _scratch;
  std::map<std::string, Bytes> _saved;
};

}  // namespace

std::shared_ptr<ObjectStores> makeObjectStores(std::string folder) {
  return std::make_shared<FolderObjectStores>(std::move(folder));
}

std::error_code MemoryObjectStores::load(const std::string& name, const Keys&, ValueMap& data) {
  // An unknown name leaves `data` as it came. The map is filled even when `openError` is set, but
  // `open` then hands out no store.
  if (const auto found = saved.find(name); found != saved.end()) data = decodeStore(found->second).data;
  return openError;
}

std::error_code MemoryObjectStores::save(const std::string& name, const Bytes& content, double) {
  // With `flushError` set, the bytes saved earlier stay.
  if (!flushError) saved[name] = content;
  return flushError;
}

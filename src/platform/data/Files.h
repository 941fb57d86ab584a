#pragma once

#include <cstdint>
#include <memory>
#include <optional>
#include <span>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "platform/core/Callback.h"

class BackgroundWork;

using Bytes = std::vector<std::uint8_t>;

// Two folders with the same relative names in both: `Storage` (writable, private) and `Package` (read-only).
// Names use "/" and many come from servers: absolute names, "..", backslashes, drive letters and links that
// leave the root are refused everywhere.
class Files {
 public:
  enum class Root { Storage, Package };
  static constexpr std::size_t MaxReadBytes = 64 << 20;  // larger files are not read

  virtual ~Files() = default;

  // Both ask afresh every time. A file that can't be read doesn't exist.
  bool exists(Root root, std::string_view name) const { return size(root, name).has_value(); }
  virtual std::optional<std::size_t> size(Root root, std::string_view name) const = 0;
  // The address for loaders: "file://storage/" or "file://package/" and the name, whatever the folders are.
  std::string url(Root root, std::string_view name) const;
  virtual std::string nativePath(Root root, std::string_view name) const = 0;  // empty for a refused name
  virtual std::optional<Bytes> read(Root root, std::string_view name) const = 0;
  std::optional<Bytes> readUrl(std::string_view url) const;  // of an address given by `url`
  // Later: done or not, unless the callback's owner has gone. Folders are made; the new file replaces the old
  // one whole or not at all. Writes and removals of one name run in the order given.
  virtual void write(std::string_view name, Bytes bytes, Callback<bool> done) = 0;
  virtual void remove(std::string_view name) = 0;
  virtual void excludeFromBackup(std::string_view) {}  // nothing backs up this device
  virtual double freeSpaceBytes() const = 0;
};

// A file name that stays within its root, links aside.
bool isSafeFileName(std::string_view name);

// Root and name behind an address of `Files::url`; none for every other address.
std::optional<std::pair<Files::Root, std::string>> parseFileUrl(std::string_view url);

std::shared_ptr<Files> makeFiles(std::string storageFolder, std::string packageFolder,
                                 std::shared_ptr<BackgroundWork> work);

#pragma once

#include <functional>
#include <map>
#include <mutex>
#include <set>
#include <string>
#include <vector>

#include "platform/data/Files.h"

// Both roots in memory, for tests: writes fail or wait on request. Build with std::make_shared.
class MemoryFiles : public Files, public std::enable_shared_from_this<MemoryFiles> {
 public:
  explicit MemoryFiles(std::shared_ptr<BackgroundWork> work) : _work(std::move(work)) {}

  void put(Root root, std::string_view name, std::string_view content);
  std::string text(Root root, std::string_view name) const;  // empty when there is none

  double freeSpace = 1e9;              // writes that need more fail
  std::set<std::string> failing;       // names whose writes fail
  void holdWrites() { _held = true; }  // nothing is written or answered until `releaseWrites`
  void releaseWrites();

  std::optional<std::size_t> size(Root root, std::string_view name) const override;
  std::string nativePath(Root root, std::string_view name) const override;
  std::optional<Bytes> read(Root root, std::string_view name) const override;
  void write(std::string_view name, Bytes bytes, Callback<bool> done) override;
  void remove(std::string_view name) override;
  double freeSpaceBytes() const override { return freeSpace; }

 private:
  using Name = std::pair<Root, std::string>;
  void later(std::function<void(MemoryFiles&)> change);

  std::shared_ptr<BackgroundWork> _work;
  mutable std::mutex _mutex;  // loaders read on other threads
  std::map<Name, Bytes> _files;
  bool _held = false;
  std::vector<std::function<void(MemoryFiles&)>> _heldWrites;
};

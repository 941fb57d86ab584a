/*
 * Keeps file contents in one map, keyed by root and name. Reads and `put` act at once under the
 * mutex, while `write` and `remove` pass through `later`, which posts the change as work or queues
 * it while writes are held.
 */
#include "platform/data/MemoryFiles.h"

#include "platform/core/BackgroundWork.h"
#include "platform/data/ByteArray.h"

void MemoryFiles::put(Root root, std::string_view name, std::string_view content) {
  const std::lock_guard lock(_mutex);
  _files[{root, std::string(name)}] = toBytes(content);
}

std::string MemoryFiles::text(Root root, std::string_view name) const {
  return toText(read(root, name).value_or(Bytes()));
}

std::optional<std::size_t> MemoryFiles::size(Root root, std::string_view name) const {
  const std::lock_guard lock(_mutex);
  const auto found = _files.find({root, std::string(name)});
  return found == _files.end() ? std::nullopt : std::optional(found->second.size());
}

std::string MemoryFiles::nativePath(Root root, std::string_view name) const {
  if (!isSafeFileName(name)) return {};
  return (root == Root::Storage ? "/storage/" : "/package/") + std::string(name);
}

std::optional<Bytes> MemoryFiles::read(Root root, std::string_view name) const {
  const std::lock_guard lock(_mutex);
  const auto found = _files.find({root, std::string(name)});
  if (found == _files.end()) return std::nullopt;
  return found->second;
}

void MemoryFiles::later(std::function<void(MemoryFiles&)> change) {
  if (_held) return _heldWrites.push_back(std::move(change));
  // The work itself is empty, and the change sits in the second function. It holds the files
  // weakly, so a change that comes after their end is dropped.
  _work->post([] {},
              [files = weak_from_this(), change = std::move(change)] {
                if (const auto self = files.lock()) change(*self);
              });
}

void MemoryFiles::releaseWrites() {
  // Cleared first, or `later` would put each change straight back into the queue. The changes keep
  // their order.
  _held = false;
  for (auto& change : std::exchange(_heldWrites, {})) later(std::move(change));
}

void MemoryFiles::write(std::string_view name, Bytes bytes, Callback<bool> done) {
  later([name = std::string(name), bytes = std::move(bytes), done = done.weak()](MemoryFiles& self) {
    // Judged when the write runs, and nothing is subtracted afterwards: with `freeSpace` at 1000,
    // two writes of 600 bytes both fit.
    const bool fits = static_cast<double>(bytes.size()) <= self.freeSpace;
    const bool written = isSafeFileName(name) && fits && !self.failing.contains(name);
    if (written) {
      // The lock ends with this block, before `done` is called, so that `done` can read files
      // without locking the mutex twice.
      const std::lock_guard lock(self._mutex);
      self._files[{Root::Storage, name}] = bytes;
    }
    done(written);
  });
}

void MemoryFiles::remove(std::string_view name) {
  later([name = std::string(name)](MemoryFiles& self) {
    const std::lock_guard lock(self._mutex);
    self._files.erase({Root::Storage, name});
  });
}

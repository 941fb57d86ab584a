/*
 * Recycles the large blocks of pictures through one pool for the whole process, guarded by a
 * mutex. The constructor asks the pool first and maps new memory if nothing fits; the destructor
 * hands the block back. Blocks below LeastKept come from the heap and never enter the pool.
 * dropUnused() works from call to call: it trims by what stayed spare since the one before.
 */
#include "platform/display/PixelMemory.h"

#include <sys/mman.h>

#include <algorithm>
#include <cstdlib>
#include <cstring>
#include <mutex>
#include <new>
#include <utility>
#include <vector>

#include "platform/core/Memory.h"

void PixelMemory::Free::operator()(std::byte* bytes) const {
  mapped > 0 ? static_cast<void>(munmap(bytes, mapped)) : std::free(bytes);
}

// Blocks that nobody uses now.
class PixelMemory::Spares {
 public:
  static Spares& the() {
    static auto* const spares = new Spares;  // never destroyed: static pictures end later
    return *spares;
  }

  // None when no block fits: much larger ones are left to large pictures.
  Block take(std::size_t bytes) {
    const std::lock_guard lock(_mutex);
    const auto fitting =
        std::ranges::find_if(_blocks, [&](const Block& block) { return block.size >= bytes; });
    // The first fit is the smallest one, as the list is sorted. For 1 MB a block of 4 MB is still
    // taken, one of 5 MB is not.
    if (fitting == _blocks.end() || fitting->size > 4 * bytes) return {};
    Block block = std::move(*fitting);
    _blocks.erase(fitting);
    _bytes -= block.size;
    _leastSpare = std::min(_leastSpare, _bytes);
    return block;
  }

  void dropUnused() {
    // Locals end in reverse order, so this list must stand before the lock.
    std::vector<Block> dropped;  // unmapped outside of the lock
    const std::lock_guard lock(_mutex);
    // _leastSpare is the lowest level since the last call, so that much was never needed. With 50
    // MB spare now and 10 MB at the lowest, at most 40 MB stay; with 30 MB at the lowest, the
    // reserve of 32 MB sets the limit.
    dropDownTo(std::max(_bytes - _leastSpare, AlwaysKeptBytes), dropped);
    _leastSpare = _bytes;
  }

  void keep(Block block) {
    std::vector<Block> dropped;
    const std::lock_guard lock(_mutex);
    _bytes += block.size;
    const auto larger =
        std::ranges::find_if(_blocks, [&](const Block& other) { return other.size > block.size; });
    _blocks.insert(larger, std::move(block));
    dropDownTo(MostBytes, dropped);
  }

 private:
  static constexpr std::size_t MostBytes = 64 << 20;
  static constexpr std::size_t AlwaysKeptBytes = 32 << 20;  // the next hole begins with large drawings

  void dropDownTo(std::size_t bytes, std::vector<Block>& dropped) {
    while (_bytes > bytes) {
      _bytes -= _blocks.front().size;
      dropped.push_back(std::move(_blocks.front()));
      _blocks.erase(_blocks.begin());
    }
    _leastSpare = std::min(_leastSpare, _bytes);
  }

  std::mutex _mutex;
  std::vector<Block> _blocks;  // smallest first
  std::size_t _bytes = 0, _leastSpare = 0;
};

namespace {
constexpr std::size_t LeastKept = 128 << 10;  // the heap is quick with smaller ones

// Cleared by the system, and given back to it whole.
std::byte* mapped(std::size_t bytes) {
  void* const fresh = mmap(nullptr, bytes, PROT_READ | PROT_WRITE, MAP_PRIVATE | MAP_ANONYMOUS, -1, 0);
  if (fresh == MAP_FAILED) throw std::bad_alloc();
  preferLargePages(fresh, bytes);
  return static_cast<std::byte*>(fresh);
}
}  // namespace

void PixelMemory::dropUnused() {
  Spares::the().dropUnused();
}

PixelMemory::PixelMemory(std::size_t bytes, Content content) {
  if (bytes >= LeastKept) _block = Spares::the().take(bytes);
  if (_block.bytes) {
    // A reused block still holds an earlier picture; fresh pages from mmap are zero already.
    if (content == Content::Clear) std::memset(_block.bytes.get(), 0, bytes);
    return;
  }
  if (bytes >= LeastKept) {
    _block = {{mapped(bytes), Free{bytes}}, bytes};
    return;
  }
  void* const fresh = content == Content::Clear ? std::calloc(bytes, 1) : std::malloc(bytes);
  // malloc may return null for 0 bytes without having failed.
  if (!fresh && bytes > 0) throw std::bad_alloc();
  _block = {{static_cast<std::byte*>(fresh), Free{0}}, bytes};
}

PixelMemory::~PixelMemory() {
  if (_block.size >= LeastKept) Spares::the().keep(std::move(_block));
}

#include "platform/display/PixelMemory.h"

#include <algorithm>
#include <cstdlib>
#include <cstring>
#include <mutex>
#include <new>
#include <utility>
#include <vector>

#include "platform/core/Memory.h"

void PixelMemory::Free::operator()(std::byte* bytes) const {
  std::free(bytes);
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
    if (fitting == _blocks.end() || fitting->size > 2 * bytes) return {};
    Block block = std::move(*fitting);
    _blocks.erase(fitting);
    _bytes -= block.size;
    return block;
  }

  void keep(Block block) {
    std::vector<Block> dropped;  // outside of the lock
    const std::lock_guard lock(_mutex);
    _bytes += block.size;
    const auto larger =
        std::ranges::find_if(_blocks, [&](const Block& other) { return other.size > block.size; });
    _blocks.insert(larger, std::move(block));
    while (_bytes > MostBytes) {
      _bytes -= _blocks.front().size;
      dropped.push_back(std::move(_blocks.front()));
      _blocks.erase(_blocks.begin());
    }
  }

 private:
  static constexpr std::size_t MostBytes = 24 << 20;
  std::mutex _mutex;
  std::vector<Block> _blocks;  // smallest first
  std::size_t _bytes = 0;
};

namespace {
constexpr std::size_t LeastKept = 64 << 10;  // the heap is quick with smaller ones
}  // namespace

PixelMemory::PixelMemory(std::size_t bytes, Content content) {
  if (bytes >= LeastKept) _block = Spares::the().take(bytes);
  if (_block.bytes) {
    if (content == Content::Clear) std::memset(_block.bytes.get(), 0, bytes);
    return;
  }
  void* const fresh = content == Content::Clear ? std::calloc(bytes, 1) : std::malloc(bytes);
  if (!fresh && bytes > 0) throw std::bad_alloc();
  _block = {std::unique_ptr<std::byte, Free>(static_cast<std::byte*>(fresh)), bytes};
  preferLargePages(fresh, bytes);
}

PixelMemory::~PixelMemory() {
  if (_block.size >= LeastKept) Spares::the().keep(std::move(_block));
}

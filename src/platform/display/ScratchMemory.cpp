/*
 * Lends blocks from a list that belongs to the current thread, so no lock is needed. The
 * constructor takes the smallest spare block that is large enough, however large, or allocates
 * one; the destructor puts it into the list of the thread it runs on.
 */
#include "platform/display/ScratchMemory.h"

#include <algorithm>
#include <utility>
#include <vector>

#include "platform/core/Memory.h"

// One set for each thread that draws.
struct ScratchMemory::Spares {
  static constexpr std::size_t MostBytes = 64 << 20;
  std::vector<Block> blocks;  // smallest first
  std::size_t bytes = 0;
};

ScratchMemory::Spares& ScratchMemory::spares() {
  thread_local Spares spares;
  return spares;
}

ScratchMemory::ScratchMemory(std::size_t bytes) {
  Spares& kept = spares();
  const auto fitting = std::find_if(kept.blocks.begin(), kept.blocks.end(),
                                    [&](const Block& block) { return block.size >= bytes; });
  if (fitting == kept.blocks.end()) {
    _block = {std::make_unique_for_overwrite<std::byte[]>(bytes), bytes};
    preferLargePages(_block.bytes.get(), bytes);
    return;
  }
  _block = std::move(*fitting);
  kept.blocks.erase(fitting);
  kept.bytes -= _block.size;
}

ScratchMemory::~ScratchMemory() {
  Spares& kept = spares();
  const auto larger = std::find_if(kept.blocks.begin(), kept.blocks.end(),
                                   [&](const Block& block) { return block.size > _block.size; });
  kept.bytes += _block.size;
  kept.blocks.insert(larger, std::move(_block));
  // Smallest blocks go first: of 30 and 40 MB the 30 go and the 40 stay. A single block above the
  // limit goes too.
  while (kept.bytes > Spares::MostBytes) {
    kept.bytes -= kept.blocks.front().size;
    kept.blocks.erase(kept.blocks.begin());
  }
}

/*
 * Measures and steers the process's memory through Linux and glibc calls.
 */
#include "platform/core/Memory.h"

#include <malloc.h>
#include <sys/mman.h>
#include <unistd.h>

#include <fstream>
#include <memory>

std::int64_t memoryInUse() {
  std::int64_t totalPages = 0, heldPages = 0;
  // The second number is the resident pages; both stay 0 if the file can't be opened.
  std::ifstream("/proc/self/statm") >> totalPages >> heldPages;
  return heldPages * sysconf(_SC_PAGESIZE);
}

void returnFreeMemory() {
  malloc_trim(0);
}

void keepNoLargeBlocks() {
  constexpr int LeastLarge = 256 << 10;
  // Setting the threshold by hand also ends glibc's own adjusting of it.
  mallopt(M_MMAP_THRESHOLD, LeastLarge);
}

void preferLargePages(void* block, std::size_t bytes) {
  constexpr std::size_t LargePage = 2 << 20;
  // Moves block up to the next 2 MiB boundary and takes the skipped bytes off; fails if no whole
  // large page fits.
  if (!std::align(LargePage, LargePage, block, bytes)) return;
  madvise(block, bytes - bytes % LargePage, MADV_HUGEPAGE);  // only advice: a refusal does no harm
}

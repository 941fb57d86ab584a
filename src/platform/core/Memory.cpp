#include "platform/core/Memory.h"

#include <malloc.h>
#include <unistd.h>

#include <fstream>

std::int64_t memoryInUse() {
  std::int64_t totalPages = 0, heldPages = 0;
  std::ifstream("/proc/self/statm") >> totalPages >> heldPages;
  return heldPages * sysconf(_SC_PAGESIZE);
}

void returnFreeMemory() {
  malloc_trim(0);
}

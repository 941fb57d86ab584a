#pragma once

#include <cstddef>
#include <cstdint>

// Memory that the program holds in the machine, in bytes; 0 when the system doesn't tell.
std::int64_t memoryInUse();
// Gives back to the system what the program has freed.
void returnFreeMemory();
// From now on large blocks go back as soon as they are freed. By itself the heap learns to keep larger and
// larger ones, and their places fill with small ones.
void keepNoLargeBlocks();
// For a fresh block that is about to be filled. The system hands out memory a page at a time, when it is
// first touched; with pages of the usual size that takes longer than drawing a picture into it.
void preferLargePages(void* block, std::size_t bytes);

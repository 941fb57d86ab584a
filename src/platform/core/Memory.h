#pragma once

#include <cstdint>

// Memory that the program holds in the machine, in bytes; 0 when the system doesn't tell.
std::int64_t memoryInUse();
// Gives back to the system what the program has freed.
void returnFreeMemory();

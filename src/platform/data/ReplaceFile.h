#pragma once

#include <span>
#include <string>

#include "platform/data/Files.h"

constexpr const char* ScratchFolderName = ".writing";  // within the storage; emptied at every start

// Whenever: does not wait for the disk, and so is whole only as long as the machine lives.
enum class Durability { Now, Whenever };

// Puts a new file in the place of an old one, whole or not at all, even when the process or the machine dies
// on the way; only the user may read it. Missing folders are made. Empty when done, else what went wrong.
// The new file grows in `scratchFolder`, on the same disk: leftovers in there are rubbish (`clearScratch`).
std::string replaceFile(const std::string& path, std::span<const std::uint8_t> bytes,
                        const std::string& scratchFolder, Durability durability = Durability::Now);
void clearScratch(const std::string& scratchFolder);

// A regular file of at most `maxBytes`. `missing` tells a file that is not there from one that cannot be
// read.
std::optional<Bytes> readWholeFile(const std::string& path, std::size_t maxBytes, bool* missing = nullptr);

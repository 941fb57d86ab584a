#pragma once

#include <span>
#include <string>
#include <system_error>

#include "platform/data/Files.h"

constexpr const char* ScratchFolderName = ".writing";  // within the storage; emptied at every start

// Whenever: does not wait for the disk, and so is whole only as long as the machine lives.
enum class Durability { Now, Whenever };

// Puts a new file in the place of an old one, whole or not at all, even when the process or the machine dies
// on the way; only the user may read it. Missing folders are made.
// The new file grows in `scratchFolder`, on the same disk: leftovers in there are rubbish (`clearScratch`).
std::error_code replaceFile(const std::string& path, std::span<const std::uint8_t> bytes,
                            const std::string& scratchFolder, Durability durability = Durability::Now);
void clearScratch(const std::string& scratchFolder);

bool isLackOfRoom(std::error_code error);  // the player can do something about it

// A regular file of at most `maxBytes`. Without one, `problem` says why.
std::optional<Bytes> readWholeFile(const std::string& path, std::size_t maxBytes,
                                   std::error_code* problem = nullptr);

// Makes room for a new file where a useless one lies. The old one stays for whoever wants to look at it.
std::error_code putAside(const std::string& path);
constexpr const char* AsideEnding = ".damaged";

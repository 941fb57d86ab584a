#pragma once

#include <string>

#include "platform/data/Value.h"

struct Unpacked {
  std::string problem;      // empty: all of the archive is in the storage. Else nothing of it is.
  std::string description;  // the file that describes a course, if there is one
  ValueMap files;           // with their sizes
};

// Unpacks a ZIP archive from outside into the storage, one entry in memory at a time. Of the variants of a
// compressed texture it takes ETC1. It takes long, and may run on any thread.
Unpacked unpack(Bytes archive, const Files& files);

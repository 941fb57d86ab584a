#pragma once

#include <span>

#include "platform/data/Value.h"

// The bytes of one object store on disk. Every entry stands on its own with a digest, so that damage loses
// the entries it hits and no other.

Bytes encodeStore(const ValueMap& data);  // throws as appendValue does

struct DecodedStore {
  ValueMap data;
  bool damaged = false;  // something is missing
};
DecodedStore decodeStore(std::span<const std::uint8_t> file);

#pragma once

#include <cstdint>
#include <vector>

class Bitmap;

// An opaque picture as a whole file of `BlockTexture`, in the format ETC1, which every device draws. Throws
// std::runtime_error unless the sides are powers of two from 4 up and no pixel is translucent.
std::vector<std::uint8_t> encodeBlockTexture(const Bitmap& picture);

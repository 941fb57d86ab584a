#pragma once

#include <cstdint>
#include <span>

#include "platform/display/Bitmap.h"

// Block-compressed pictures in a file: 10 bytes of header, then the blocks of 4 x 4 pixels in rows.
//
//   "VTEX" | version, 1 | format, see below | width, 2 bytes | height, 2 bytes, low byte first
//
// Sides are powers of two; colours are multiplied by alpha.
struct BlockTexture {
  enum class Format : std::uint8_t { Etc1 = 1, Etc2 = 2, Etc2Alpha = 3 };  // 8, 8, 16 bytes a block

  static constexpr std::size_t HeaderSize = 10;
  static constexpr std::uint8_t Version = 1;

  Format format;
  int width, height;
  std::span<const std::uint8_t> blocks;  // points into the file

  // Throws std::runtime_error for anything but a whole file of this kind.
  static BlockTexture parse(std::span<const std::uint8_t> file);

  bool hasAlpha() const { return format == Format::Etc2Alpha; }
  // The picture, for hardware that can't draw the blocks.
  Bitmap decode() const;
};

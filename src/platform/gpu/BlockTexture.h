#pragma once

#include <array>
#include <cstdint>
#include <span>
#include <string_view>

#include "platform/display/Bitmap.h"

// Block-compressed pictures in a file: 10 bytes of header, then the blocks of 4 x 4 pixels in rows.
//
//   "VTEX" | version, 1 | format, see below | width, 2 bytes | height, 2 bytes, low byte first
//
// Sides are powers of two; colours are multiplied by alpha.
struct BlockTexture {
  enum class Format : std::uint8_t { Etc1 = 1, Etc2 = 2, Etc2Alpha = 3 };  // 8, 8, 16 bytes a block

  static constexpr std::size_t HeaderSize = 10;
  static constexpr std::string_view Mark = "VTEX";
  static constexpr std::uint8_t Version = 1;
  // Half a block is one colour, made lighter or darker by the small or the large step of one of these tables.
  static constexpr std::array<std::array<int, 2>, 8> Shades{
      {{2, 8}, {5, 17}, {9, 29}, {13, 42}, {18, 60}, {24, 80}, {33, 106}, {47, 183}}};

  Format format;
  int width, height;
  std::span<const std::uint8_t> blocks;  // points into the file

  // Throws std::runtime_error for anything but a whole file of this kind.
  static BlockTexture parse(std::span<const std::uint8_t> file);

  bool hasAlpha() const { return format == Format::Etc2Alpha; }
  // The picture, for hardware that can't draw the blocks.
  Bitmap decode() const;
};

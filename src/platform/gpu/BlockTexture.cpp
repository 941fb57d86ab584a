/*
 * Checks a file of compressed blocks and unpacks it into plain pixels on the CPU. parse validates
 * header and length and keeps a view of the blocks; decode walks them in rows, and decodeColors
 * picks one of four layouts for each, whose decoder fills a Paints array. With alpha, 8 bytes for
 * alpha stand before the 8 bytes of colour. Colours may leave 0 to 255 on the way, and packed
 * clamps them at the end.
 */
#include "platform/gpu/BlockTexture.h"

#include <algorithm>
#include <array>
#include <bit>
#include <stdexcept>

namespace {

using Block = const std::uint8_t*;  // 8 bytes

struct Color {
  int red, green, blue;
  Color lighter(int by) const { return {red + by, green + by, blue + by}; }
};

// Pixels of a block are numbered down the columns.
using Paints = std::array<Color, 16>;

// The extend functions repeat the top bits at the bottom, so that the full range is reached: 0
// stays 0, and 15 becomes 15 * 17 = 255.
int extend4(int bits) {
  return bits * 17;
}
int extend5(int bits) {
  return bits << 3 | bits >> 2;
}
int extend6(int bits) {
  return bits << 2 | bits >> 4;
}
int extend7(int bits) {
  return bits << 1 | bits >> 6;
}

// Gives 0 to 3. The high bit comes from bytes 4 and 5, the low bit from bytes 6 and 7, with pixel
// 0 in the lowest bit of each pair.
int paintIndex(Block block, int pixel) {
  const int high = block[4] << 8 | block[5], low = block[6] << 8 | block[7];
  return (high >> pixel & 1) << 1 | (low >> pixel & 1);
}

// Two halves, each one colour in four shades.
void decodeHalves(Block block, Color first, Color second, Paints& paints) {
  const bool upperAndLower = block[3] & 1;
  const int tables[] = {block[3] >> 5, block[3] >> 2 & 7};
  for (int pixel = 0; pixel < 16; ++pixel) {
    // Pixel 6 is column 1, row 2: in the second half when the halves lie one above the other, in
    // the first when they stand side by side.
    const bool inSecond = (upperAndLower ? pixel % 4 : pixel / 4) >= 2;
    const int index = paintIndex(block, pixel);
    const int shade = BlockTexture::Shades[tables[inSecond]][index & 1];
    // The low bit of the index picks the small or large step, the high bit its sign: table 0 gives
    // +2, +8, -2, -8 for indexes 0 to 3.
    paints[pixel] = (inSecond ? second : first).lighter(index & 2 ? -shade : shade);
  }
}

constexpr int Distances[] = {3, 6, 11, 16, 23, 32, 41, 64};

void decodeFourPaints(Block block, const std::array<Color, 4>& colors, Paints& paints) {
  for (int pixel = 0; pixel < 16; ++pixel) paints[pixel] = colors[paintIndex(block, pixel)];
}

// One colour alone, and another in three shades.
void decodeOneAndThree(Block block, Paints& paints) {
  // Red skips bit 2 of byte 0: that bit and the top three serve to push the red sum out of its
  // range, which is what leads here.
  const Color first{extend4((block[0] >> 3 & 3) << 2 | (block[0] & 3)), extend4(block[1] >> 4),
                    extend4(block[1] & 15)};
  const Color second{extend4(block[2] >> 4), extend4(block[2] & 15), extend4(block[3] >> 4)};
  const int distance = Distances[(block[3] >> 2 & 3) << 1 | (block[3] & 1)];
  decodeFourPaints(block, {first, second.lighter(distance), second, second.lighter(-distance)}, paints);
}

// Two colours in two shades each.
void decodeTwoAndTwo(Block block, Paints& paints) {
  const int red1 = block[0] >> 3 & 15, green1 = (block[0] & 7) << 1 | (block[1] >> 4 & 1);
  const int blue1 = (block[1] & 8) | (block[1] & 3) << 1 | block[2] >> 7;
  const int red2 = block[2] >> 3 & 15, green2 = (block[2] & 7) << 1 | block[3] >> 7;
  const int blue2 = block[3] >> 3 & 15;
  // The order of the two colours holds the last bit of the distance.
  const bool descending = (red1 << 8 | green1 << 4 | blue1) >= (red2 << 8 | green2 << 4 | blue2);
  // With bits 2 and 0 of byte 3 set and the first colour the smaller one, the index is 4 + 2 + 0 =
  // 6, a distance of 41.
  const int distance = Distances[(block[3] & 4) | (block[3] & 1) << 1 | (descending ? 1 : 0)];
  const Color first{extend4(red1), extend4(green1), extend4(blue1)};
  const Color second{extend4(red2), extend4(green2), extend4(blue2)};
  decodeFourPaints(block,
                   {first.lighter(distance), first.lighter(-distance), second.lighter(distance),
                    second.lighter(-distance)},
                   paints);
}

// A slope between the colours of three corners.
void decodePlane(Block block, Paints& paints) {
  const Color origin{extend6(block[0] >> 1 & 63), extend7((block[0] & 1) << 6 | (block[1] >> 1 & 63)),
                     extend6((block[1] & 1) << 5 | (block[2] & 0x18) | (block[2] & 3) << 1 | block[3] >> 7)};
  const Color right{extend6((block[3] >> 2 & 31) << 1 | (block[3] & 1)), extend7(block[4] >> 1),
                    extend6((block[4] & 1) << 5 | block[5] >> 3)};
  const Color down{extend6((block[5] & 7) << 3 | block[6] >> 5),
                   extend7((block[6] & 31) << 2 | block[7] >> 6), extend6(block[7] & 63)};
  for (int pixel = 0; pixel < 16; ++pixel) {
    // The origin is the colour at column 0, row 0; the other two corners lie at column 4 and row
    // 4, just outside the block. The 2 rounds: from 0 to 255, column 1 gets (255 + 2) >> 2 = 64.
    const auto channel = [x = pixel / 4, y = pixel % 4](int o, int h, int v) {
      return (x * (h - o) + y * (v - o) + 4 * o + 2) >> 2;
    };
    paints[pixel] = {channel(origin.red, right.red, down.red), channel(origin.green, right.green, down.green),
                     channel(origin.blue, right.blue, down.blue)};
  }
}

void decodeColors(Block block, Paints& paints) {
  const bool differential = block[3] & 2;
  if (!differential) {
    return decodeHalves(block, {extend4(block[0] >> 4), extend4(block[1] >> 4), extend4(block[2] >> 4)},
                        {extend4(block[0] & 15), extend4(block[1] & 15), extend4(block[2] & 15)}, paints);
  }
  // A sum that leaves its range stands for one of the later kinds of blocks.
  const auto base = [&](int channel) { return block[channel] >> 3; };
  // The low three bits are a signed step from -4 to 3: 7 gives (7 ^ 4) - 4 = -1.
  const auto sum = [&](int channel) { return base(channel) + ((block[channel] & 7) ^ 4) - 4; };
  const auto outside = [&](int channel) { return sum(channel) < 0 || sum(channel) > 31; };
  // The first channel out of range decides, so the order red, green, blue matters. A red base of
  // 30 with step 3 makes 33, past 31, and ends here whatever the others hold.
  if (outside(0)) return decodeOneAndThree(block, paints);
  if (outside(1)) return decodeTwoAndTwo(block, paints);
  if (outside(2)) return decodePlane(block, paints);
  decodeHalves(block, {extend5(base(0)), extend5(base(1)), extend5(base(2))},
               {extend5(sum(0)), extend5(sum(1)), extend5(sum(2))}, paints);
}

std::array<int, 16> decodeAlphas(Block block) {
  constexpr int Modifiers[16][8] = {
      {-3, -6, -9, -15, 2, 5, 8, 14}, {-3, -7, -10, -13, 2, 6, 9, 12}, {-2, -5, -8, -13, 1, 4, 7, 12},
      {-2, -4, -6, -13, 1, 3, 5, 12}, {-3, -6, -8, -12, 2, 5, 7, 11},  {-3, -7, -9, -11, 2, 6, 8, 10},
      {-4, -7, -8, -11, 3, 6, 7, 10}, {-3, -5, -8, -11, 2, 4, 7, 10},  {-2, -6, -8, -10, 1, 5, 7, 9},
      {-2, -5, -8, -10, 1, 4, 7, 9},  {-2, -4, -8, -10, 1, 3, 7, 9},   {-2, -5, -7, -10, 1, 4, 6, 9},
      {-3, -4, -7, -10, 2, 3, 6, 9},  {-1, -2, -3, -10, 0, 1, 2, 9},   {-4, -6, -8, -9, 3, 5, 7, 8},
      {-3, -5, -7, -9, 2, 4, 6, 8}};
  const int base = block[0], multiplier = block[1] >> 4;
  std::uint64_t indexes = 0;
  for (int i = 2; i < 8; ++i) indexes = indexes << 8 | block[i];
  std::array<int, 16> alphas;
  for (int pixel = 0; pixel < 16; ++pixel) {
    // The indexes run from the top of the 48 bits down: pixel 0 starts at bit 45, pixel 15 at bit
    // 0.
    const int modifier = Modifiers[block[1] & 15][indexes >> (45 - 3 * pixel) & 7];
    alphas[pixel] = std::clamp(base + modifier * multiplier, 0, 255);
  }
  return alphas;
}

std::uint32_t packed(const Color& color, int alpha) {
  const auto channel = [](int value) { return static_cast<std::uint32_t>(std::clamp(value, 0, 255)); };
  return channel(alpha) << 24 | channel(color.red) << 16 | channel(color.green) << 8 | channel(color.blue);
}

}  // namespace

BlockTexture BlockTexture::parse(std::span<const std::uint8_t> file) {
  const auto fail = [](const char* why) {
    throw std::runtime_error(std::string("Compressed texture: ") + why);
  };
  if (file.size() < HeaderSize || !std::equal(Mark.begin(), Mark.end(), file.begin()))
    fail("not a VTEX file");
  if (file[4] != Version) fail("unknown version");
  if (file[5] < 1 || file[5] > 3) fail("unknown format");

  const int width = file[6] | file[7] << 8, height = file[8] | file[9] << 8;
  const auto goodSide = [](int side) {
    return side <= Bitmap::MaxSize && std::has_single_bit(static_cast<unsigned>(side));
  };
  if (!goodSide(width) || !goodSide(height)) fail("sides must be powers of two up to 4096");

  const BlockTexture texture{static_cast<Format>(file[5]), width, height, file.subspan(HeaderSize)};
  // A side under 4 still takes a whole block: 2 x 8 pixels make 1 x 2 blocks, 16 bytes without
  // alpha. decode relies on this length and doesn't look for the end itself.
  const std::size_t blockCount = static_cast<std::size_t>((width + 3) / 4) * ((height + 3) / 4);
  if (texture.blocks.size() != blockCount * (texture.hasAlpha() ? 16 : 8)) fail("wrong length");
  return texture;
}

Bitmap BlockTexture::decode() const {
  Bitmap picture(width, height);
  Block block = blocks.data();
  Paints paints;
  std::array<int, 16> alphas;
  // Without alpha blocks this fill stays for the whole picture and makes it opaque.
  alphas.fill(255);
  for (int top = 0; top < height; top += 4) {
    for (int left = 0; left < width; left += 4) {
      if (hasAlpha()) {
        alphas = decodeAlphas(block);
        block += 8;
      }
      decodeColors(block, paints);
      block += 8;
      for (int pixel = 0; pixel < 16; ++pixel) {
        const int x = left + pixel / 4, y = top + pixel % 4;
        // Sides of 1 or 2 use only part of a block; the rest is dropped.
        if (x < width && y < height) picture.row(y)[x] = packed(paints[pixel], alphas[pixel]);
      }
    }
  }
  return picture;
}

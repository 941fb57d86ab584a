/*
 * Compresses a picture block by block, each 4 by 4 pixels becoming 64 bits. A block is split into
 * two halves, side by side or one above the other, and each half gets a base colour and a table of
 * shades. Both splits are tried with both ways to store the base colours, and the one with the
 * smallest error is kept. The blocks follow a short header, row by row from the top.
 */
#include "BlockEncoder.h"

#include <algorithm>
#include <array>
#include <bit>
#include <climits>
#include <stdexcept>

#include "platform/display/Bitmap.h"
#include "platform/gpu/BlockTexture.h"

namespace {

constexpr int BlockSide = 4, BlockPixels = 16, HalfPixels = 8;

using Color = std::array<int, 3>;
using Pixels = std::array<Color, BlockPixels>;  // numbered down the columns

// The pixels of a block that share one colour.
struct Half {
  bool upperAndLower, second;
  bool holds(int pixel) const {
    // The remainder is the row and the quotient the column. Pixel 6 is in column 1, row 2: in the
    // first half when they lie side by side, in the second when one is above the other.
    return ((upperAndLower ? pixel % BlockSide : pixel / BlockSide) >= BlockSide / 2) == second;
  }
};

// A half or a whole block as it is stored, and how far that is from the picture.
struct Fit {
  std::uint64_t bits = 0;
  // The worst possible, so that the first table tried replaces it.
  int error = INT_MAX;
};

Pixels readBlock(const Bitmap& picture, int left, int top) {
  Pixels pixels;
  for (int i = 0; i < BlockPixels; ++i) {
    const std::uint32_t pixel = picture.pixel(left + i / BlockSide, top + i % BlockSide);
    if (pixel >> 24 != 255) throw std::runtime_error("a compressed picture must be opaque");
    pixels[i] = {int(pixel >> 16 & 255), int(pixel >> 8 & 255), int(pixel & 255)};
  }
  return pixels;
}

// The mean colour of a half, with `depth` bits for each channel.
Color meanColor(const Pixels& pixels, Half half, int depth) {
  constexpr int WhiteSum = 255 * HalfPixels;
  Color color{};
  for (int i = 0; i < BlockPixels; ++i) {
    if (!half.holds(i)) continue;
    for (int channel = 0; channel < 3; ++channel) color[channel] += pixels[i][channel];
  }
  // Scales and rounds in one step, to lose nothing in between. A mean of 100 is a sum of 800, and
  // with 5 bits (800 * 31 + 1020) / 2040 gives 12.
  for (int& sum : color) sum = (sum * ((1 << depth) - 1) + WhiteSum / 2) / WhiteSum;
  return color;
}

// Back to 8 bits as a decoder does it, with the top bits repeated below: 12 of 5 bits becomes 96 +
// 3 = 99, and 31 becomes 255. Works for depths from 4 to 8.
Color widened(Color color, int depth) {
  for (int& value : color) value = value << (8 - depth) | value >> (2 * depth - 8);
  return color;
}

int errorOf(const Color& wanted, const Color& base, int shade) {
  constexpr Color Weights{3, 6, 1};  // as much as the eye makes of red, green and blue
  int error = 0;
  for (int channel = 0; channel < 3; ++channel) {
    // A decoder clamps too, so the error is that of the colour which will be seen.
    const int miss = std::clamp(base[channel] + shade, 0, 255) - wanted[channel];
    error += Weights[channel] * miss * miss;
  }
  return error;
}

// The best table of shades for a half, and the best of its four shades for each pixel.
Fit fitShades(const Pixels& pixels, Half half, const Color& base) {
  Fit best;
  for (std::uint64_t table = 0; table < BlockTexture::Shades.size(); ++table) {
    const auto [small, large] = BlockTexture::Shades[table];
    // The number of the table goes to bits 37 to 39 for the first half and 34 to 36 for the
    // second. The error starts at 0 here because it is summed up.
    Fit fit{table << (half.second ? 34 : 37), 0};
    for (int i = 0; i < BlockPixels; ++i) {
      if (!half.holds(i)) continue;
      const std::array errors{errorOf(pixels[i], base, small), errorOf(pixels[i], base, large),
                              errorOf(pixels[i], base, -small), errorOf(pixels[i], base, -large)};
      const auto index = static_cast<std::uint64_t>(std::ranges::min_element(errors) - errors.begin());
      // The index is split: its high bit goes to the upper 16 bits of the word, its low bit to the
      // lower 16. Pixel 5 with index 2, the small shade subtracted, sets bit 21 and leaves bit 5
      // clear. A half touches only the bits of its own pixels, so two can be joined with |.
      fit.bits |= (index >> 1) << (BlockPixels + i) | (index & 1) << i;
      fit.error += errors[index];
    }
    if (fit.error < best.error) best = fit;
  }
  return best;
}

// Two colours of 4 bits a channel, or, `differential`, one of 5 bits and a small step to the other.
Fit fitBlock(const Pixels& pixels, bool upperAndLower, bool differential) {
  const int depth = differential ? 5 : 4;
  const Half firstHalf{upperAndLower, false}, secondHalf{upperAndLower, true};
  const Color first = meanColor(pixels, firstHalf, depth);
  Color second = meanColor(pixels, secondHalf, depth);

  std::uint64_t bits = std::uint64_t{differential} << 33 | std::uint64_t{upperAndLower} << 32;
  for (int channel = 0; channel < 3; ++channel) {
    // A step has three bits in two's complement, hence -4 to 3.
    const int step = std::clamp(second[channel] - first[channel], -4, 3);
    // The shades must be fitted to the colour that can be stored, not to the one wished for. From
    // 10 to 16 the step is cut to 3, so the second becomes 13. It lies between the two means and
    // so stays within 5 bits.
    if (differential) second[channel] = first[channel] + step;
    const int both = differential ? first[channel] << 3 | (step & 7) : first[channel] << 4 | second[channel];
    bits |= static_cast<std::uint64_t>(both) << (56 - 8 * channel);
  }
  const Fit one = fitShades(pixels, firstHalf, widened(first, depth));
  const Fit other = fitShades(pixels, secondHalf, widened(second, depth));
  return {bits | one.bits | other.bits, one.error + other.error};
}

std::uint64_t encodeBlock(const Pixels& pixels) {
  const std::array fits{fitBlock(pixels, false, true), fitBlock(pixels, true, true),
                        fitBlock(pixels, false, false), fitBlock(pixels, true, false)};
  // The first wins a tie, which favours the finer base colours of the differential kind.
  return std::ranges::min_element(fits, {}, &Fit::error)->bits;
}

}  // namespace

std::vector<std::uint8_t> encodeBlockTexture(const Bitmap& picture) {
  std::vector<std::uint8_t> file(BlockTexture::Mark.begin(), BlockTexture::Mark.end());
  file.push_back(BlockTexture::Version);
  file.push_back(static_cast<std::uint8_t>(BlockTexture::Format::Etc1));
  for (const int side : {picture.width(), picture.height()}) {
    // Such sides are multiples of 4, so the blocks below never reach past an edge.
    if (side < BlockSide || !std::has_single_bit(static_cast<unsigned>(side)))
      throw std::runtime_error("the sides of a compressed picture must be powers of two");
    // Sides are written low byte first, but blocks high byte first.
    file.push_back(static_cast<std::uint8_t>(side));
    file.push_back(static_cast<std::uint8_t>(side >> 8));
  }
  for (int top = 0; top < picture.height(); top += BlockSide) {
    for (int left = 0; left < picture.width(); left += BlockSide) {
      const std::uint64_t block = encodeBlock(readBlock(picture, left, top));
      for (int shift = 56; shift >= 0; shift -= 8) file.push_back(static_cast<std::uint8_t>(block >> shift));
    }
  }
  return file;
}

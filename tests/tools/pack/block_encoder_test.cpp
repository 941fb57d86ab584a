/*
 * Sends small painted pictures through the block encoder and back through the decoder, and
 * measures how far the colours have moved. Each painter has its own allowance, since the format
 * loses detail. Pictures that the format can't hold must be refused with an exception.
 */
#include <gtest/gtest.h>

#include <algorithm>
#include <cstdlib>
#include <stdexcept>

#include "pack/BlockEncoder.h"
#include "platform/gpu/BlockTexture.h"

namespace {

using Painter = std::uint32_t (*)(std::uint32_t x, std::uint32_t y);

// The most that any channel of any pixel changes on its way through the file.
int largestMiss(Painter paint) {
  Bitmap picture(32, 16);
  // Alpha is forced to opaque here, so a painter gives just red, green and blue.
  for (int y = 0; y < picture.height(); ++y)
    for (int x = 0; x < picture.width(); ++x) picture.row(y)[x] = 0xFF000000 | paint(x, y);
  const auto file = encodeBlockTexture(picture);
  const Bitmap decoded = BlockTexture::parse(file).decode();

  int largest = 0;
  for (int y = 0; y < picture.height(); ++y) {
    for (int x = 0; x < picture.width(); ++x) {
      for (const int shift : {0, 8, 16, 24}) {
        // The bytes become signed before the subtraction, so a channel that grew gives a negative
        // miss and not a huge one.
        const int miss = int(picture.pixel(x, y) >> shift & 255) - int(decoded.pixel(x, y) >> shift & 255);
        largest = std::max(largest, std::abs(miss));
      }
    }
  }
  return largest;
}

TEST(BlockEncoder, TheDecoderGivesThePictureBack) {
  // The slope stays within a byte per channel: at x 31 and y 15 it gives 138, 135 and 86, so
  // nothing carries over. The halves change colour every two pixels, which puts both colours into
  // each group of four.
  const struct {
    const char* what;
    Painter paint;
    int allowed;
  } cases[] = {
      {"a slope", [](auto x, auto y) { return (200 - 2 * x) << 16 | (90 + 3 * y) << 8 | (40 + x + y); }, 9},
      {"halves side by side", [](auto x, auto) { return x & 2 ? 0xEE2211u : 0x1144CCu; }, 2},
      {"upper and lower halves", [](auto, auto y) { return y & 2 ? 0x33AA44u : 0xFFEEBBu; }, 2},
      {"light and shade", [](auto x, auto y) { return (x + y / 2) & 1 ? 0x81C381u : 0x478947u; }, 2},
  };
  for (const auto& [what, paint, allowed] : cases) EXPECT_LE(largestMiss(paint), allowed) << what;
}

TEST(BlockEncoder, RefusesWhatTheFormatCannotHold) {
  // 12 is a multiple of four but no power of two. The second picture has a size that is both, and
  // differs by its alpha of 0x80.
  EXPECT_THROW(encodeBlockTexture(Bitmap(12, 8, false)), std::runtime_error);
  EXPECT_THROW(encodeBlockTexture(Bitmap(8, 8, true, 0x80FFFFFF)), std::runtime_error);
}

}  // namespace

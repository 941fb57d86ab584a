/*
 * Builds block-compressed texture files in memory and checks the software decoder with them. Its
 * colours must match what the graphics driver draws from the same bytes, its alpha must match
 * values worked out by hand, and damaged files must be refused.
 */
#include <gtest/gtest.h>

#include <random>

#include "GlScene.h"
#include "platform/gpu/BlockTexture.h"

namespace {

using File = std::vector<std::uint8_t>;

File blockFile(BlockTexture::Format format, int width, int height) {
  File file{'V', 'T', 'E', 'X', BlockTexture::Version, static_cast<std::uint8_t>(format)};
  for (const int side : {width, height}) {
    // Low byte first: a side of 300 is written as 44, 1.
    file.push_back(static_cast<std::uint8_t>(side & 0xFF));
    file.push_back(static_cast<std::uint8_t>(side >> 8));
  }
  // A block covers 4 x 4 px and a started one counts whole: 64 x 32 px give 16 * 8 = 128 blocks.
  const int blocks = (width + 3) / 4 * ((height + 3) / 4);
  // The fixed seed gives the same bytes in every run, so a failure can be repeated.
  std::mt19937 random(7);
  for (int i = 0; i < blocks * (format == BlockTexture::Format::Etc2Alpha ? 16 : 8); ++i) {
    file.push_back(static_cast<std::uint8_t>(random()));
  }
  return file;
}

// Random blocks are of every kind that there is; the driver's own decoder is the judge.
TEST(BlockTexture, DecodesAsTheGpuDoes) {
  GlScene scene;
  ASSERT_TRUE(scene.window->gl().etc2);
  for (const auto format : {BlockTexture::Format::Etc2, BlockTexture::Format::Etc2Alpha}) {
    const File file = blockFile(format, 64, 32);
    const Bitmap decoded = BlockTexture::parse(file).decode();
    scene.context->clear(0, 0, 0, 1);
    // Drawn at its own size, so each pixel shows exactly one texel.
    scene.drawTextured({0, 0, 64, 32}, scene.context->createCompressedTexture(file));
    const auto drawn = scene.context->readBack();
    int differing = 0;
    for (int y = 0; y < 32; ++y) {
      // The mask leaves alpha out; the next test looks at that.
      for (int x = 0; x < 64; ++x) differing += ((drawn->pixel(x, y) ^ decoded.pixel(x, y)) & 0xFFFFFF) != 0;
    }
    EXPECT_EQ(differing, 0);
  }
}

TEST(BlockTexture, AlphaFollowsItsBlock) {
  File file = blockFile(BlockTexture::Format::Etc2Alpha, 4, 4);
  // Base 100, steps of 2, first row of modifiers; indexes 7 (+14) for the first pixel, 0 (-3) for all others.
  const std::uint8_t alpha[] = {100, 2 << 4 | 0, 0xE0, 0, 0, 0, 0, 0};
  // The file has a single block, and its alpha half comes first, right after the header.
  std::copy(std::begin(alpha), std::end(alpha), file.begin() + BlockTexture::HeaderSize);
  const Bitmap decoded = BlockTexture::parse(file).decode();
  // 100 + 2 * 14 = 128 for the first pixel, 100 - 2 * 3 = 94 for the others.
  EXPECT_EQ(decoded.pixel(0, 0) >> 24, 128u);
  EXPECT_EQ(decoded.pixel(0, 1) >> 24, 94u);
  EXPECT_EQ(decoded.pixel(3, 3) >> 24, 94u);
}

TEST(BlockTexture, RefusesDamagedFiles) {
  const File good = blockFile(BlockTexture::Format::Etc1, 8, 16);
  EXPECT_NO_THROW(BlockTexture::parse(good));
  EXPECT_THROW(BlockTexture::parse({}), std::runtime_error);
  for (std::size_t byte = 0; byte < BlockTexture::HeaderSize; ++byte) {
    File damaged = good;
    // No header byte may go unchecked. A width of 8, for example, becomes 79, which needs 20
    // blocks across instead of 2, and the length no longer fits.
    damaged[byte] ^= 0x47;
    EXPECT_THROW(BlockTexture::parse(damaged), std::runtime_error) << byte;
  }
  EXPECT_THROW(BlockTexture::parse(std::span(good).first(good.size() - 1)), std::runtime_error);
}

}  // namespace

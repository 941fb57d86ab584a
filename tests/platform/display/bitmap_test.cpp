/*
 * Builds small JPEG and PNG pictures in memory and checks what the decoder makes of them when they
 * are whole, scaled down, cut short or damaged. The two makers paint known colours, so single
 * pixels can be compared as well as sizes. The last test leaves the codec aside and checks that
 * bitmaps clip fills and copies to their own edges.
 */
#include <gtest/gtest.h>

#include <algorithm>
#include <cstddef>
#include <cstdio>
#include <cstdlib>

#include <jpeglib.h>

#include "platform/display/Bitmap.h"

namespace {

// Encoded by the library itself: the game has no use for writing JPEG.
std::vector<std::uint8_t> jpeg(int width, int height, bool progressive = false) {
  jpeg_compress_struct encoder;
  jpeg_error_mgr errors;
  encoder.err = jpeg_std_error(&errors);
  jpeg_create_compress(&encoder);
  unsigned char* bytes = nullptr;
  unsigned long size = 0;
  // With a null pointer and size 0 the library allocates the buffer itself and may move it as it
  // grows, so bytes may be read only after jpeg_finish_compress, and free has to release it.
  jpeg_mem_dest(&encoder, &bytes, &size);
  encoder.image_width = static_cast<JDIMENSION>(width);
  encoder.image_height = static_cast<JDIMENSION>(height);
  encoder.input_components = 3;
  encoder.in_color_space = JCS_RGB;
  jpeg_set_defaults(&encoder);
  if (progressive) jpeg_simple_progression(&encoder);
  jpeg_start_compress(&encoder, TRUE);
  std::vector<JSAMPLE> row(static_cast<std::size_t>(width) * 3);
  for (std::size_t i = 0; i < row.size(); i += 3) row[i] = 200;
  while (encoder.next_scanline < encoder.image_height) {
    JSAMPROW rows[] = {row.data()};
    jpeg_write_scanlines(&encoder, rows, 1);
  }
  jpeg_finish_compress(&encoder);
  const std::vector<std::uint8_t> result(bytes, bytes + size);
  jpeg_destroy_compress(&encoder);
  free(bytes);
  return result;
}

std::vector<std::uint8_t> png(int width, int height) {
  Bitmap bitmap(width, height, true, 0x80FF0000);
  bitmap.fill({0, 0, 1, 1}, 0xFF102030);
  return encodePng(bitmap);
}

TEST(PictureCodec, DecodesWhatIsWholeAndSmallEnough) {
  const auto picture = decodePicture(png(60, 40));
  ASSERT_TRUE(picture);
  EXPECT_EQ(picture->width(), 60);
  EXPECT_EQ(picture->pixel(0, 0), 0xFF102030);
  EXPECT_EQ(picture->pixel(30, 20), 0x80800000);  // multiplied by alpha

  const auto photo = decodePicture(jpeg(60, 40));
  ASSERT_TRUE(photo);
  EXPECT_EQ(photo->height(), 40);
  EXPECT_NEAR(photo->pixel(30, 20) >> 16 & 0xFF, 200, 3);
  EXPECT_EQ(photo->pixel(30, 20) >> 24, 255u);

  EXPECT_TRUE(decodePicture(png(60, 40), 60));
  EXPECT_FALSE(decodePicture(png(60, 40), 59));
  EXPECT_EQ(decodePicture(jpeg(60, 40), 60)->width(), 60);
  // A JPEG can be decoded at a fraction of its size: 60 becomes 30, then 15, which fits in 20. An
  // eighth of 60 is 7.5, rounded up to 8, still over the limit of 7 below.
  EXPECT_EQ(decodePicture(jpeg(60, 40), 20)->width(), 15);
  EXPECT_FALSE(decodePicture(jpeg(60, 40), 7));
}

// A few bytes can describe a picture that takes gigabytes, or minutes, to decode.
TEST(PictureCodec, RefusesWhatIsNoPhoto) {
  EXPECT_TRUE(decodePicture(jpeg(8000, 6000)));
  EXPECT_FALSE(decodePicture(jpeg(32000, 2000)));

  std::vector<std::uint8_t> photo = jpeg(60, 40, true);
  ASSERT_TRUE(decodePicture(photo));
  const std::uint8_t scanMark[] = {0xFF, 0xDA};
  // Inside compressed data 0xFF is followed by 0x00 or a restart mark, so the last FF DA really
  // starts a scan. The final two bytes are the end mark, and the copies go in front of it.
  const auto lastScan = std::find_end(photo.begin(), photo.end(), std::begin(scanMark), std::end(scanMark));
  const std::vector<std::uint8_t> scan(lastScan, photo.end() - 2);
  for (int i = 0; i < 1000; ++i) photo.insert(photo.end() - 2, scan.begin(), scan.end());
  EXPECT_FALSE(decodePicture(photo));
}

TEST(PictureCodec, RefusesBrokenBytes) {
  for (const auto& whole : {png(60, 40), jpeg(60, 40)}) {
    for (std::size_t size = 0; size + 2 < whole.size(); ++size) {
      const std::vector<std::uint8_t> part(whole.begin(), whole.begin() + static_cast<std::ptrdiff_t>(size));
      ASSERT_FALSE(decodePicture(part)) << size << " of " << whole.size();
    }
    // Flipped bytes may still make a picture, but never more than that.
    for (std::size_t i = 0; i < whole.size(); ++i) {
      auto damaged = whole;
      damaged[i] ^= 0xFF;
      decodePicture(damaged);
    }
  }
  const std::string page = "<html>Welcome to the hotel</html>";
  EXPECT_FALSE(decodePicture(std::vector<std::uint8_t>(page.begin(), page.end())));
}

TEST(Bitmap, CopiesAndFillsWithinItsEdges) {
  EXPECT_THROW(Bitmap(0, 5), std::invalid_argument);
  EXPECT_THROW(Bitmap(5, Bitmap::MaxSize + 1), std::invalid_argument);

  Bitmap target(10, 10, true, 0xFF0000FF), source(4, 4);
  source.fill({1, 1, 10, 10}, 0x80FF0000);
  EXPECT_EQ(source.visibleBounds(), (Rect{1, 1, 3, 3}));
  // Cutting the area to the source moves the target point along, so source (0, 0) lands on 3 + 5 =
  // 8. That pixel is clear and leaves the blue; source (1, 1) is half red and blends at (9, 9) to
  // red 0x80 and blue 0x7F.
  target.copy(source, {-5, -5, 100, 100}, {3, 3});
  EXPECT_EQ(target.pixel(8, 8), 0xFF0000FFu);
  EXPECT_EQ(target.pixel(9, 9), 0xFF80007Fu);
  target.copy(target, {0, 0, 10, 10}, {0, 0});
  // A fill replaces pixels instead of blending, or a clear colour would leave the blue in place.
  target.fill({-5, -5, 100, 100}, 0);
  EXPECT_TRUE(target.visibleBounds().empty());
}

}  // namespace

#include <png.h>

#include <algorithm>
#include <csetjmp>
#include <cstddef>
#include <cstdio>
#include <cstring>

// These need <cstddef> and <cstdio>, and this order.
#include <jpeglib.h>
// clang-format off
#include <jerror.h>
// clang-format on

#include "platform/display/Bitmap.h"

namespace {

using Bytes = std::span<const std::uint8_t>;

constexpr std::uint8_t PngSignature[] = {0x89, 'P', 'N', 'G', '\r', '\n', 0x1A, '\n'};
constexpr std::uint8_t JpegSignature[] = {0xFF, 0xD8, 0xFF};

bool beginsWith(Bytes bytes, Bytes signature) {
  return bytes.size() >= signature.size() && std::equal(signature.begin(), signature.end(), bytes.begin());
}

bool sizeAllowed(std::uint32_t width, std::uint32_t height, int maxSide) {
  const auto largest = static_cast<std::uint32_t>(maxSide);
  return width > 0 && height > 0 && width <= largest && height <= largest;
}

// The decoder stops after the last row; whether the file goes on to its end is seen from its chunks.
bool pngIsWhole(Bytes bytes) {
  constexpr std::size_t ChunkFrame = 12;  // length, kind, checksum
  std::size_t at = sizeof(PngSignature);
  while (bytes.size() - at >= ChunkFrame) {
    const std::uint8_t* const chunk = &bytes[at];
    const std::size_t length = static_cast<std::size_t>(chunk[0]) << 24 |
                               static_cast<std::size_t>(chunk[1]) << 16 |
                               static_cast<std::size_t>(chunk[2]) << 8 | chunk[3];
    if (bytes.size() - at - ChunkFrame < length) return false;
    if (std::memcmp(chunk + 4, "IEND", 4) == 0) return true;
    at += ChunkFrame + length;
  }
  return false;
}

void multiplyByAlpha(Bitmap& bitmap) {
  for (int y = 0; y < bitmap.height(); ++y) {
    for (std::uint32_t* pixel = bitmap.row(y); pixel != bitmap.row(y) + bitmap.width(); ++pixel) {
      const std::uint32_t alpha = *pixel >> 24;
      if (alpha == 255) continue;
      const auto channel = [&](int shift) { return ((*pixel >> shift & 0xFF) * alpha + 127) / 255 << shift; };
      *pixel = alpha << 24 | channel(16) | channel(8) | channel(0);
    }
  }
}

std::shared_ptr<Bitmap> decodePng(Bytes bytes, int maxSide) {
  if (!pngIsWhole(bytes)) return nullptr;
  png_image image{};
  image.version = PNG_IMAGE_VERSION;
  if (!png_image_begin_read_from_memory(&image, bytes.data(), bytes.size())) return nullptr;
  if (!sizeAllowed(image.width, image.height, maxSide)) {
    png_image_free(&image);
    return nullptr;
  }
  const bool transparent = image.format & PNG_FORMAT_FLAG_ALPHA;
  const auto bitmap =
      std::make_shared<Bitmap>(static_cast<int>(image.width), static_cast<int>(image.height), transparent);
  image.format = PNG_FORMAT_BGRA;
  if (!png_image_finish_read(&image, nullptr, bitmap->data(), 0, nullptr)) return nullptr;
  multiplyByAlpha(*bitmap);
  return bitmap;
}

// Errors leave libjpeg by a jump. Missing data is only a warning there and would give a half picture.
struct JpegErrors {
  jpeg_error_mgr manager;  // first: libjpeg's pointer to it is one to this
  std::jmp_buf leave;

  static void fail(j_common_ptr decoder) {
    std::longjmp(reinterpret_cast<JpegErrors*>(decoder->err)->leave, 1);
  }
  static void message(j_common_ptr decoder, int level) {
    const int code = decoder->err->msg_code;
    if (level < 0 && (code == JWRN_JPEG_EOF || code == JWRN_HIT_MARKER || code == JWRN_HUFF_BAD_CODE)) {
      fail(decoder);
    }
  }
};

constexpr unsigned SmallestPart = 8;  // of a photo's size

// Of a photo that is decoded at a part of its size: some formats keep all of it in memory, and go over it
// once for each scan. No player's picture needs more, though some phones' cameras make it.
constexpr std::uint64_t MostPixels = 50'000'000;
constexpr int MostScans = 100;

void limitScans(j_common_ptr decoder) {
  if (reinterpret_cast<j_decompress_ptr>(decoder)->input_scan_number > MostScans) JpegErrors::fail(decoder);
}

// Holds nothing that a jump could leave behind; `bitmap` belongs to the caller.
bool readJpeg(jpeg_decompress_struct& decoder, JpegErrors& errors, Bytes bytes, int maxSide,
              std::shared_ptr<Bitmap>& bitmap) {
  if (setjmp(errors.leave)) return false;
  jpeg_mem_src(&decoder, bytes.data(), bytes.size());
  jpeg_read_header(&decoder, TRUE);
  if (std::uint64_t{decoder.image_width} * decoder.image_height > MostPixels) return false;
  decoder.out_color_space = JCS_EXT_BGRA;
  jpeg_calc_output_dimensions(&decoder);
  while (!sizeAllowed(decoder.output_width, decoder.output_height, maxSide)) {
    if (decoder.scale_denom == SmallestPart) return false;
    decoder.scale_denom *= 2;
    jpeg_calc_output_dimensions(&decoder);
  }
  jpeg_start_decompress(&decoder);
  bitmap = std::make_shared<Bitmap>(static_cast<int>(decoder.output_width),
                                    static_cast<int>(decoder.output_height), false);
  while (decoder.output_scanline < decoder.output_height) {
    JSAMPROW row = reinterpret_cast<JSAMPROW>(bitmap->row(static_cast<int>(decoder.output_scanline)));
    jpeg_read_scanlines(&decoder, &row, 1);
  }
  jpeg_finish_decompress(&decoder);
  return true;
}

std::shared_ptr<Bitmap> decodeJpeg(Bytes bytes, int maxSide) {
  JpegErrors errors;
  jpeg_decompress_struct decoder;
  decoder.err = jpeg_std_error(&errors.manager);
  errors.manager.error_exit = JpegErrors::fail;
  errors.manager.emit_message = JpegErrors::message;
  jpeg_create_decompress(&decoder);
  jpeg_progress_mgr progress{};
  progress.progress_monitor = limitScans;
  decoder.progress = &progress;
  std::shared_ptr<Bitmap> bitmap;
  const bool whole = readJpeg(decoder, errors, bytes, maxSide, bitmap);
  jpeg_destroy_decompress(&decoder);
  return whole ? bitmap : nullptr;
}

}  // namespace

std::shared_ptr<Bitmap> decodePicture(std::span<const std::uint8_t> bytes, int maxSide) {
  const int largest = maxSide > 0 ? std::min(maxSide, Bitmap::MaxSize) : Bitmap::MaxSize;
  if (beginsWith(bytes, PngSignature)) return decodePng(bytes, largest);
  if (beginsWith(bytes, JpegSignature)) return decodeJpeg(bytes, largest);
  return nullptr;
}

std::vector<std::uint8_t> encodePng(const Bitmap& bitmap) {
  Bitmap plain = bitmap;  // PNG colours are not multiplied by alpha
  for (int y = 0; y < plain.height(); ++y) {
    for (std::uint32_t* pixel = plain.row(y); pixel != plain.row(y) + plain.width(); ++pixel) {
      const std::uint32_t alpha = *pixel >> 24;
      if (alpha == 0 || alpha == 255) continue;
      const auto channel = [&](int shift) {
        return std::min(255u, ((*pixel >> shift & 0xFF) * 255 + alpha / 2) / alpha) << shift;
      };
      *pixel = alpha << 24 | channel(16) | channel(8) | channel(0);
    }
  }
  png_image image{};
  image.version = PNG_IMAGE_VERSION;
  image.width = static_cast<png_uint_32>(plain.width());
  image.height = static_cast<png_uint_32>(plain.height());
  image.format = PNG_FORMAT_BGRA;
  png_alloc_size_t size = PNG_IMAGE_PNG_SIZE_MAX(image);
  std::vector<std::uint8_t> bytes(size);
  if (!png_image_write_to_memory(&image, bytes.data(), &size, 0, plain.data(), 0, nullptr)) return {};
  bytes.resize(size);
  return bytes;
}

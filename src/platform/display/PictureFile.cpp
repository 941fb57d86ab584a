/*
 * Encodes the picture in memory first, then writes it in one go; an empty encoding counts as a
 * failure, like a failed write.
 */
#include "platform/display/PictureFile.h"

#include <fstream>
#include <stdexcept>

#include "platform/display/Bitmap.h"

void writePng(const Bitmap& picture, const std::string& path) {
  const std::vector<std::uint8_t> bytes = encodePng(picture);
  std::ofstream file(path, std::ios::binary);
  file.write(reinterpret_cast<const char*>(bytes.data()), static_cast<std::streamsize>(bytes.size()));
  if (bytes.empty() || !file.flush()) throw std::runtime_error(path + " can't be written");
}

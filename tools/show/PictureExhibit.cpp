/*
 * Decodes a picture file once, when it is opened, and from then on draws that bitmap scaled to
 * whatever size is asked for. A file that can't be decoded gives null instead of an exhibit.
 */
#include "PictureExhibit.h"

#include <fstream>
#include <iterator>
#include <utility>

namespace {

class PictureExhibit : public Exhibit {
 public:
  PictureExhibit(std::string file, std::shared_ptr<Bitmap> picture)
      : _file(std::move(file)), _picture(std::move(picture)) {}

  Rect area() const override {
    return {0, 0, static_cast<double>(_picture->width()), static_cast<double>(_picture->height())};
  }
  void draw(Bitmap& target, double pixelsPerUnit) override {
    target.draw(*_picture, Matrix::scaling(pixelsPerUnit, pixelsPerUnit));
  }
  std::vector<std::string> files() const override { return {_file}; }

 private:
  std::string _file;
  std::shared_ptr<Bitmap> _picture;
};

}  // namespace

std::unique_ptr<Exhibit> openPicture(const std::string& file) {
  std::ifstream in(file, std::ios::binary);
  // An unreadable file is no error here: the stream yields nothing and decodePicture gets an empty
  // vector.
  const std::vector<std::uint8_t> bytes{std::istreambuf_iterator<char>(in), {}};
  auto picture = decodePicture(bytes);
  return picture ? std::make_unique<PictureExhibit>(file, std::move(picture)) : nullptr;
}

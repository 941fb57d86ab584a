/*
 * Shows a particle file as a burst and then a second start, in the middle of the area.
 * openParticles reads the text and the name of the picture; the constructor opens that picture as
 * an exhibit and draws it once. build() makes the emitter from both, and enterFrame() starts it
 * again by the number of the frame.
 */
#include "ParticleExhibit.h"

#include <fstream>
#include <iterator>
#include <stdexcept>

#include "SceneExhibit.h"
#include "platform/data/Xml.h"
#include "renderer/elements/VortElementContainer.h"
#include "renderer/elements/VortEmitter.h"
#include "renderer/texture/BitmapTextureSource.h"
#include "renderer/texture/VortTextureAtlas.h"

namespace {

constexpr double BurstSeconds = 0.3;
constexpr double ParticlePixelsPerUnit = 2;  // of the picture

class ParticleExhibit : public SceneExhibit {
 public:
  ParticleExhibit(const std::string& file, const std::string& text, const std::string& picture)
      : _file(file), _config(text), _pictureSource(openExhibit(picture)) {
    _picture = drawExhibit(*_pictureSource, ParticlePixelsPerUnit);
  }

  int frameCount() const override { return 3 * framesOfLife(); }
  std::vector<std::string> files() const override {
    auto files = _pictureSource->files();
    files.push_back(_file);
    return files;
  }

 protected:
  void build(VortElementContainer& screen) override {
    const auto sheet = make<VortTextureAtlas>(make<BitmapTextureSource>(_picture, ParticlePixelsPerUnit));
    // The texture is set on a clone, so _config stays as it was read and build() can start from it
    // again.
    const auto config = _config.clone();
    config->mDefaultTexture = sheet->addWhole();
    _emitter = screen.addChild(make<VortEmitter>(config));
    _emitter->setX(area().width / 2);
    _emitter->setY(area().height / 2);
    _emitter->start(BurstSeconds, false);
  }
  void enterFrame(int frame) override {
    // By this frame the last particle of the burst has died, so the two starts don't mix. The
    // second has the other two thirds of the frames.
    if (frame == framesOfLife()) _emitter->start();
  }

 private:
  // Of a burst, from the first birth to the last death.
  int framesOfLife() const {
    // The longest life is the lifespan plus its variance. With 1 s and 0.21 s, 60 * 1.51 = 90.6 is
    // cut to 90, and the added 1 makes 91 frames, so the fraction is covered; frameCount() is then
    // 273.
    return static_cast<int>(60 * (BurstSeconds + _config.mLifespan + _config.mLifespanVariance)) + 1;
  }

  std::string _file;
  VortEmitterConfig _config;
  // Kept after the drawing because files() asks it which files the picture comes from.
  std::unique_ptr<Exhibit> _pictureSource;
  std::shared_ptr<Bitmap> _picture;
  std::shared_ptr<VortEmitter> _emitter;
};

}  // namespace

std::unique_ptr<Exhibit> openParticles(const std::string& file) {
  if (!file.ends_with(".pex")) return nullptr;
  std::ifstream in(file, std::ios::binary);
  const std::string text{std::istreambuf_iterator<char>(in), {}};
  const auto document = parseXml(text);
  if (!document) throw std::runtime_error(file + " can't be read");
  const XmlNode picture = document->document_element().child("texture");
  // Without a texture element or its name, pugixml's empty handles lead to the default, ember. A
  // picture that can't be found throws from the constructor.
  return std::make_unique<ParticleExhibit>(file, text, picture.attribute("name").as_string("ember"));
}

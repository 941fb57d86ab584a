#include "game/screens/wheel/WheelArt.h"

#include <vector>

#include "game/core/shell/KestrinTarvo.h"
#include "game/kit/assets/Textures.h"
#include "renderer/elements/VortMovie.h"
#include "renderer/elements/VortStage.h"
#include "renderer/elements/VortTextRendered.h"
#include "renderer/texture/VortTextureAtlas.h"

void WheelArt::load(const Callback<>& onReady) {
  constexpr int Pictures = 5;
  const Callback<> uploaded([missing = Pictures, onReady]() mutable {
    if (--missing == 0) onReady();
  });
  const auto upload = [uploaded](VortTextureAtlas& atlas) { atlas.bind(*KestrinTarvo::GameStage, uploaded); };
  const auto sheet = [&](const char* file, int width, int height, double density) {
    return Textures::addAtlasFromFile(file, width, height, {.pixelDensity = density, .onDescribed = upload});
  };
  Textures::SpinWheel1 = sheet("textures/SpinWheel1.png", 1408, 1536, 2);
  Textures::SpinWheel2 = sheet("textures/SpinWheel2.png", 2304, 2048, 2);
  Textures::SpinChars = sheet("textures/SpinChars.png", 4096, 2432, 1.5);
  Textures::Underground = Textures::addBackgroundTexture("textures/underground.png", 2562, 1152);
  Textures::UndergroundTransition = Textures::addBackgroundTexture("textures/transition.png", 1708, 768);
  upload(Textures::Underground->Atlas);
  upload(Textures::UndergroundTransition->Atlas);
}

void WheelArt::release() {
  for (auto* const sheet : {&Textures::SpinWheel1, &Textures::SpinWheel2, &Textures::SpinChars}) {
    if (*sheet) (*sheet)->dispose();
    sheet->reset();
  }
  Textures::Underground = Textures::UndergroundTransition = nullptr;
}

std::shared_ptr<VortTexture> WheelArt::picture(std::string_view name) {
  return Textures::SpinWheel2->getTexture(name);
}

std::shared_ptr<VortImage> WheelArt::addCentered(VortElementContainer& parent, std::string_view name,
                                                 Point place) {
  const auto image = parent.addImage(picture(name), place.x, place.y);
  image->center();
  return image;
}

std::shared_ptr<VortTextRendered> WheelArt::addLabel(VortElementContainer& parent, std::string_view text,
                                                     TextFormat format, int width, Point place,
                                                     double rotation) {
  constexpr double HeightPerSize = 1.6;
  format.align = TextAlign::Center;
  const auto height = static_cast<int>(format.size.value() * HeightPerSize);
  const auto label = parent.addChild(make<VortTextRendered>(width, height, text, format));
  label->center();
  label->setX(place.x);
  label->setY(place.y);
  label->setRotation(rotation);
  return label;
}

std::shared_ptr<VortMovie> WheelArt::movie(const std::string& character, int first, int last, Plays plays) {
  constexpr double ANIMATION_FRAME_RATE = 30;
  std::vector<std::shared_ptr<VortTexture>> frames;
  for (int frame = first; frame <= last; ++frame)
    frames.push_back(
        Textures::SpinChars->getTexture(character + (frame < 10 ? "0" : "") + std::to_string(frame)));
  return make<VortMovie>(
      std::make_shared<VortMovieDef>(frames, ANIMATION_FRAME_RATE, plays == Plays::Looping));
}

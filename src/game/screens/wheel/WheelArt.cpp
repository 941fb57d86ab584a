/*
 * Loads the wheel's large pictures one after another, and makes images, labels and movies from
 * them. `load` binds the two backgrounds first and then walks the table of sheets, each step
 * started by the callback of the one before; `release` walks the same table. The helpers that
 * fetch pictures read the sheets without a check, so they may be used only between the two.
 */
#include "game/screens/wheel/WheelArt.h"

#include <utility>
#include <vector>

#include "game/core/shell/KestrinTarvo.h"
#include "game/kit/assets/Textures.h"
#include "renderer/elements/VortMovie.h"
#include "renderer/elements/VortStage.h"
#include "renderer/elements/VortTextRendered.h"
#include "renderer/texture/VortTextureAtlas.h"

namespace {

Textures::Atlas zephrineSheet, zephrineGaleSheet;

// Holds the address of each atlas pointer, not the atlas, so that loading can fill the pointer and
// releasing can empty it.
constexpr struct {
  Textures::Atlas* atlas;
  const char* file;
  int width, height;
  double pixelDensity;
} WheelSheets[] = {
    {&Textures::SpinWheel1, "textures/SpinWheel1.png", 1408, 1920, 2},
    {&Textures::SpinWheel2, "textures/SpinWheel2.png", 2048, 2048, 2},
    {&Textures::SpinChars, "textures/SpinChars.png", 2048, 1280, 1.5},
    {&zephrineSheet, "textures/SpinZephrine.png", 1920, 1536, 1.25},
    {&zephrineGaleSheet, "textures/SpinZephrineGale.png", 1664, 1440, 1.25},
};

// One upload is all that a frame can take, so each picture is read only when the one before has arrived.
void loadWheelSheets(std::size_t first, const Callback<>& onReady) {
  // `first` is the sheet to load now. Its description triggers the upload, and the finished upload
  // calls this again with the next index; past the last sheet, onReady ends the chain.
  if (first == std::size(WheelSheets)) return onReady();
  const auto upload = [first, onReady](VortTextureAtlas& atlas) {
    atlas.bind(*KestrinTarvo::GameStage, [first, onReady] { loadWheelSheets(first + 1, onReady); });
  };
  const auto& sheet = WheelSheets[first];
  *sheet.atlas = Textures::addAtlasFromFile(sheet.file, sheet.width, sheet.height,
                                            {.pixelDensity = sheet.pixelDensity, .onDescribed = upload});
}

}  // namespace

void WheelArt::load(const Callback<>& onReady) {
  Textures::Underground = Textures::addBackgroundTexture("textures/underground.png", 2562, 1152);
  Textures::UndergroundTransition = Textures::addBackgroundTexture("textures/transition.png", 1708, 768);
  Textures::Underground->Atlas.bind(*KestrinTarvo::GameStage, [onReady] {
    Textures::UndergroundTransition->Atlas.bind(*KestrinTarvo::GameStage,
                                                [onReady] { loadWheelSheets(0, onReady); });
  });
}

void WheelArt::release() {
  for (const auto& sheet : WheelSheets) {
    // The pointer is emptied before the atlas is disposed of, so nobody finds a dead sheet through
    // it. Sheets that are not loaded are skipped, and a second release finds nothing to dispose
    // of.
    if (const auto atlas = std::exchange(*sheet.atlas, nullptr)) atlas->dispose();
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
  // The height follows from the font size, which the caller must have set: 24 gives 38.4, cut to
  // 38.
  const auto height = static_cast<int>(format.size.value() * HeightPerSize);
  const auto label = parent.addChild(make<VortTextRendered>(width, height, text, format));
  label->center();
  label->setX(place.x);
  label->setY(place.y);
  label->setRotation(rotation);
  return label;
}

std::shared_ptr<VortTexture> WheelArt::characterPicture(const std::string& name) {
  if (name.starts_with("Darezo")) return Textures::SpinChars->getTexture(name);
  // Compares text, not numbers, which works because the frame numbers have two digits:
  // "Zephrine09" sorts before "Zephrine15" and "Zephrine26" after "Zephrine25".
  const bool isInGale = name >= "Zephrine15" && name <= "Zephrine25";
  return (isInGale ? zephrineGaleSheet : zephrineSheet)->getTexture(name);
}

std::shared_ptr<VortMovie> WheelArt::movie(const std::string& character, int first, int last, Plays plays) {
  constexpr double ANIMATION_FRAME_RATE = 30;
  std::vector<std::shared_ptr<VortTexture>> frames;
  // Both ends are included, and frames below 10 get the leading zero that the names carry: 7
  // becomes "07". Fifteen frames play for half a second.
  for (int frame = first; frame <= last; ++frame)
    frames.push_back(characterPicture(character + (frame < 10 ? "0" : "") + std::to_string(frame)));
  return make<VortMovie>(
      std::make_shared<VortMovieDef>(frames, ANIMATION_FRAME_RATE, plays == Plays::Looping));
}

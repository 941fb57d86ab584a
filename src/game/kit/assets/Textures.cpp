/*
 * Fills the catalogue of textures: init makes the single picture for the sky, createGameTextures
 * the sheets. addAtlasFromFile hands out a sheet at once and asks for its description, and
 * describe fills in the pictures when the text arrives. LoadCount ties the requests together: it
 * goes up before each one and down in describe, and whoever finds it at 0 reports completion. Work
 * that needs named pictures, such as slicing or building movies, therefore waits in a sheet's
 * onDescribed.
 */
#include "game/kit/assets/Textures.h"

#include <algorithm>
#include <cmath>
#include <utility>
#include <vector>

#include "game/core/player/PremiumItems.h"
#include "game/core/shell/DevicePlatform.h"
#include "game/kit/assets/GameAssets.h"
#include "platform/core/Platform.h"
#include "platform/data/Json.h"
#include "platform/display/Clip.h"
#include "platform/display/Display.h"
#include "platform/display/Shape.h"
#include "platform/display/SymbolLibrary.h"
#include "renderer/MovieLibrary.h"
#include "renderer/VortMovieDef.h"
#include "renderer/VortUtils.h"
#include "renderer/texture/FileTextureSource.h"
#include "renderer/texture/VortTextureAtlas.h"

namespace {

const std::vector<std::string> StorePieces = {"inst_storeMessage",
                                              "inst_recess_iPad",
                                              "inst_recess_iPhone",
                                              "inst_CardSaleBanner",
                                              "inst_plus",
                                              "inst_countBadge",
                                              "inst_storeTutorialPlank",
                                              "inst_CloseBtn",
                                              "inst_saleBanner",
                                              "inst_DialogLock",
                                              "inst_DialogLockBlue",
                                              "inst_LockOverlay",
                                              "inst_blueLockOverlay",
                                              "inst_cardOverlay",
                                              "inst_cardBase",
                                              "inst_FreeCardSlotFront",
                                              "inst_FreeCardSlotBack",
                                              "ITEM_FLIPSIDE_INFO_GRAPHIC",
                                              "inst_bundle",
                                              "inst_bundle_one_time"};
constexpr int StoreSheetSize = 1024;

// Pictures of the frames, each shown for a number of frames.
using Frames = std::vector<std::pair<const char*, int>>;
const Frames FlameBallFrames = {{"BallFlame1", 1}, {"BallFlame2", 1}, {"BallFlame3", 1}, {"BallFlame4", 1}};
const Frames WormCrawlFrames = {{"WormCrawl1", 1}, {"WormCrawl2", 1}, {"WormCrawl3", 1}};
// 26 frames in all, which makes 0.87 seconds at the 30 a second set in makeMovieDefs.
const Frames BirdDropFrames = {{"pelican0001", 3}, {"pelican0002", 2}, {"pelican0003", 2}, {"pelican0004", 2},
                               {"pelican0005", 2}, {"pelican0006", 2}, {"pelican0007", 2}, {"pelican0008", 3},
                               {"pelican0009", 4}, {"pelican0010", 2}, {"pelican0011", 2}};
// Layered movies of the skyball card.
constexpr const char* MovieLibraries[] = {"data/movies/Skyball1Movie.json", "data/movies/Skyball2Movie.json",
                                          "data/movies/Skyball3Movie.json"};

// A name that the sheet lacks is passed over, as happens when its description couldn't be read.
void reflect(VortTextureAtlas& atlas, const char* name) {
  if (const auto texture = atlas.getTexture(name)) texture->Reflect = true;
}

void slice(VortTextureAtlas& atlas, const char* name, const Rect& middle) {
  if (atlas.getTexture(name)) atlas.sliceTexture(name, middle);
}

// A picture with a count is entered that many times in a row, so the movie itself needs no
// durations: {"pelican0001", 3} fills the first three frames with the same texture.
Textures::Movie makeMovie(VortTextureAtlas& atlas, const Frames& frames, int framesPerSecond, bool repeats) {
  std::vector<Textures::Texture> textures;
  for (const auto& [name, count] : frames) {
    textures.insert(textures.end(), static_cast<std::size_t>(count), atlas.getTexture(name));
  }
  return std::make_shared<VortMovieDef>(textures, framesPerSecond, repeats);
}

// Runs as onDescribed of the Powerups sheet, because the frames can't be looked up by name before
// that. The layered movies are read by requests of their own, which LoadCount leaves out.
void makeMovieDefs(VortTextureAtlas& atlas) {
  Textures::FlameBall = makeMovie(atlas, FlameBallFrames, 15, true);
  Textures::WormCrawl = makeMovie(atlas, WormCrawlFrames, 15, true);
  Textures::BirdDrop = makeMovie(atlas, BirdDropFrames, 30, false);
  for (const char* file : MovieLibraries) {
    GameAssets::getTextAsset(file, [](const std::string* text) {
      // A file that is missing or can't be parsed adds no library.
      const auto library = text ? parseJson(*text) : std::nullopt;
      if (library) MovieLibrary::add(*library, Textures::Powerups);
    });
  }
}

// The count is tested only after onDescribed, so the cuts and movies of the last sheet are made
// before OnComplete hears of it, and a sheet requested by onDescribed is waited for too.
void describe(VortTextureAtlas& atlas, const std::string* description, const Textures::FileOptions& options) {
  --Textures::LoadCount;
  if (description) {
    atlas.addTextureData(*description, options.scale);
  } else {
    atlas.addWhole();
  }
  options.onDescribed(atlas);
  // Taken out before the call, so it runs once and may itself set a new OnComplete.
  if (Textures::LoadCount == 0) std::exchange(Textures::OnComplete, nullptr)();
}

// Leaves options.scale alone: addAtlasFromFile has already applied it to the sizes it passes.
std::shared_ptr<FileTextureSource> fileSource(const std::string& image, int width, int height,
                                              const Textures::FileOptions& options) {
  return make<FileTextureSource>(GameAssets::assetFilenameToURL(image), width, height, options.transparent,
                                 options.pixelDensity, options.compressed);
}

}  // namespace

void Textures::init() {
  MovieLibrary::fileUrl = GameAssets::assetFilenameToURL;
  Sky = addTextureFromFile("textures/sky.png", 8, 1536,
                           {.transparent = false, .pixelDensity = VortUtils::ScreenPixelDensity});
}

void Textures::createGameTextures(const Callback<>& onComplete) {
  const auto square = make<Shape>();
  square->rectangle({0, 0, 32, 32}, {.color = 0xFFFFFF});
  SquareMask = VortUtils::displayObjectToTexture(square, VortUtils::ScreenPixelDensity);

  // More pixels per unit make smaller cards: at an adjustment of 1.25 the density is 2.5, and 2048
  // pixels span 819.2 units instead of 1024. Fronts and backs share the value so that they keep
  // matching.
  const double cardDensity = 2 * DevicePlatform::current().cardPDAdjust();
  Cards = addAtlasFromFile("textures/PCCards.png", 2048, 2048, {.pixelDensity = cardDensity});
  Cardbacks = addAtlasFromFile("textures/cardbacks.png", 512, 1024, {.pixelDensity = cardDensity});
  // The cuts are handed over as onDescribed, since the pictures they name exist only once the
  // description has been read.
  const auto cutInGame = [](VortTextureAtlas& atlas) {
    reflect(atlas, "challenge_gradBar");
    slice(atlas, "challenge_shade", {0, 16, 278, 100});
  };
  const auto cutMap = [](VortTextureAtlas& atlas) { reflect(atlas, "panel_left"); };
  const auto cutSign = [](VortTextureAtlas& atlas) { slice(atlas, "sign", {300, 0, 40, 1200}); };
  MiscGame =
      addAtlasFromFile("textures/MiscInGame.png", 2048, 978, {.pixelDensity = 2, .onDescribed = cutInGame});
  Megas = addAtlasFromFile("textures/Megas.png", 1959, 325, {});
  Map = addAtlasFromFile("textures/Map.png", 820, 2032, {.pixelDensity = 2, .onDescribed = cutMap});
  CampaignSign =
      addAtlasFromFile("textures/campaignSign.png", 1024, 2048, {.pixelDensity = 2, .onDescribed = cutSign});
  Powerups =
      addAtlasFromFile("textures/Powerups.png", 1999, 940, {.pixelDensity = 2, .onDescribed = makeMovieDefs});

  // Built here from an authored symbol, not from a file, so LoadCount isn't involved. StorePieces
  // names the instances to take, and the same names look them up in Store.
  const auto store = Platform::the().symbols->create("link_LowerStore");
  store->stopAll();
  Store = VortUtils::buildTextureAtlas(store, StorePieces, StoreSheetSize, StoreSheetSize);
  // Requests may be answered while they are being made. If all were, no describe is left to call
  // OnComplete, so the caller is told directly.
  if (LoadCount == 0) return onComplete();
  OnComplete = onComplete;
}

Textures::Atlas Textures::addAtlasFromFile(const std::string& image, int width, int height,
                                           const FileOptions& options) {
  // Rounded down: at a scale of 0.5, 1959 by 325 becomes 979 by 162. describe passes the same
  // scale on for the places within the sheet.
  const auto scaled = [&](int side) { return static_cast<int>(std::floor(side * options.scale)); };
  const auto atlas = make<VortTextureAtlas>(fileSource(image, scaled(width), scaled(height), options));
  const std::size_t dot = image.rfind('.');
  // Without an ending there is no description to ask for: the sheet stays uncounted and
  // onDescribed doesn't run.
  if (dot == std::string::npos) return atlas;
  // Counted before asking, because an answer within the call would otherwise take the count below
  // 0.
  ++LoadCount;
  // "textures/Map.png" asks for "textures/Map.xml". The callback holds the sheet and a copy of the
  // options, as callers pass temporaries that are gone when a late answer comes.
  GameAssets::getTextAsset(image.substr(0, dot) + ".xml", [atlas, options](const std::string* description) {
    describe(*atlas, description, options);
  });
  return atlas;
}

// Makes a sheet of its own for the one picture. It isn't counted in LoadCount, so nobody waits for
// it.
Textures::Texture Textures::addTextureFromFile(const std::string& image, int width, int height,
                                               const FileOptions& options) {
  return make<VortTextureAtlas>(fileSource(image, width, height, options))->addWhole();
}

// Example: a picture of 1024 by 512 on a display of 1024 by 768 gets the larger ratio, 768 / 512 =
// 1.5. Of its width 1024 / 1.5, rounded up to 683 pixels, is seen, starting at 170, and the whole
// height of 512.
Textures::Texture Textures::addBackgroundTexture(const std::string& image, int width, int height,
                                                 bool compressed) {
  const double stageWidth = Platform::the().display->width(), stageHeight = Platform::the().display->height();
  const double scale = std::max(stageHeight / height, stageWidth / width);  // covers the whole display
  // Dividing the density by the scale enlarges the picture: with 1.5 times fewer pixels per unit
  // it takes up 1.5 times as many units.
  const auto source = fileSource(image, width, height,
                                 {.transparent = false,
                                  .pixelDensity = VortUtils::ScreenPixelDensity / scale,
                                  .compressed = compressed});
  // Rounded up so that a fraction of a pixel leaves no bare edge.
  const double seenWidth = std::ceil(stageWidth / scale), seenHeight = std::ceil(stageHeight / scale);
  return make<VortTextureAtlas>(source)->addTexture("default", static_cast<int>(width / 2.0 - seenWidth / 2),
                                                    static_cast<int>(height / 2.0 - seenHeight / 2),
                                                    static_cast<int>(seenWidth),
                                                    static_cast<int>(seenHeight));
}

// Item 7 gives "powerupCard7"; the one exception has its picture under another name. Cards must
// have been set by createGameTextures, and has the pictures only once its description is read.
Textures::Texture Textures::getPremiumItemIconLargeTexture(int itemId) {
  return Cards->getTexture(itemId == PremiumItems::ITEMID_GREATSHOT ? "card_chance"
                                                                    : "powerupCard" + std::to_string(itemId));
}

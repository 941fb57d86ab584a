#include "game/kit/assets/CardImages.h"

#include <algorithm>
#include <cstdio>
#include <string>

#include "game/core/player/PremiumItems.h"
#include "game/core/settings/Settings.h"
#include "game/kit/assets/Textures.h"
#include "renderer/VortUtils.h"
#include "renderer/texture/BitmapTextureSource.h"
#include "renderer/texture/VortTextureAtlas.h"

namespace {

constexpr int PlayingCards = 52;
constexpr const char* CritterCards[] = {"card_skyball",     "card_worm", "card_bomb", "card_chance",
                                        "card_luckyBounce", "card_fire", "card_bird"};

std::shared_ptr<Bitmap>& cardbackSheet() {
  static std::shared_ptr<Bitmap> sheet;
  return sheet;
}

std::string faceName(int cardId) {
  if (cardId <= PlayingCards) {
    char name[16];
    std::snprintf(name, sizeof name, "card%04d", cardId);
    return name;
  }
  const auto critter = static_cast<std::size_t>(cardId - PlayingCards - 1);
  if (critter < std::size(CritterCards)) return CritterCards[critter];
  return "powerupCard" + std::to_string(PremiumItems::ITEMID_JOKER);
}

// The design that the player has chosen; the first one when that is gone.
std::shared_ptr<VortTexture> chosenDesign() {
  const int designs = Textures::Cardbacks->numTextures();
  if (Settings::CardBack < 0 || Settings::CardBack >= designs) Settings::CardBack = 0;
  return designs > 0 ? Textures::Cardbacks->textureAt(Settings::CardBack) : nullptr;
}

void showDesign(const Bitmap& pixels) {
  if (pixels.visibleBounds().empty()) return;  // they can't be read: the former design stays
  VortTextureAtlas& atlas = CardImages::CardBackTexture->Atlas;
  const auto& source = static_cast<const BitmapTextureSource&>(*atlas.textureSource());
  source.bitmap()->fill({0, 0, static_cast<double>(source.width()), static_cast<double>(source.height())}, 0);
  atlas.setImage(CardImages::CardBackTexture->Name, pixels);
  atlas.refreshBinding();
}

}  // namespace

void CardImages::init() {
  for (int id = 1; id <= CardCount; ++id) {
    CardTextures[static_cast<std::size_t>(id)] = Textures::Cards->getTexture(faceName(id));
  }
  HorseshoeTexture = Textures::MiscGame->getTexture("silver_horseshoe");

  const auto design = chosenDesign();
  if (!design) return;
  const auto picture =
      std::make_shared<Bitmap>(static_cast<int>(design->PixelWidth), static_cast<int>(design->PixelHeight));
  const double density =
      std::min(Textures::Cardbacks->textureSource()->pixelDensity(), VortUtils::drawingDensity());
  CardBackTexture = make<VortTextureAtlas>(make<BitmapTextureSource>(picture, density))->addWhole();
  updateCardback();
}

void CardImages::updateCardback() {
  if (!CardBackTexture) return;
  if (const auto design = chosenDesign()) {
    design->getBitmapData([](std::shared_ptr<Bitmap> pixels) { showDesign(*pixels); });
  }
}

std::vector<CardImages::Texture> CardImages::getCardbackTextures() {
  std::vector<Texture> designs;
  for (int i = 0; i < Textures::Cardbacks->numTextures(); ++i)
    designs.push_back(Textures::Cardbacks->textureAt(i));
  return designs;
}

void CardImages::loadCardbackData(const Callback<>& onLoaded) {
  Textures::Cardbacks->textureSource()->getBitmapData([onLoaded](std::shared_ptr<Bitmap> sheet) {
    cardbackSheet() = std::move(sheet);
    onLoaded();
  });
}

std::shared_ptr<Bitmap> CardImages::getCardbackPicture(const VortTexture& design) {
  if (!cardbackSheet()) return nullptr;
  const auto picture =
      std::make_shared<Bitmap>(static_cast<int>(design.PixelWidth), static_cast<int>(design.PixelHeight));
  picture->copy(*cardbackSheet(), {design.PixelX, design.PixelY, design.PixelWidth, design.PixelHeight},
                {0, 0});
  return picture;
}

void CardImages::disposeCardbackData() {
  cardbackSheet().reset();
}

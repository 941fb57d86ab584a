/*
 * Fills the table of card faces from the game's sheets and keeps one drawable texture for the back
 * of the cards. init() makes both and has to run first; updateCardback() then asks for the pixels
 * of the chosen design, and showDesign() paints them into that same texture, so no card has to be
 * given a new one. The sheet used for choosing a back is separate: it is held from
 * loadCardbackData() to disposeCardbackData().
 */
#include "game/kit/assets/CardImages.h"

#include <algorithm>
#include <cstdio>
#include <string>

#include "game/core/settings/CritterKind.h"
#include "game/core/settings/Settings.h"
#include "game/kit/assets/Textures.h"
#include "renderer/VortUtils.h"
#include "renderer/texture/BitmapTextureSource.h"
#include "renderer/texture/VortTextureAtlas.h"

namespace {

constexpr int PlayingCards = 52;

// Card ids are places in the table of faces.
static_assert(std::ranges::none_of(AllCritters, [](const CritterTraits& critter) {
  // A kind of 0 would fall on the place of the last playing card, one above the count would lie
  // past the end of the table.
  return valueOf(critter.kind) < 1 || valueOf(critter.kind) > std::ssize(AllCritters);
}));

std::shared_ptr<Bitmap>& cardbackSheet() {
  static std::shared_ptr<Bitmap> sheet;
  return sheet;
}

// The design that the player has chosen; the first one when that is gone.
std::shared_ptr<VortTexture> chosenDesign() {
  const int designs = Textures::Cardbacks->numTextures();
  // The correction is written back to the setting. With no designs at all it ends at 0 too, and
  // the result is null.
  if (Settings::CardBack < 0 || Settings::CardBack >= designs) Settings::CardBack = 0;
  return designs > 0 ? Textures::Cardbacks->textureAt(Settings::CardBack) : nullptr;
}

void showDesign(const Bitmap& pixels) {
  if (pixels.visibleBounds().empty()) return;  // they can't be read: the former design stays
  VortTextureAtlas& atlas = CardImages::CardBackTexture->Atlas;
  const auto& source = static_cast<const BitmapTextureSource&>(*atlas.textureSource());
  // Cleared as a whole first: a design smaller than the former one would leave that one's edge
  // standing.
  source.bitmap()->fill({0, 0, static_cast<double>(source.width()), static_cast<double>(source.height())}, 0);
  atlas.setImage(CardImages::CardBackTexture->Name, pixels);
  atlas.refreshBinding();
}

}  // namespace

std::vector<CardImages::Texture> CardImages::CardTextures(1 + PlayingCards + AllCritters.size());

void CardImages::init() {
  for (std::size_t id = 1; id <= PlayingCards; ++id) {
    char name[16];
    std::snprintf(name, sizeof name, "card%04zu", id);
    CardTextures[id] = Textures::Cards->getTexture(name);
  }
  for (const CritterTraits& critter : AllCritters) {
    // Kinds start at 1, so the first critter card gets 53, as cardId(5, 1) does: 4 * 13 + 1.
    const int id = PlayingCards + valueOf(critter.kind);
    CardTextures[static_cast<std::size_t>(id)] = Textures::Cards->getTexture(critter.face);
  }
  HorseshoeTexture = Textures::MiscGame->getTexture("silver_horseshoe");

  const auto design = chosenDesign();
  if (!design) return;
  const auto picture =
      std::make_shared<Bitmap>(static_cast<int>(design->PixelWidth), static_cast<int>(design->PixelHeight));
  const double density =
      std::min(Textures::Cardbacks->textureSource()->pixelDensity(), VortUtils::drawingDensity());
  // Has to exist before updateCardback(), which returns at once without it.
  CardBackTexture = make<VortTextureAtlas>(make<BitmapTextureSource>(picture, density))->addWhole();
  updateCardback();
}

CardImages::Texture CardImages::face(int suit, int value) {
  const int id = cardId(suit, value);
  // Keeps impossible cards from reading outside the table: suit 0 with value 5 gives -8.
  return id > 0 && id < std::ssize(CardTextures) ? CardTextures[static_cast<std::size_t>(id)] : nullptr;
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
    // Stored before onLoaded runs, so that getCardbackPicture() already works inside it.
    cardbackSheet() = std::move(sheet);
    onLoaded();
  });
}

std::shared_ptr<Bitmap> CardImages::getCardbackPicture(const VortTexture& design) {
  if (!cardbackSheet()) return nullptr;
  // A bitmap of its own, which stays valid after disposeCardbackData().
  const auto picture =
      std::make_shared<Bitmap>(static_cast<int>(design.PixelWidth), static_cast<int>(design.PixelHeight));
  picture->copy(*cardbackSheet(), {design.PixelX, design.PixelY, design.PixelWidth, design.PixelHeight},
                {0, 0});
  return picture;
}

void CardImages::disposeCardbackData() {
  cardbackSheet().reset();
}

// How a card looks.

#include <string>

#include "game/core/settings/CritterKind.h"
#include "game/core/settings/HazardKind.h"
#include "game/hole/HoleTime.h"
#include "game/hole/board/GameCard.h"
#include "game/hole/cards/PlayBoard.h"
#include "game/kit/assets/CardImages.h"
#include "game/kit/assets/TextStyles.h"
#include "game/kit/assets/Textures.h"
#include "renderer/elements/VortImage.h"
#include "renderer/elements/VortTextRendered.h"
#include "renderer/texture/VortTexture.h"
#include "renderer/texture/VortTextureAtlas.h"

namespace {

using Texture = std::shared_ptr<VortTexture>;

// Null while the atlas is not there; users of the result leave out that part of the picture.
Texture cardsTexture(const char* name) {
  return Textures::Cards ? Textures::Cards->getTexture(name) : nullptr;
}

}  // namespace

// The kind of what locks the card: water or the wedge.
HazardKind GameCard::lockKind() const {
  // The first lock in the list decides the look, however many there are. The kind is `NONE` if the
  // card is unlocked or that lock no longer exists.
  const auto lock = isLocked() ? LockedByHazards->front().lock() : nullptr;
  return lock ? lock->HazardType : HazardKind::NONE;
}

// The first match wins, so the order is the rule: the wedge's own picture, then a lock, the sand
// trap, the horseshoe, the back and finally the face. A face-down horseshoe card locked by water
// therefore shows water. A face-up powerup skips the lock and horseshoe pictures and keeps its
// blank card, on which its icon is laid.
Texture GameCard::baseTexture(HazardKind lockKind) const {
  const bool showsBack = Suit == SUIT_NONE || Facedown;
  if (HazardType == HazardKind::SANDWEDGE) return cardsTexture(traitsOf(HazardType).picture);
  if (lockKind == HazardKind::WATER && (showsBack || Suit != SUIT_POWERUP))
    return cardsTexture("WaterCard_back");
  if (lockKind == HazardKind::SANDWEDGE && (showsBack || Suit != SUIT_POWERUP))
    return cardsTexture("SandCard");
  if (showsBack && IsSandTrap) return cardsTexture("SandCard");
  if (_horseshoe && (showsBack || Suit != SUIT_POWERUP)) return CardImages::HorseshoeTexture;
  if (showsBack) return CardImages::CardBackTexture;
  if (Suit == SUIT_POWERUP) return cardsTexture("card_blank");
  const Texture face = CardImages::face(Suit, Value);
  return face ? face : cardsTexture("card_blank");
}

// Rebuilds the whole picture from the fields. The pointers are reset along with the children,
// because a leftover `_glow` would make `addGlow` return early and the others would refer to
// elements no longer shown.
void GameCard::setCardImage() {
  removeGlow();
  removeChildren();
  _hazardOverlay.reset();
  _hazardTimerDisplay.reset();
  _cardImage.reset();

  const HazardKind lock = lockKind();
  const Texture base = baseTexture(lock);
  // The marks below read `_cardImage`, so they must not be reached without a base picture.
  if (!base) return;  // without its art the card still plays
  addCentred(cardsTexture("CardShadow"));
  // Shifted by half its size, so that the card's own position is its centre: a picture 100 wide
  // starts at x -50.
  _cardImage = addImage(base, -base->Width() / 2, -base->Height() / 2);
  _cardImage->interactive = true;
  if (Suit != SUIT_NONE && !Facedown) addFaceUpMarks();
  if (lock != HazardKind::NONE) addLockMarks(lock);
  if (isCritter(CritterKind::BONUS_DAREZOSWILD)) addGlow();
}

void GameCard::addFaceUpMarks() {
  constexpr std::uint32_t RoughTint = 0xCCFFCC;
  if (Suit == SUIT_POWERUP) addCentred(Textures::getPremiumItemIconSmallTexture(Value), -1, -1);
  // The wedge's picture is already the base of the card, so it needs no overlay.
  if (!hasHazard() || HazardType == HazardKind::SANDWEDGE) return;
  addOverlay(HazardType);
  if (HazardType == HazardKind::ROUGH) _cardImage->setTintMult(RoughTint);
  if (HazardType == HazardKind::WATER && _hazardOverlay)
    _hazardOverlay->SourceBlend = BlendFactor::DestinationColor;
  if (HazardType == HazardKind::CRABGRASS) {
    addHazardTimer();
    addGlow();
  }
}

void GameCard::addLockMarks(HazardKind lockKind) {
  if (lockKind == HazardKind::WATER) {
    // The card's own overlay makes way for the water. `_hazardOverlay` holds just one, and an old
    // one left among the children could not be reached by `removeHazardOverlay`.
    if (_hazardOverlay) removeChild(_hazardOverlay);
    addOverlay(lockKind);
    addCentred(cardsTexture("water_lock"));
  } else if (lockKind == HazardKind::SANDWEDGE) {
    addCentred(cardsTexture("sand_lock"));
  }
}

void GameCard::addOverlay(HazardKind hazard) {
  constexpr double RoughEdge = 4;  // by which the grass hangs over the card
  // With the card's picture at x -50, the rough starts at -54; other overlays start level with it.
  const double edge = hazard == HazardKind::ROUGH ? RoughEdge : 0;
  const Texture overlay = cardsTexture(traitsOf(hazard).picture);
  _hazardOverlay = overlay ? addImage(overlay, _cardImage->x() - edge, _cardImage->y() - edge) : nullptr;
}

void GameCard::addCentred(const Texture& texture, double x, double y) {
  if (texture) addImage(texture, x, y, 1, 1, 0, true, false, true);
}

void GameCard::addHazardTimer() {
  constexpr int Width = 60, Height = 40;
  constexpr double Size = 28, X = 14, Y = 28;
  constexpr std::uint32_t Color = 0xECFFFF, Highlight = 0xFFF6D2;
  const TextFormat format{.font = TextStyles::EMBEDDED_FONT_GAME, .size = Size, .color = Color};
  _hazardTimerDisplay = make<VortTextRendered>(Width, Height, std::to_string(HazardTimer), format);
  _hazardTimerDisplay->setFilters(
      {BevelFilter{.distance = 3,
                   .angle = 90,
                   .highlightColor = Highlight,
                   .blurX = 4.3,
                   .blurY = 4.3,
                   .strength = 1},
       GlowFilter{.color = 0, .alpha = 0.3, .blurX = 5, .blurY = 5, .strength = 10},
       DropShadowFilter{.distance = 2, .angle = 45, .alpha = 0.4, .blurX = 5, .blurY = 5, .strength = 2}});
  _hazardTimerDisplay->setX(X);
  _hazardTimerDisplay->setY(Y);
  addChild(_hazardTimerDisplay);
}

void GameCard::addGlow() {
  const Texture texture = cardsTexture("CardGlow");
  // Both the crabgrass marks and the critter check in `setCardImage` may ask for a glow on one
  // card; the second request does nothing.
  if (_glow || !texture) return;
  _glow = addImage(texture, -texture->Width() / 2 - 1, -texture->Height() / 2);
  // Off the stage the glow is only added; `attach` starts its pulse later.
  if (onStage()) startGlow();
}

void GameCard::startGlow() {
  constexpr double PulseTime = 0.8;
  const auto pulse = HoleEaser::ease(_glow, PulseTime, GenericEaser::WAVE);
  pulse->Repeat = true;
  pulse->addProp("alpha", 0, 1);
  _glowEase = pulse;
}

// Cards are mostly drawn before they join the board; a motion lasts only on the stage.
void GameCard::attach() {
  VortElementContainer::attach();
  // The check for an expired ease prevents a second pulse on a glow that already has one.
  if (_glow && _glowEase.expired()) startGlow();
}

void GameCard::removeGlow() {
  // Ended before the image is dropped, or the repeating pulse would go on driving a glow that is
  // no longer shown.
  if (const auto pulse = _glowEase.lock()) pulse->terminate();
  _glowEase.reset();
  if (_glow) _glow->removeFromParent();
  _glow.reset();
}

// Changes the text only; `HazardTimer` itself stays as it is.
void GameCard::setHazardTimer(int count) {
  if (_hazardTimerDisplay) _hazardTimerDisplay->setText(std::to_string(count));
}

void GameCard::decrementHazardTimer() {
  // The count falls even when no number is displayed, as on a face-down card, and the next
  // `setCardImage` that shows the timer picks up the new value.
  setHazardTimer(--HazardTimer);
}

// Takes the marks off without a full redraw. `HazardType` stays as it is, so the next
// `setCardImage` brings them back unless `removeHazard` has been called.
void GameCard::removeHazardOverlay() {
  if (_hazardOverlay) _hazardOverlay->removeFromParent();
  if (_hazardTimerDisplay) _hazardTimerDisplay->removeFromParent();
  _hazardOverlay.reset();
  _hazardTimerDisplay.reset();
  // White multiplies every colour by one, which undoes the tint of the rough.
  if (_cardImage) _cardImage->setTintMult(0xFFFFFF);
  removeGlow();
}

void GameCard::setHorseshoe(bool on) {
  _horseshoe = on;
  setCardImage();
}

std::shared_ptr<VortElementContainer> GameCard::effectsLayer() const {
  const auto board = MyBoard.lock();
  // Null for a card that belongs to no board, or whose board is gone.
  return board ? board->StageEffects : nullptr;
}

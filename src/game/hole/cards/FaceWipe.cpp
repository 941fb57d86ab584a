/*
 * Lays the old face over a card that already has its new picture and shows it through a mask that
 * shrinks in height. Mask, old face and sparkles are children of the card, so they follow its
 * motion. The end of the mask's easing removes them and calls back.
 */
#include "game/hole/cards/FaceWipe.h"

#include <utility>

#include "game/hole/HoleTime.h"
#include "game/kit/assets/CardImages.h"
#include "game/kit/assets/Textures.h"
#include "game/kit/effects/Sparks.h"
#include "renderer/elements/VortImage.h"
#include "renderer/texture/VortTexture.h"

FaceWipe::Texture FaceWipe::faceOf(const CardElement& card) {
  if (card.Facedown) return CardImages::CardBackTexture;
  return CardImages::face(card.Suit, card.Value);
}

FaceWipe::FaceWipe(std::shared_ptr<CardElement> card, Texture oldFace, double seconds, Callback<> onDone)
    : _card(std::move(card)),
      _oldTexture(std::move(oldFace)),
      _seconds(seconds),
      _onDone(std::move(onDone)) {}

void FaceWipe::setUp() {
  constexpr std::uint32_t OldFaceTint = 0xCCCCCC;
  constexpr double WipedScale = 0.01;
  // Nothing has been added to the card yet, so there is nothing to take away.
  if (!_oldTexture) return _onDone();

  const double width = _oldTexture->Width(), height = _oldTexture->Height();
  // The mask is stretched to the size of the old face and centred on the card's origin: for a face
  // of 100 by 140 its corner lies at -50, -70.
  _mask = _card->addImage(Textures::SquareMask, -width / 2, -height / 2,
                          width / Textures::SquareMask->Width(), height / Textures::SquareMask->Height());
  _mask->visible = false;
  _oldFace = _card->addChild(make<VortImage>(_oldTexture));
  _oldFace->center();
  _oldFace->setTintMult(OldFaceTint);
  _oldFace->setMask(_mask);
  startSparkles();
  // The mask's upper edge stays.
  _maskAnim = HoleEaser::scaleTo(_mask, _mask->scaleX(), WipedScale, _seconds, GenericEaser::POWERIN,
                                 bind(&FaceWipe::wiped));
}

void FaceWipe::startSparkles() {
  constexpr double BelowEdge = 3;
  _sparkles = Sparks::make(Particles::DefuseSparkleConfig);
  if (!_sparkles) return;
  _card->addChild(_sparkles)->start();
  const double edge = _oldTexture->Height() / 2;
  // Time and curve are those of the mask, which keeps the sparkles on the moving edge. For a face
  // 140 high they go from y 73 to -67.
  _sparkleAnim = HoleEaser::ease(_sparkles, _seconds, GenericEaser::POWERIN)
                     ->addProp("y", edge + BelowEdge, -edge + BelowEdge);
}

void FaceWipe::finish() {
  // After the wipe has ended and the easing is gone, this does nothing.
  if (const auto mask = _maskAnim.lock()) mask->stop();
}

void FaceWipe::wiped() {
  _mask->removeFromParent();
  _oldFace->removeFromParent();
  if (const auto sparkles = _sparkleAnim.lock()) sparkles->terminate();
  if (_sparkles) _sparkles->stop();
  std::exchange(_onDone, nullptr)();
}

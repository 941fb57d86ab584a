/*
 * Splits the bar into two fills of half height, each in the colour its own challenge type has in
 * the config. The base class has to build the first fill before it can be halved and matched.
 */
#include "game/hole/challenges/ChallengeUITarvo.h"

#include "game/hole/challenges/HoleChallenge.h"
#include "renderer/elements/VortImage.h"
#include "renderer/texture/VortTexture.h"

void ChallengeUITarvo::buildProgressBar() {
  constexpr double Half = 0.5, Gap = 0.5;
  ChallengeUI::buildProgressBar();
  _fill->setScaleY(Half);
  _fill->setTintAdd(ChallengeUIConfig::of(HoleChallenge::FLAWLESS).progressBarColor);
  const auto& texture = _fill->texture();
  // Starts with no width, half a unit below the upper fill.
  _fireFill =
      _fill->parent()->addImage(texture, _fill->x(), _fill->y() + Half * texture->Height() + Gap, 0, Half);
  _fireFill->setTintAdd(ChallengeUIConfig::of(HoleChallenge::FIRE).progressBarColor);
}

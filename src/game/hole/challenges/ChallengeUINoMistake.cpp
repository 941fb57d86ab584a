/*
 * Builds a bar at full width and tells the state of the hole by colour and caption.
 * challengeFailed and resetChallenge set the caption and then go through turn, which recolours the
 * fill and pulses an overlay of the same texture.
 */
#include "game/hole/challenges/ChallengeUINoMistake.h"

#include "game/core/locale/LocalizedStrings.h"
#include "game/hole/HoleTime.h"
#include "game/kit/assets/TextStyles.h"
#include "renderer/elements/VortTextRendered.h"
#include "renderer/texture/VortTexture.h"

void ChallengeUINoMistake::buildProgressBar() {
  constexpr double CaptionSize = 26;
  ChallengeUI::buildProgressBar();
  _fill->setScaleX(_fillScale);
  VortElementContainer& socket = *_fill->parent();

  _caption = socket.addChild(makeLabel(L["NO_MISTAKES"], 240, 70, TextStyles::IVORY_OUTLINE, CaptionSize));
  _caption->center();
  _caption->setX(_fill->x() + _config.progressBarWidth / 2.0);
  _caption->setY(_fill->y() + _fill->texture()->Height() / 2);

  _flash = socket.addImage(_fill->texture(), _fill->x(), _fill->y(), _fillScale);
  // With both factors at One, the overlay adds its light to the fill instead of covering it.
  _flash->SourceBlend = _flash->DestinationBlend = BlendFactor::One;
  _flash->visible = false;
}

void ChallengeUINoMistake::challengeFailed() {
  _caption->setText(L["MISTAKE_MADE"]);
  shake();
  turn(true);
}

void ChallengeUINoMistake::resetChallenge() {
  _caption->setText(L["NO_MISTAKES"]);
  turn(false);
}

void ChallengeUINoMistake::turn(bool red) {
  constexpr std::uint32_t MistakeFill = 0x960000, RedFlash = 0xFF0000, GreenFlash = 0x00FF00;
  constexpr double PulseSeconds = 0.4;
  // Stores the new state and compares the old one, so a call that changes nothing doesn't flash.
  if (std::exchange(_isRed, red) == red) return;
  // Two pulses must not drive the overlay's alpha at once. lock gives null when the earlier one is
  // gone.
  if (const auto running = _pulse.lock()) running->terminate();
  _fill->setTintAdd(red ? MistakeFill : _config.progressBarColor);
  _flash->setTintAdd(red ? RedFlash : GreenFlash);
  _flash->visible = true;
  // The callback holds its own share of the overlay, so it doesn't depend on the panel still being
  // there.
  _pulse = HoleEaser::ease(_flash, PulseSeconds, GenericEaser::WAVE, [flash = _flash] {
             flash->visible = false;
           })->addProp("alpha", 0, 1);
}

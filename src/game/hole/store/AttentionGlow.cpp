/*
 * Shows a rim whose alpha waves between 0 and 1, with sparkles above it; the on state outlasts
 * leaving the stage, so that attach() can take up the pulse again.
 */
#include "game/hole/store/AttentionGlow.h"

#include "game/hole/HoleTime.h"
#include "game/hole/store/StoreLook.h"
#include "game/kit/effects/Sparks.h"
#include "renderer/elements/VortImage.h"

void AttentionGlow::setUp() {
  interactive = false;
  _rim = StoreLook::addCentered(*this, StoreLook::card("CardGlow"));
  _rim->visible = false;
}

void AttentionGlow::start() {
  if (std::exchange(_isOn, true)) return;
  _rim->visible = true;
  if (onStage()) pulse();
  // Made at the first start and then kept; if there is no emitter, the rim shines alone.
  if (!_sparkles) _sparkles = Sparks::make(Particles::JokerWildConfig);
  if (!_sparkles) return;
  addChild(_sparkles)->setY(-_cardHeight / 2);
  _sparkles->start();
}

void AttentionGlow::stop() {
  _isOn = _rim->visible = false;
  _pulse.halt();
  if (_sparkles) _sparkles->stop();
}

void AttentionGlow::attach() {
  if (_isOn) pulse();
}

void AttentionGlow::detach() {
  _pulse.halt();
}

void AttentionGlow::pulse() {
  _pulse.halt();
  const auto pulse = HoleEaser::ease(_rim, PULSE_TIME, GenericEaser::WAVE)->addProp("alpha", 0, 1);
  pulse->Repeat = true;
  _pulse = pulse;
}

/*
 * Shows a lamp from two stacked pictures, a base and a glow whose alpha pulses while the lamp is
 * lit. activate drives it and ignores a call that changes nothing.
 */
#include "game/hole/hud/MultiplierLight.h"

#include "game/hole/HoleTime.h"
#include "game/hole/hud/HudPicture.h"
#include "game/kit/assets/TextStyles.h"
#include "renderer/elements/VortTextRendered.h"
#include "renderer/texture/VortTexture.h"

void MultiplierLight::setUp() {
  addImage(hudPicture((name + "0001").c_str()));
  _glow = addImage(hudPicture((name + "0002").c_str()));
  // The pivot is half the glow's size. addLabel reads it, so it is set before that call.
  setOffsetX(_glow->texture()->Width() / 2);
  setOffsetY(_glow->texture()->Height() / 2);
  addLabel();
  visible = false;
}

void MultiplierLight::addLabel() {
  constexpr int Width = 64, Height = 44;
  constexpr double Tilt = -8;
  constexpr Point FromMiddle{12, 14};
  const TextFormat format{
      .font = TextStyles::EMBEDDED_FONT_GAME, .size = 27, .color = 0xFFFBE6, .align = TextAlign::Center};
  const auto label = addChild(
      make<VortTextRendered>(Width, Height, std::to_string(_multiplier) + "x", format, false, false));
  label->setFilters({GlowFilter{.color = 0x4A210B, .blurX = 6, .blurY = 6, .strength = 10}});
  label->center();
  label->setX(offsetX() + FromMiddle.x);
  label->setY(offsetY() + FromMiddle.y);
  label->setRotation(Tilt);
}

void MultiplierLight::activate(bool on) {
  constexpr double PulseSeconds = 1, LowestGlow = 0.3, FadeSeconds = 0.2;
  if (on == _isOn) return;
  _isOn = on;
  // Relighting during the 0.2 s fade has to end that fade, or it would go on dimming the lamp and
  // then hide it.
  if (const auto fade = _fadeOut.lock()) fade->terminate();
  if (const auto pulse = _pulse.lock(); pulse && on) pulse->terminate();

  if (!on) {
    // The pulse runs on through the fade and is ended with it, so the glow does not freeze while
    // still in sight. The captured pointer keeps the lamp alive until then.
    _fadeOut = HoleEaser::fadeOut(self(this), FadeSeconds, [light = self(this)] {
      light->visible = false;
      if (const auto pulse = light->_pulse.lock()) pulse->terminate();
    });
    return;
  }
  setAlpha(1);
  visible = true;
  if (parent()) parent()->addChild(self(this));  // over the lamps that were lit before
  const auto pulse =
      HoleEaser::ease(_glow, PulseSeconds, GenericEaser::WAVE)->addProp("alpha", 1, LowestGlow);
  pulse->Repeat = true;
  _pulse = pulse;
}

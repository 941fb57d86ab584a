/*
 * Shows the sign that starts a spin, with either a pulsing free-spin label or a plain one beside
 * the number of spins left. `_glow` exists just while the free label does, and the other methods
 * take it as the mark of that. `pulse` and `flip` run as frame listeners, and `flip` calls
 * `writeLabel` to change the letters while the sign stands edge-on. Tints are remembered in
 * `_tint`, since a rewritten label starts without one.
 */
#include "game/screens/wheel/SpinButton.h"

#include <cmath>
#include <numbers>
#include <utility>

#include "framework/TimeMan.h"
#include "framework/Util.h"
#include "game/core/locale/LocalizedStrings.h"
#include "game/core/player/PlayerItems.h"
#include "game/kit/assets/TextStyles.h"
#include "game/kit/assets/Textures.h"
#include "game/screens/wheel/WheelArt.h"
#include "renderer/elements/VortTextRendered.h"
#include "renderer/texture/VortTextureAtlas.h"

namespace {

GlowFilter outline(std::uint32_t color, double alpha) {
  return {.color = color, .alpha = alpha, .blurX = 8, .blurY = 8, .strength = 10};
}

}  // namespace

void SpinButton::setUp() {
  constexpr double PivotX = 230, CountTurn = -8;
  constexpr Point CounterPlace{60, 30}, CountPlace{114, 92};
  constexpr int CountWidth = 92;
  name = "spinSign";
  // The flip scales the sign about this line, so it turns in place.
  setOffsetX(PivotX);
  _sign = addImage(Textures::SpinWheel1->getTexture("sign"));
  _counter = addImage(WheelArt::picture("spinCounter"), CounterPlace.x, CounterPlace.y);
  _count =
      WheelArt::addLabel(*this, "", {.font = TextStyles::EMBEDDED_FONT_GAME, .size = 54, .color = 0x380000},
                         CountWidth, CountPlace, CountTurn);
  _count->setFilters({GlowFilter{.color = 0xFFFFFF, .strength = 10},
                      DropShadowFilter{.distance = 2, .alpha = 0.4, .strength = 5}});
  _isFree = PlayerItems::hasDailySpin();
  writeLabel();
  update();
  enable();
}

void SpinButton::destroy() {
  TimeMan::stopFrameListen(bind(&SpinButton::pulse));
  TimeMan::stopFrameListen(bind(&SpinButton::flip));
  removeFromParent();
}

// What it says.

void SpinButton::update() {
  showCount(PlayerItems::getSpinCount());
  if (std::exchange(_isFree, PlayerItems::hasDailySpin()) != _isFree) {
    // `flip` acts on the angles it passes, so it has to start again from 0.
    _flipAngle = 0;
    TimeMan::frameListen(bind(&SpinButton::flip));
  } else if (_glow) {
    TimeMan::frameListen(bind(&SpinButton::pulse));  // also after a spin that the server has not granted
  }
}

void SpinButton::startSpin() {
  // Counts the spin as used before the server has answered; `update` puts the real number back if
  // it was not granted.
  showCount(PlayerItems::getSpinCount() - 1);
  if (!_glow) return;
  // Otherwise the next frame's pulse would tint the glow bright again.
  TimeMan::stopFrameListen(bind(&SpinButton::pulse));
  _glow->setTintMult(0x998840);
  _label->setTintMult(0x221100);
}

const std::string& SpinButton::countText() const {
  return _count->text();
}

void SpinButton::showCount(int count) {
  constexpr int Most = 999;
  _count->setText(count > Most ? "999+" : std::to_string(count));
}

void SpinButton::writeLabel() {
  constexpr Point Alone{228, 92}, BesideCount{288, 92};
  constexpr int AloneWidth = 340, BesideCountWidth = 236;
  const auto write = [&](const char* key, std::uint32_t color) {
    return WheelArt::addLabel(*this, L[key],
                              {.font = TextStyles::EMBEDDED_FONT_GAME, .size = 60, .color = color},
                              _isFree ? AloneWidth : BesideCountWidth, _isFree ? Alone : BesideCount);
  };
  // `pulse` uses `_glow` without a check, so it must stop before the glow is removed.
  TimeMan::stopFrameListen(bind(&SpinButton::pulse));
  removeChild(_label);
  removeChild(std::exchange(_glow, nullptr));
  _counter->visible = _count->visible = !_isFree;
  if (_isFree) {
    _label = write("FREE_SPIN", 0xFFFBE6);
    _label->setFilters({outline(0xFFFBE6, 1)});
    _glow = write("FREE_SPIN", 0xFFFFFF);
    _glow->setFilters({outline(0xFFFFFF, 0)});  // unseen; with it a long text shrinks as the label's does
    // Gives the glow its colour now instead of a frame late.
    pulse();
    TimeMan::frameListen(bind(&SpinButton::pulse));
  } else {
    _label = write("SPIN", 0xFEFAED);
    _label->setFilters({outline(0x7A2C08, 1),
                        DropShadowFilter{.distance = 3, .angle = 71, .color = 0x330000, .alpha = 0.5}});
  }
  // The sign may be disabled while it flips, and the new label has to be as dim as the rest.
  _label->setTintMult(_tint);
}

// Whether it takes clicks.

void SpinButton::enable() {
  _sign->interactive = _counter->interactive = true;
  setTint(0xFFFFFF);
}

void SpinButton::disable() {
  _sign->interactive = _counter->interactive = false;
  setTint(0x808080);
}

void SpinButton::setTint(std::uint32_t color) {
  // The glow is left out of the pieces below, because its tint belongs to `pulse` and `startSpin`.
  if (std::exchange(_tint, color) == color) return;
  for (const auto& piece : std::initializer_list<std::shared_ptr<VortImage>>{_sign, _counter, _count, _label})
    piece->setTintMult(color);
}

// Its motions.

void SpinButton::pulse() {
  constexpr double PeriodSeconds = 2, BrightestRed = 200, Depth = 80;
  const double wave = (1 + std::sin(2 * std::numbers::pi * TimeMan::getCurrTime() / PeriodSeconds)) / 2;
  // Just the red channel is set, and it swings between 200 and 120. It follows the clock, so no
  // phase has to be kept when the pulse stops and starts.
  _glow->setTintMult(static_cast<std::uint32_t>(BrightestRed - Depth * wave) << 16);
}

// Two turns about the upright axis. The letters go when its back first shows; the new ones come with its last
// quarter turn.
void SpinButton::flip(UpdateEvent& event) {
  constexpr double DegreesPerSecond = 1200, LettersGo = 90, LettersCome = 630, End = 720;
  const double before = _flipAngle;
  // The two turns take 0.6 seconds. Capping the angle at 720 ends them with a scale of exactly 1,
  // however long the last frame was.
  _flipAngle = std::min(End, _flipAngle + DegreesPerSecond * event.UpdateIdealDelta);
  // True in the one frame that reaches or jumps over the angle: a step from 80 to 100 passes 90,
  // and the next one no longer does. After a very long frame several angles pass at once, and the
  // order below still hides the old letters before it writes the new.
  const auto passes = [&](double angle) { return before < angle && _flipAngle >= angle; };
  setScaleX(std::cos(_flipAngle * Util::DegreeToRadian));
  if (passes(LettersGo)) _label->visible = _counter->visible = _count->visible = false;
  if (passes(LettersGo) && _glow) _glow->visible = false;
  if (passes(LettersCome)) writeLabel();
  if (passes(End)) TimeMan::stopFrameListen(bind(&SpinButton::flip));
}

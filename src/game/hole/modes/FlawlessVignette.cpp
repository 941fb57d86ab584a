/*
 * Builds a frame from two pictures mirrored into four corners, and fades it to whatever alpha is
 * asked for. The frame is a container of its own inside the vignette: fitting, fading and tinting
 * act on it alone, while the stars are its sibling and start and stop independently. setUp() has
 * to run first, since the other methods use the frame without a null check.
 */
#include "game/hole/modes/FlawlessVignette.h"

#include <algorithm>
#include <string>
#include <utility>

#include "framework/AppBase.h"
#include "game/hole/HoleTime.h"
#include "game/hole/hud/HudPicture.h"
#include "game/kit/effects/Sparks.h"
#include "renderer/VortUtils.h"
#include "renderer/elements/VortImage.h"
#include "renderer/texture/VortTextureAtlas.h"

namespace {

constexpr double FrameTop = 45, FrameHeight = 724;  // as its pictures are laid out

// Without the last source pixels, which fade out: where two pictures meet, that would show as a line.
std::shared_ptr<VortTexture> cutForSeam(const std::string& name, int fromWidth, int fromHeight) {
  const auto whole = hudPicture(name.c_str());
  // Adds a smaller region of the same atlas under a name of its own; it keeps at least one pixel
  // each way.
  return whole->Atlas.addTexture(name + "ForSeam", whole->SourceX, whole->SourceY,
                                 std::max(1, whole->SourceWidth - fromWidth),
                                 std::max(1, whole->SourceHeight - fromHeight));
}

}  // namespace

void FlawlessVignette::setUp() {
  interactive = false;
  _frame = addChild(make<VortElementContainer>());
  for (const double signX : {1, -1}) {
    for (const double signY : {1, -1}) addCorner(signX, signY);
  }
  _frame->visible = false;
  _frame->setAlpha(0);
  setX(AppBase::VisibleOffset);
  setScaleX(static_cast<double>(AppBase::VisibleWidth) / AppBase::ScreenWidth);
}

// The upper left corner, mirrored by the signs. Its two pictures reach to the middles of the frame's sides.
void FlawlessVignette::addCorner(double signX, double signY) {
  constexpr double VerticalX = -1, HorizontalX = 71;
  constexpr int Fading = 2;  // source pixels
  const auto vertical = cutForSeam("FlawlessVert", 0, Fading);
  const auto horizontal = cutForSeam("FlawlessHoriz", Fading, 0);
  // Fills the way from 71 to the middle: a screen 960 wide and a picture 200 wide give (480 - 71)
  // / 200, about 2.05.
  const double stretchX = (AppBase::ScreenWidth / 2.0 - HorizontalX) / horizontal->Width();
  const double stretchY = FrameHeight / 2 / vertical->Height();
  // On the right side offsets count back from the edge: 71 becomes ScreenWidth - 71, and the
  // negative scale mirrors the picture.
  const double edge = signX > 0 ? 0 : AppBase::ScreenWidth;
  const double y = signY > 0 ? FrameTop : FrameTop + FrameHeight;
  _frame->addImage(vertical, edge + signX * VerticalX, y, signX, signY * stretchY, 0, false);
  _frame->addImage(horizontal, edge + signX * HorizontalX, y, signX * stretchX, signY, 0, false);
}

void FlawlessVignette::fitFrame(bool isTimedHole) {
  constexpr double FreeStrip = 40, TimedY = -5, UntimedY = -48;
  // The pictures begin at 45 within the frame. On a screen 768 high that edge lands near 40 on a
  // timed hole and near 0 otherwise.
  _frame->setScaleY((AppBase::ScreenHeight - (isTimedHole ? FreeStrip : 0)) / FrameHeight);
  _frame->setY(isTimedHole ? TimedY : UntimedY);
}

void FlawlessVignette::fadeTo(double alpha, bool isTimedHole) {
  constexpr double FadeSeconds = 0.5;
  // Compares targets, not the alpha on show, so a repeated request does not restart a running
  // fade.
  if (std::exchange(_targetAlpha, alpha) == alpha) return;
  if (const auto fade = _fade.lock()) fade->terminate();
  _frame->visible = true;
  fitFrame(isTimedHole);
  const auto hideIfClear = [frame = _frame] { frame->visible = frame->alpha() > 0; };
  // Starts from the alpha reached so far: a fade reversed halfway goes back without a jump.
  _fade = HoleEaser::ease(_frame, FadeSeconds, GenericEaser::LINEAR, hideIfClear)
              ->addProp("alpha", _frame->alpha(), alpha);
}

void FlawlessVignette::setPurple(bool purple) {
  constexpr double Green = 0.5, MoreRed = 64;
  VortUtils::setObjectColor(_frame.get(), 1, purple ? Green : 1, 1, purple ? MoreRed : 0);
}

void FlawlessVignette::startStars() {
  // The pointer doubles as the running flag. If no emitter could be made it stays null, and a
  // later call tries again.
  if (_stars) return;
  _stars = Sparks::make(Particles::FlawlessVignetteConfig, Particles::StarTexture, true);
  if (!_stars) return;
  _stars->setX(AppBase::ScreenWidth / 2.0);
  _stars->setY(AppBase::ScreenHeight / 2.0);
  addChild(_stars)->start(VortEmitter::Endless, false);
}

void FlawlessVignette::stopStars() {
  if (const auto stars = std::exchange(_stars, nullptr)) stars->removeFromParent();
}

/*
 * Drives a screen-wide fire emitter through the gravity in its config, which a frame listener
 * derives from the board: the stronger the upward pull, the higher the flames. light() starts the
 * listener. After that the fire grows, holds or weakens by itself until it falls to the lowest
 * gravity, is put out and reports so through the callback. cleanup() reaches the same dark state
 * at once and makes no report.
 */
#include "game/hole/modes/FlameWall.h"

#include <cmath>
#include <utility>

#include "framework/AppBase.h"
#include "game/hole/HoleTime.h"
#include "game/hole/board/LongDrive.h"
#include "game/hole/cards/PlayBoard.h"
#include "game/kit/assets/SoundEffects.h"
#include "game/kit/effects/Sparks.h"
#include "platform/sound/Sound.h"

namespace {

// Units a second squared. Negative gravity pulls up: the stronger, the higher the flames.
constexpr double FlameGravityMin = -800, FlameGravityMax = -1800, FlameGravitySpike = -3000;
constexpr double FireBurstFade = 1500;  // gravity lost in a second

struct FlameColors {
  ColorArgb start, end;
};
constexpr FlameColors FireColors = {{1, 0.23, 0.03, 1}, {1, 0.15, 0, 0}};
constexpr FlameColors TarvoColors = {{1, 0.2, 0.9, 1}, {0.9, 0.1, 1, 0}};

std::shared_ptr<VortEmitter> makeWideEmitter(const Particles::Config& config, double y) {
  const auto emitter = Sparks::make(config, nullptr, true);
  if (!emitter) return nullptr;
  emitter->setX(AppBase::ScreenWidth / 2.0);
  emitter->setY(y);
  emitter->setScaleX(static_cast<double>(AppBase::VisibleWidth) / AppBase::ScreenWidth);
  return emitter;
}

}  // namespace

// An empty config stands in where the shared one is missing, so later writes of gravity and
// colours need no null check.
FlameWall::FlameWall(const PlayBoard& board, std::shared_ptr<VortElementContainer> smokeLayer,
                     const Callback<>& onOut)
    : _board(board),
      _smokeLayer(std::move(smokeLayer)),
      _onOut(onOut.weak()),
      _config(Particles::FireWideConfig ? Particles::FireWideConfig->clone()
                                        : std::make_shared<VortEmitterConfig>()) {
  interactive = false;
}

void FlameWall::light() {
  // A call while the fire burns keeps its gravity and emitter and only makes sure of the sound.
  if (!std::exchange(_isBurning, true)) {
    _config->mGravityY = FlameGravityMin;
    // The easer from putOut() may still be moving the emitter's y, so it is ended before y is set
    // for the new fire.
    if (const auto sinking = _sinking.lock()) sinking->terminate();
    if (!_flames) _flames = makeWideEmitter(_config, 0);
    if (_flames) {
      addChild(_flames)->setY(AppBase::ScreenHeight);
      _flames->start(VortEmitter::Endless, false);
    }
    HoleTime::frameListen(bind(&FlameWall::onFrameUpdate));
  }
  resumeSound();
}

void FlameWall::flareUp() {
  _config->mGravityY = FlameGravitySpike;
}

void FlameWall::setPurple(bool purple) {
  if (std::exchange(_isPurple, purple) == purple) return;
  const FlameColors& colors = purple ? TarvoColors : FireColors;
  _config->mStartColor = colors.start;
  _config->mEndColor = colors.end;
  // Before the first fire the config is enough: light() makes the emitter from it.
  if (!_flames) return;
  // Particles on the GPU take their colours when their emitter joins the stage.
  removeChild(_flames);
  addChild(_flames);
}

void FlameWall::onFrameUpdate(UpdateEvent& event) {
  constexpr double BurnsFrom = 0.5;  // of the way to Fire mode
  double& gravity = _config->mGravityY;
  const double fade = FireBurstFade * event.UpdateIdealDelta;
  const double nearness = _board.Longdrive->getFireNearness();
  if (_board.fireMode()) {
    // A flare-up at -3000 loses 1500 a second and is back at about -1800 after 0.8 seconds.
    if (gravity < FlameGravityMax) gravity += fade;
  } else if (nearness >= BurnsFrom) {
    // Nearness 0.75 lies halfway between 0.5 and 1, which gives a gravity of -1300.
    gravity = std::lerp(FlameGravityMin, FlameGravityMax, (nearness - BurnsFrom) / (1 - BurnsFrom));
  } else if (gravity < FlameGravityMin) {
    // From -1800 the fire needs about two thirds of a second to sink to -800; the frame after that
    // puts it out.
    gravity += fade;
    startSmoke();
  } else {
    putOut();
  }
}

void FlameWall::startSmoke() {
  constexpr double BelowEdge = 60, Seconds = 2;
  if (!_smoke) _smoke = makeWideEmitter(Particles::SmokeConfig, AppBase::ScreenHeight + BelowEdge);
  // Asked for on each frame of the dying fire; the running() test keeps one cloud from being
  // restarted over and over.
  if (_smoke && !_smoke->running()) _smokeLayer->addChild(_smoke)->start(Seconds, false);
}

// The last particles would vanish all at once: they sink below the edge before that.
void FlameWall::putOut() {
  constexpr double Depth = 220, SinkSeconds = 0.6;
  _isBurning = false;
  if (_flames) {
    _flames->stop();
    _sinking = HoleEaser::ease(_flames, SinkSeconds, GenericEaser::ACCEL)
                   ->addProp("y", AppBase::ScreenHeight, AppBase::ScreenHeight + Depth);
  }
  silence();
  HoleTime::stopFrameListen(bind(&FlameWall::onFrameUpdate));
  // Comes last: if the callback lit the wall again any earlier, the lines above would take its
  // sound and its listener away.
  _onOut();
}

void FlameWall::silence() {
  if (const auto sound = std::exchange(_sound, nullptr)) sound->stop();
}

void FlameWall::resumeSound() {
  constexpr int Repeats = 255;
  if (_isBurning && !_sound) _sound = SoundEffects::play(SoundEffects::Fire, 1, Repeats);
}

void FlameWall::cleanup() {
  _isBurning = false;
  silence();
  HoleTime::stopFrameListen(bind(&FlameWall::onFrameUpdate));
  removeChildren();
  _smokeLayer->removeChildren();
  _flames = _smoke = nullptr;
}

/*
 * Draws two rows of lights as children of a wheel, so that they turn with it. The rows are built
 * once, hidden; `start` turns them to the edges of a sector and lets `chase` run every frame until
 * `stop`.
 */
#include "game/screens/wheel/PipeLights.h"

#include "framework/TimeMan.h"
#include "game/screens/wheel/WheelArt.h"
#include "renderer/elements/VortImage.h"
#include "renderer/texture/VortTexture.h"

void PipeLights::setUp() {
  constexpr double FirstX = 83, Spacing = 25, Alphas[] = {1, 1, 1, 1, 1, 0.8, 0.5};
  constexpr Point OnWheel{2, 4};
  const auto light = WheelArt::picture("pipe_light");
  for (auto& pipe : _pipes) {
    pipe = make<VortElementContainer>();
    pipe->visible = false;
    pipe->setX(OnWheel.x);
    pipe->setY(OnWheel.y);
    pipe->setOffsetY(light->Height() / 2);
    // `numChildren` grows with each light, which sets them at 83, 108 and so on out to 233. The
    // outermost two are fainter.
    for (const double alpha : Alphas)
      pipe->addImage(light, FirstX + Spacing * pipe->numChildren())->setAlpha(alpha);
  }
}

void PipeLights::addToWheel(VortElementContainer& wheel) {
  for (const auto& pipe : _pipes) wheel.addChild(pipe);
}

void PipeLights::start(int segment) {
  constexpr double SectorWidth = 45;
  // The rows lie half a sector to either side of its middle: segment 0 gives -22.5 and 22.5
  // degrees, segment 2 gives 67.5 and 112.5.
  _pipes[0]->setRotation(SectorWidth * (segment - 0.5));
  _pipes[1]->setRotation(SectorWidth * (segment + 0.5));
  for (const auto& pipe : _pipes) pipe->visible = true;
  TimeMan::frameListen(bind(&PipeLights::chase));
}

void PipeLights::stop() {
  for (const auto& pipe : _pipes) pipe->visible = false;
  TimeMan::stopFrameListen(bind(&PipeLights::chase));
}

void PipeLights::chase() {
  constexpr int FramesPerPhase = 4, Phases = 3;
  // The pattern moves on every fourth frame and repeats after twelve. In phase 0 lights 0, 3 and 6
  // are lit, then 1 and 4, then 2 and 5.
  if (++_frames % FramesPerPhase != 0) return;
  const auto phase = static_cast<int>(_frames / FramesPerPhase % Phases);
  for (const auto& pipe : _pipes)
    for (int i = 0; i < pipe->numChildren(); ++i) pipe->getChildAt(i)->visible = i % Phases == phase;
}

/*
 * Pops a heart up on the stage's top layer, then sends it along a curve to the count of lives.
 * Each stage starts the next through a callback that holds the heart, and the caller's onArrival
 * is handed along until the flight ends, where it runs before the sparks and the fade.
 */
#include "game/screens/panels/ReturnHeartAnimation.h"

#include "framework/AppBase.h"
#include "framework/easing/GenericEaserStepProp.h"
#include "game/core/shell/KestrinTarvo.h"
#include "game/kit/effects/BezierTranslate.h"
#include "game/kit/effects/Sparks.h"
#include "renderer/elements/VortImage.h"
#include "renderer/elements/VortStage.h"

namespace {

void sparkleUnder(const VortImage& heart) {
  constexpr double Seconds = 0.2;
  // Sparks need a container to live in, so a heart without a parent gets none.
  if (heart.parent())
    Sparks::burst(*heart.parent(), {heart.x(), heart.y()}, Seconds, Particles::LuckyConfig,
                  {.below = &heart});
}

void flyToStrip(const std::shared_ptr<VortImage>& heart, const Callback<>& onArrival) {
  constexpr double Seconds = 0.4, FadeSeconds = 0.2, Bend = 200, ArrivingScale = 0.4;
  const Point lives{AppBase::VisibleOffset + 65.0, 155};
  const auto arrive = [heart, onArrival] {
    onArrival();
    sparkleUnder(*heart);
    GenericEaser::fadeOut(heart, FadeSeconds, nullptr, true);
  };
  // The middle point lies 200 to the right of the goal at the same height, which bends the path.
  make<BezierTranslate>(heart, Point{heart->x(), heart->y()}, Point{lives.x + Bend, lives.y}, lives, Seconds,
                        nullptr, arrive);
  // Full size at half time, after 0.2 seconds, then down to 0.4 on arrival.
  GenericEaser::stepProp(heart, "scaleX", {1, ArrivingScale}, {Seconds / 2, Seconds / 2})
      ->addStepProp("scaleY", {1, ArrivingScale});
}

}  // namespace

void ReturnHeartAnimation::giveHeart(const std::shared_ptr<VortTexture>& texture, Point start, double scale,
                                     const Callback<>& onArrival) {
  constexpr double Turn = -30, PopSeconds = 0.4;
  const auto heart = KestrinTarvo::GameStage->getLayer(VortStage::LAYER_TOP)
                         ->addImage(texture, start.x, start.y, scale, scale, Turn);
  heart->name = "returningHeart";
  sparkleUnder(*heart);
  GenericEaser::scaleBounce(heart, 1 / scale, PopSeconds,
                            [heart, onArrival] { flyToStrip(heart, onArrival); });
}

/*
 * Sends a card from its present place to a destination and turns it over on the way. start sets
 * several motions going side by side on one picture: the curve moves it, the rotation turns it,
 * and the flip narrows it and widens it again. The rays are an element of their own that flies the
 * same curve behind it.
 */
#include "game/hole/store/CardFlight.h"

#include "framework/AppBase.h"
#include "framework/Util.h"
#include "game/hole/HoleTime.h"
#include "game/hole/hud/HudPicture.h"
#include "game/hole/store/PowerupCard.h"
#include "game/hole/store/StoreLook.h"
#include "game/kit/effects/BezierTranslate.h"
#include "renderer/elements/VortImage.h"
#include "renderer/texture/VortTexture.h"

namespace {

void flyCurve(const std::shared_ptr<VortElement>& element, Point from, Point to, const Callback<>& onDone) {
  constexpr double Top = AppBase::ScreenHeight / 4.0;
  // Both inner points of the curve lie at a quarter of the screen's height. On a way from x 100 to
  // x 400 they are at x 200 and 300.
  const double third = (to.x - from.x) / 3;
  HoleTime::own(make<BezierTranslate>(element, from, Point{from.x + third, Top},
                                      Point{from.x + 2 * third, Top}, to, CardFlight::Seconds,
                                      GenericEaser::LINEAR, onDone));
}

// They swell, fade and take themselves away.
std::shared_ptr<VortElement> addRaysBehind(const VortElement& card) {
  constexpr int Rays = 20;
  constexpr double RayY = -50, Shortest = 0.8, Longest = 2;
  constexpr double PeakAlpha = 0.6, StartScale = 0.3, PeakScale = 0.7;
  const auto burst = make<VortElementContainer>();
  const auto ray = hudPicture("ray");
  for (int i = 0; i < Rays; ++i) {
    const auto holder = burst->addChild(make<VortElementContainer>());
    holder->setRotation(i * 360.0 / Rays);
    holder->addImage(ray, -ray->Width() / 2, RayY, 1, -Util::randRange(Shortest, Longest));  // outwards
  }
  // Put in at the card's own index, the burst is drawn just behind it. This needs a parent, which
  // start checks.
  card.parent()->addChildAt(burst, card.parent()->getChildIndex(&card));
  HoleEaser::ease(burst, CardFlight::Seconds, GenericEaser::WAVE, nullptr, true)
      ->addProp("alpha", 0, PeakAlpha)
      ->addProp("scaleX", StartScale, PeakScale)
      ->addProp("scaleY", StartScale, PeakScale);
  return burst;
}

void flipInFlight(const std::shared_ptr<VortElement>& picture, const Callback<>& onFlipped) {
  // Each half takes 0.175 seconds, so onFlipped comes after 0.35, in the middle of the flight. The
  // face changes while the picture is almost edge on, which hides the change.
  constexpr double HalfSeconds = CardFlight::Seconds / 4, EdgeOn = 0.01;
  const auto widen = [picture, onFlipped] {
    const auto card = std::dynamic_pointer_cast<PowerupCard>(picture);
    if (card) card->flipFaceUp();
    const double scale = card ? 1 : StoreLook::cardScale();
    HoleEaser::scaleTo(picture, scale, scale, HalfSeconds, GenericEaser::POWEROUT, onFlipped);
  };
  HoleEaser::ease(picture, HalfSeconds, GenericEaser::POWERIN, widen)
      ->addProp("scaleX", picture->scaleX(), EdgeOn);
}

}  // namespace

void CardFlight::start() const {
  const Point from{picture->x(), picture->y()};
  if (hasRays && picture->parent()) flyCurve(addRaysBehind(*picture), from, destination, nullptr);
  HoleEaser::rotateTo(picture, endRotation, Seconds);
  flipInFlight(picture, onFlipped);
  flyCurve(picture, from, destination, onLanded);
}

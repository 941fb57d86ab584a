// How placards come and go.

#include "framework/AppBase.h"
#include "game/hole/HoleTime.h"
#include "game/hole/cards/CardBoard.h"
#include "game/hole/hud/PlacardImages.h"
#include "game/kit/effects/BezierTranslate.h"
#include "renderer/elements/VortImage.h"
#include "renderer/texture/VortTexture.h"

namespace {

using Element = PlacardImages::Element;

constexpr double MiddleX = AppBase::ScreenWidth / 2.0, MiddleY = AppBase::ScreenHeight / 2.0;

struct Rise {
  double distance, seconds, fadeAt;
};

// Grows on its way to a point, then floats up and fades.
void growAndRise(const Element& placard, double toX, double toY, double alpha, const Rise& rise) {
  constexpr double GrowSeconds = 0.2, FadeSeconds = 0.3;
  // Runs when the growing is over, so y() is read at the point reached; the captured pointer holds
  // on to the placard until then.
  const auto floatUp = [placard, rise] {
    HoleEaser::ease(placard, rise.seconds)->addProp("y", placard->y(), placard->y() - rise.distance);
    HoleTime::callAfter([placard] { HoleEaser::fadeOut(placard, FadeSeconds, nullptr, true); }, rise.fadeAt);
  };
  // x and y are read now as the start of the way, so a caller has to place the placard before.
  HoleEaser::ease(placard, GrowSeconds, GenericEaser::LINEAR, floatUp)
      ->addProp("alpha", 0, alpha)
      ->addProp("scaleX", 0, 1)
      ->addProp("scaleY", 0, 1)
      ->addProp("x", placard->x(), toX)
      ->addProp("y", placard->y(), toY);
}

void flyUpFade(const Element& placard, double fromY) {
  constexpr double Above = 20, Alpha = 0.75;
  // The placard grows for 0.2 s and rises from then on; it starts to fade at 0.2 + 0.4 = 0.6 s and
  // is gone at 0.9 s, before the rise of one second is over.
  growAndRise(placard, MiddleX, fromY - Above, Alpha, {.distance = 180, .seconds = 1, .fadeAt = 0.4});
}

// The placard of the count-up stands in the middle when a hole is over: stars appear above it.
double starPlacardY() {
  constexpr double AboveCountUp = 130;
  return CardBoard::current()->GameOver ? MiddleY - AboveCountUp : MiddleY;
}

// A star that has been awarded: it swells, flies to its place in the meter and wobbles there.
class StarFlight : public Object {
 public:
  StarFlight(Element star, Point target, Callback<> onLanded)
      : _star(std::move(star)), _target(target), _onLanded(std::move(onLanded)) {}

  // Made invisible first, or the star would be seen waiting for the 0.3 s before appear. Each
  // stage then starts the next as it ends: appear, fly, wobble, leave.
  void setUp() override {
    constexpr double TimeToStar = 0.3;
    _star->setAlpha(0);
    HoleTime::callAfter(bind(&StarFlight::appear), TimeToStar);
  }

 private:
  void appear() {
    constexpr double Seconds = 0.2, Scale = 3;
    HoleEaser::ease(_star, Seconds, GenericEaser::LINEAR, bind(&StarFlight::fly))
        ->addProp("alpha", 0, 1)
        ->addProp("scaleX", 0, Scale)
        ->addProp("scaleY", 0, Scale);
  }

  void fly() {
    constexpr double Seconds = 0.5, Above = 50;
    // The two halves last as long as the flight, so the star shrinks from 3 to 2.5, then faster to
    // 1, and has its final size when it lands.
    const std::vector<double> scales = {2.5, 1}, times = {Seconds / 2, Seconds / 2};
    HoleEaser::stepProp(_star, "scaleX", scales, times, GenericEaser::POWERIN)->addStepProp("scaleY", scales);
    // Both inner points of the curve are the same: halfway across and 50 above the target. From
    // (500, 340) to (100, 60) the bend is (300, 10), so the star comes in from above.
    const Point start{_star->x(), _star->y()}, bend{(start.x + _target.x) / 2, _target.y - Above};
    HoleTime::own(make<BezierTranslate>(_star, start, bend, bend, _target, Seconds, nullptr,
                                        bind(&StarFlight::wobble)));
  }

  void wobble() {
    HoleEaser::stepProp(_star, "rotation", {25, -15, 10, 0}, {0.07, 0.05, 0.04, 0.04}, GenericEaser::LINEAR,
                        bind(&StarFlight::leave));
  }

  void leave() {
    constexpr double BounceScale = 1.5, BounceSeconds = 0.3, FadeSeconds = 0.5, TimeToCall = 0.25;
    HoleEaser::scaleBounce(_star, BounceScale, BounceSeconds);
    HoleEaser::fadeOut(_star, FadeSeconds, nullptr, true);
    // The callback comes halfway through the fade, 0.3 + 0.2 + 0.5 + 0.2 + 0.25 = 1.45 s after
    // setUp, so the star is still fading when it runs.
    HoleTime::callAfter(_onLanded, TimeToCall);
  }

  Element _star;
  Point _target;
  Callback<> _onLanded;
};

}  // namespace

void PlacardImages::flyInFloatUpFadeOut(const Element& placard, double offsetX) {
  growAndRise(placard, MiddleX + offsetX, MiddleY, 1, {.distance = 80, .seconds = 0.5, .fadeAt = 0.2});
}

void PlacardImages::showFlyUpFade(const Element& placard) {
  flyUpFade(placard, MiddleY);
}

// The delay counts from the start of the fade-in: with the default 0.8 the placard stands at full
// strength for 0.8 - 0.5 = 0.3 s.
void PlacardImages::fadeInFlyOut(const Element& placard, double delaySeconds) {
  constexpr double FadeSeconds = 0.5, FlySeconds = 0.6;
  HoleEaser::fadeIn(placard, FadeSeconds);
  const auto flyOut = [placard] {
    HoleEaser::ease(placard, FlySeconds)
        ->addProp("alpha", 1, 0)
        ->addProp("scaleX", 1, 0)
        ->addProp("scaleY", 1, 0);
  };
  HoleTime::callAfter(flyOut, delaySeconds);
}

void PlacardImages::slideInOut(const Image& placard, double slideInSeconds, double delaySeconds) {
  constexpr double Scale = 0.75, SlideOutSeconds = 1;
  const double width = placard->texture()->Width(), left = AppBase::VisibleOffset;
  HoleEaser::ease(placard, slideInSeconds, GenericEaser::DEACCEL)
      ->addProp("scaleX", 0, Scale)
      ->addProp("scaleY", 0, Scale);
  HoleEaser::ease(placard, slideInSeconds, GenericEaser::ACCELDEACCEL)->addProp("x", left - width, MiddleX);

  // The end of the way is fixed now, but the start is read when the delay is over. The delay
  // counts from the beginning: by default 1 s of sliding in and 0.5 s of rest.
  const auto slideOut = [placard, slideInSeconds, toX = left + AppBase::VisibleWidth + width] {
    HoleEaser::scaleTo(placard, 0, 0, slideInSeconds, GenericEaser::ACCEL);
    HoleEaser::ease(placard, SlideOutSeconds, GenericEaser::ACCELDEACCEL, nullptr, true)
        ->addProp("x", placard->x(), toX);
  };
  HoleTime::callAfter(slideOut, delaySeconds);
}

void PlacardImages::runStarPlacardAnimation(const Element& placard, const Image& star, double starTargetX,
                                            double starTargetY, const Callback<>& callback) {
  constexpr double StarAbove = 40;
  const auto& layer = CardBoard::current()->StageEffects;
  layer->addChild(star);
  star->setX(MiddleX);
  star->setY(starPlacardY() - StarAbove);
  make<StarFlight>(star, Point{starTargetX, starTargetY}, callback);
  if (!placard) return;
  layer->addChild(placard);
  placard->setX(MiddleX);
  // Has to come before flyUpFade, which starts from the placard's present place.
  placard->setY(starPlacardY());
  flyUpFade(placard, starPlacardY());
}

/*
 * Sends a heart along a curve to its place on a panel, as a chain of steps in which the end of one
 * motion starts the next. The heart leaves its parent for the top layer, grows while it flies,
 * halts halfway in time for sparks and a wiggle, flies on while it shrinks, and is put back where
 * it came from. The recorded parent, index and position tie the two ends together, so they must be
 * taken before the heart is moved.
 */
#include "game/kit/ui/ConsumeHeartAnimation.h"

#include <algorithm>

#include "framework/AppBase.h"
#include "framework/easing/GenericEaserStepProp.h"
#include "game/core/shell/KestrinTarvo.h"
#include "game/kit/assets/SoundEffects.h"
#include "game/kit/effects/BezierTranslate.h"
#include "game/kit/effects/Sparks.h"
#include "game/kit/ui/GoodsTargets.h"
#include "renderer/elements/VortImage.h"
#include "renderer/elements/VortStage.h"

namespace {

class HeartFlight : public Object {
 public:
  HeartFlight(std::shared_ptr<VortImage> heart, std::shared_ptr<VortImage> paper, double restScale,
              int numLives, Callback<> onDone)
      : _heart(std::move(heart)),
        _paper(std::move(paper)),
        _restScale(restScale),
        _numLives(numLives),
        _onDone(std::move(onDone)) {}

  void setUp() override {
    constexpr double StartScale = 0.4, FlightTime = 0.3;
    SoundEffects::play(SoundEffects::HeartSpend);
    _heart->setRotation(-30);
    _heart->visible = true;
    _heart->setAlpha(1);

    // The heart must already have a parent, which is used here without a test.
    VortElementContainer* const parent = _heart->parent();
    // Not over the stage, which the layers leave while a lost GPU context comes back.
    const auto layer = KestrinTarvo::GameStage->getLayer(VortStage::LAYER_TOP);
    // Holds the panel's container for the whole flight, since the heart no longer hangs in it and
    // must be able to return.
    _home = std::static_pointer_cast<VortElementContainer>(parent->shared_from_this());
    _homeIndex = parent->getChildIndex(_heart.get());
    _homePlace = {_heart->x(), _heart->y()};
    // The same spot in the top layer's coordinates. It has to be worked out while the heart's
    // position still refers to its old parent.
    const Point landing = layer->globalToLocal(parent->localToGlobal(_homePlace));
    layer->addChild(_heart);

    const double left = AppBase::VisibleOffset;
    const auto path = make<BezierTranslate>(_heart, Point{left + 65, 155}, Point{left + 20, 260}, landing,
                                            FlightTime, GenericEaser::ACCEL, bind(&HeartFlight::land));
    _heart->setScaleX(StartScale);
    _heart->setScaleY(StartScale);
    // Growing takes 0.15 of the path's 0.3 seconds, so hover interrupts the flight at half its
    // time. With the wiggle of 0.3 seconds between, the heart lands after about 0.6 seconds.
    GenericEaser::scaleTo(_heart, 1, 1, HalfFlightTime, GenericEaser::LINEAR,
                          [flight = self(this), path] { flight->hover(path); });
  }

 private:
  static constexpr double HalfFlightTime = 0.15;

  void hover(const std::shared_ptr<BezierTranslate>& path) {
    constexpr double WiggleAngle = 18, WiggleTime = 0.3;
    path->stop();
    burst(Particles::LuckyConfig);
    GenericEaser::wiggle(_heart, WiggleAngle, WiggleTime,
                         [flight = self(this), path] { flight->flyOn(*path); });
  }

  void flyOn(BezierTranslate& path) {
    if (const auto strip = GoodsTargets::strip()) strip->pledgeLives(_numLives);
    // Takes the 0.15 seconds that the path has left, so shrinking and landing coincide. The easer
    // is kept because land stops it.
    _shrinking = GenericEaser::scaleTo(_heart, _restScale, _restScale, HalfFlightTime);
    path.resume();
    burst(Particles::LargeBurstConfig);
  }

  void burst(const Particles::Config& config) {
    constexpr double BurstTime = 0.1;
    // Without a parent the heart has left the scene, and there is nowhere to put sparks.
    if (VortElementContainer* const layer = _heart->parent()) {
      Sparks::burst(*layer, {_heart->x(), _heart->y()}, BurstTime, config,
                    {.useGpu = true, .below = _heart.get()});
    }
  }

  void land() {
    constexpr double BounceScale = 1.2, BounceTime = 0.2;
    _shrinking->stop();  // at rest before it bounces
    _heart->setX(_homePlace.x);
    _heart->setY(_homePlace.y);
    // The panel may have lost children meanwhile: with a recorded index of 3 and two children
    // left, the heart goes in at 2.
    _home->addChildAt(_heart, std::min(_homeIndex, _home->numChildren()));
    GenericEaser::scaleBounce(_heart, BounceScale, BounceTime, bind(&HeartFlight::finish));
  }

  void finish() {
    constexpr double SlideDistance = 90, SlideTime = 0.2;
    // Without a paper the heart stays where it landed, and only the callback follows.
    if (_paper) {
      for (const auto& piece : {_paper, _heart}) {
        GenericEaser::translateTo(piece, piece->x() + SlideDistance, piece->y(), SlideTime,
                                  GenericEaser::BACKIN);
      }
    }
    _onDone();
  }

  std::shared_ptr<VortImage> _heart, _paper;
  double _restScale;
  int _numLives;
  Callback<> _onDone;

  std::shared_ptr<VortElementContainer> _home;
  int _homeIndex = 0;
  Point _homePlace;
  GenericEaser::Ptr _shrinking;
};

}  // namespace

void ConsumeHeartAnimation::consumeHeart(const std::shared_ptr<VortImage>& heart,
                                         const std::shared_ptr<VortImage>& paper, double scale, int numLives,
                                         const Callback<>& onDone) {
  // Nothing here keeps the flight: the callbacks of its running motions carry it from step to
  // step.
  make<HeartFlight>(heart, paper, scale, numLives, onDone);
}

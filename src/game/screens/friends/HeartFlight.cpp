/*
 * Moves an accepted heart from its row to a layer of the stage and flies it along a curve to the
 * count of lives. There it fades if the life was added; if not, "FULL" rises from the spot and the
 * heart tumbles off the screen. The caller's callback is held weakly and runs on arrival, before
 * the fade or the fall has ended.
 */
#include "game/screens/friends/HeartFlight.h"

#include "framework/AppBase.h"
#include "framework/Util.h"
#include "framework/easing/GenericEaser.h"
#include "game/core/locale/LocalizedStrings.h"
#include "game/core/shell/KestrinTarvo.h"
#include "game/kit/assets/TextStyles.h"
#include "game/kit/effects/BezierTranslate.h"
#include "game/screens/title/TitleScreen.h"
#include "renderer/elements/VortStage.h"
#include "renderer/elements/VortTextRendered.h"

void HeartFlight::toStrip(const std::shared_ptr<VortImage>& heart, bool isLifeAdded,
                          const Callback<>& onArrival) {
  make<HeartFlight>(heart, isLifeAdded, onArrival.weak())->fly();
}

HeartFlight::HeartFlight(std::shared_ptr<VortImage> heart, bool isLifeAdded, Callback<> onArrival)
    : _heart(std::move(heart)), _isLifeAdded(isLifeAdded), _onArrival(std::move(onArrival)) {}

void HeartFlight::fly() {
  constexpr double Seconds = 0.4, Swing = 50;
  const Point end = {AppBase::VisibleOffset + 65.0, 155};
  const auto layer = KestrinTarvo::GameStage->getLayerBase();
  // Has to be worked out while the heart is still in its row, since the next line changes its
  // parent.
  const Point start = layer->globalToLocal(_heart->localToGlobal({0, 0}));
  layer->addChild(_heart);
  // From (400, 500) to (65, 155) the control points are (350, 155) and (115, 105): the heart rises
  // first, then comes in from above on the right.
  make<BezierTranslate>(_heart, start, Point{start.x - Swing, end.y}, Point{end.x + Swing, end.y - Swing},
                        end, Seconds, nullptr, bind(&HeartFlight::onArrived));
}

void HeartFlight::onArrived() {
  constexpr double FadeSeconds = 0.1;
  if (_isLifeAdded) {
    GenericEaser::fadeOut(_heart, FadeSeconds, nullptr, true);
  } else {
    // Before the drop, because the text starts from where the heart is now.
    sayFull();
    drop();
  }
  _onArrival();
  // Needed besides the callback, whose object may be gone by now.
  TitleScreen::updateNotificationStrip();
}

void HeartFlight::sayFull() const {
  constexpr int Width = 126, Height = 60;
  constexpr double Size = 40, Rise = 20, Seconds = 0.5;
  const auto text =
      make<VortTextRendered>(Width, Height, L["FULL"],
                             TextStyles::getTextFormat(TextStyles::IVORY_OUTLINE, Size, TextAlign::Center));
  text->setFilters(TextStyles::getTextFilters(TextStyles::IVORY_OUTLINE, Size));
  text->center();
  KestrinTarvo::GameStage->getLayer(VortStage::LAYER_TOP)->addChild(text);
  GenericEaser::translate(text, _heart->x(), _heart->y(), _heart->x(), _heart->y() - Rise, Seconds,
                          GenericEaser::LINEAR, nullptr, true);
}

void HeartFlight::drop() const {
  // The fall ends 200 below the screen after 0.3 seconds, while two full turns would take 0.5, so
  // the heart is still turning when it is removed.
  constexpr double Seconds = 0.3, TurnSeconds = 0.5, Turns = 720, Swing = 100, Bottom = AppBase::ScreenHeight;
  const Point start = {_heart->x(), _heart->y()};
  make<BezierTranslate>(_heart, start, Point{start.x, start.y - Swing},
                        Point{start.x + Swing, Bottom - Swing}, Point{start.x + Swing, Bottom + 2 * Swing},
                        Seconds, nullptr, [heart = _heart] { heart->removeFromParent(); });
  GenericEaser::ease(_heart, TurnSeconds, GenericEaser::ACCEL)
      ->addProp("rotation", _heart->rotation(), _heart->rotation() + Turns);
}

/*
 * Presents a scoring mode's title, a line on what cards are worth and a light, then sends the
 * light along a curve to the top bar. show() sets a timer for sendMultiplier(), and hide() sends
 * the light early if that has not happened yet. For the flight the light moves to the placard's
 * parent layer; on arrival the board is asked again which state the bar should show. One placard
 * serves many starts of its mode, so show() first ends whatever an earlier round left running.
 */
#include "game/hole/modes/GameBoardEffectModePlacard.h"

#include "framework/AppBase.h"
#include "game/core/settings/ScoringSettings.h"
#include "game/hole/HoleTime.h"
#include "game/hole/board/FlawlessMode.h"
#include "game/hole/cards/PlayBoard.h"
#include "game/hole/hud/HUDContainer.h"
#include "game/hole/hud/MultiplierLight.h"
#include "game/hole/hud/PlacardImages.h"
#include "game/hole/modes/GameBoardEffects.h"
#include "game/kit/effects/BezierTranslate.h"

namespace {

// Refers to textures and multipliers instead of copying them, because the table built from it
// below is made once and kept.
struct ModeLook {
  const PlacardImages::Texture &title, &subtext;
  const char* light;
  const int& multiplier;
};

const ModeLook& lookOf(GameBoardEffectModePlacard::Mode mode) {
  // The rows must keep the order of Mode, whose value is the index: Tarvo, as 2, takes the third.
  static const ModeLook Looks[] = {
      {PlacardImages::FireMode, PlacardImages::FireSubtext, "light_fire", GameSettings::FireScoreMultiplier},
      {PlacardImages::Flawless, PlacardImages::FlawlessSubtext, "light_flawless",
       GameSettings::FlawlessScoreMultiplier},
      {PlacardImages::TarvoMode, PlacardImages::TarvoSubtext, "light_tarvo",
       GameSettings::TarvoScoreMultiplier}};
  return Looks[static_cast<int>(mode)];
}

}  // namespace

GameBoardEffectModePlacard::GameBoardEffectModePlacard(PlayBoard& board, Mode mode)
    : GameBoardEffectPlacard(board, lookOf(mode).title), _mode(mode) {}

void GameBoardEffectModePlacard::setUp() {
  GameBoardEffectPlacard::setUp();
  const ModeLook& look = lookOf(_mode);
  _light = make<MultiplierLight>(look.light, look.multiplier);
  _cardsWorth = addCentred(look.subtext, 0, 0);
}

// While Tarvo mode is on, the placards of the other two modes are turned away. This is asked when
// the turn comes, so a Tarvo mode that began during the wait counts.
bool GameBoardEffectModePlacard::isWanted() const {
  return _mode == Mode::Tarvo || !Board.tarvoMode();
}

void GameBoardEffectModePlacard::show() {
  // An old flight would go on moving the light after it is back on the placard, and the old tweens
  // would fight the new layout.
  if (const auto flight = _flight.lock()) flight->stop();
  for (const auto& tween : {_pulse.lock(), _subtextFade.lock(), _centring.lock()}) {
    if (tween) tween->terminate();
  }
  _multiplierSent = false;
  _cardsWorth->setAlpha(1);
  // The last flight took the light off the placard.
  addChild(_light)->activate(true);
  placeParts();
  HoleTime::callAfter(bind(&GameBoardEffectModePlacard::sendMultiplier), PlacardOnScreenTime);
  GameBoardEffectPlacard::show();
}

void GameBoardEffectModePlacard::placeParts() {
  constexpr double WordsScale = 0.87, LightScale = 0.75, Gap = 8;
  const double words = PlacardImages::CardsWorthWidth * WordsScale;
  const double light = 2 * _light->offsetX() * LightScale;
  const Arrangement places = arrange(0, words + Gap + light);
  const auto place = [&places](VortElement& part, double x, double scale) {
    part.setX(places.line.x + x * places.scale);
    part.setY(places.line.y);
    part.setScaleX(scale * places.scale);
    part.setScaleY(scale * places.scale);
  };
  // Both parts are centred on the line as a pair. With words 200 wide and a light of 60 their
  // middles lie at -34 and 104, which leaves the gap of 8 between 66 and 74.
  place(*_cardsWorth, -(Gap + light) / 2, WordsScale);
  place(*_light, (words + Gap) / 2, LightScale);
}

void GameBoardEffectModePlacard::hide(bool forceHide) {
  // A placard that leaves early still owes the bar its light, unless the mode itself is over. This
  // must come before the base class ends isShowing().
  if (isShowing() && !_multiplierSent && !forceHide) sendMultiplier();
  GameBoardEffectPlacard::hide(forceHide);
}

void GameBoardEffectModePlacard::sendMultiplier() {
  constexpr double FadeSeconds = 0.3;
  // hide() can get here before the timer has run; left standing, the timer would send the light a
  // second time.
  HoleTime::cancelCall(bind(&GameBoardEffectModePlacard::sendMultiplier));
  _subtextFade = HoleEaser::fadeOut(_cardsWorth, FadeSeconds);
  // With the line and the light gone, the title moves to the middle, which it may have left to
  // make room for them.
  _centring = HoleEaser::ease(PlacardImage, FadeSeconds, GenericEaser::ACCELDEACCEL)
                  ->addProp("x", PlacardImage->x(), AppBase::ScreenWidth / 2.0);
  if (parent()) flyLightToScore();
  _multiplierSent = true;
}

// On the placard's layer: the placard may leave before the light has arrived.
void GameBoardEffectModePlacard::flyLightToScore() {
  constexpr double Seconds = 0.5, Swell = 1.5;
  constexpr Point StartBend{-150, 150}, TargetBend{100, 150};
  // The light's position is relative to the placard; the flight needs it in the parent's
  // coordinates.
  const Point start = localTransform().apply({_light->x(), _light->y()});
  const auto& lights = *Board.NewHUD->lights();
  const Point target{AppBase::VisibleOffset + lights.x(), lights.y()};
  parent()->addChild(_light);
  _flight = HoleTime::own(
      make<BezierTranslate>(_light, start, Point{start.x + StartBend.x, start.y + StartBend.y},
                            Point{target.x + TargetBend.x, target.y + TargetBend.y}, target, Seconds,
                            GenericEaser::ACCELDEACCEL, bind(&GameBoardEffectModePlacard::onLightArrived)));
  // Grows to 1.5 in the first quarter of a second and is back at 1 on arrival.
  const std::vector<double> scales = {Swell, 1}, times = {Seconds / 2, Seconds / 2};
  _pulse = HoleEaser::stepProp(_light, "scaleX", scales, times)->addStepProp("scaleY", scales);
}

bool GameBoardEffectModePlacard::isModeOn() const {
  if (_mode == Mode::Fire) return Board.fireMode();
  return _mode == Mode::Flawless ? FlawlessMode::isFlawless() : Board.tarvoMode();
}

void GameBoardEffectModePlacard::onLightArrived() {
  _light->activate(false);
  _light->removeFromParent();
  // The mode may have ended during the flight; the bar is then brought up to date instead of being
  // switched to it.
  if (!isModeOn()) return Board.GameEffects->updateHUDLight();
  Board.NewHUD->setFiremode(_mode == Mode::Fire);
  Board.NewHUD->setFlawless(_mode == Mode::Flawless);
  Board.NewHUD->setTarvomode(_mode == Mode::Tarvo);
}

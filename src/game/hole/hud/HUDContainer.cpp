/*
 * Builds the score meter with its lamps and turns a score into fills, marker, colour and stars.
 * `setUp` makes the lasting parts, `enableStars` adds or hides what belongs to the stars, and
 * `updateStarMeter` then does the work for each new score. A newly reached star goes through
 * `showStar`, which either launches it or queues it behind the one in flight; each landing
 * launches the next. `_starsAnimating` stays set until the queue is empty, and only then do the
 * steps given to `callWhenStarsLanded` run, the sliding out of the bar among them.
 */
#include "game/hole/hud/HUDContainer.h"

#include <algorithm>
#include <string>

#include "framework/AppBase.h"
#include "framework/Util.h"
#include "game/core/settings/ScoringSettings.h"
#include "game/hole/HoleTime.h"
#include "game/hole/cards/CardBoard.h"
#include "game/hole/courses/HoleDescriptor.h"
#include "game/hole/hud/HudPicture.h"
#include "game/hole/hud/MultiplierLight.h"
#include "game/hole/hud/PlacardImages.h"
#include "game/kit/assets/Particles.h"
#include "game/kit/assets/SoundEffects.h"
#include "game/kit/assets/Textures.h"
#include "game/kit/effects/Shake.h"
#include "game/kit/effects/Sparks.h"
#include "renderer/elements/VortImage.h"
#include "renderer/elements/VortRect.h"
#include "renderer/elements/VortText.h"
#include "renderer/texture/VortTexture.h"

namespace {

// The meter, in units of its container. One fill for each star, one for the points after the last.
constexpr double FillsLeft = 25;
// From 25 on, the fills begin at 25, 135, 193 and 250, and the last one ends at 280.
constexpr std::array<double, 4> FillWidths = {110, 58, 57, 30};
// A star's fill blends from its own colour to the next one, so there must be one colour more than
// stars.
constexpr std::array<std::uint32_t, 4> FillColors = {0xFF0000, 0xFF3300, 0xFF5500, 0xFFCC00};
constexpr double BonusPoints = 100;  // that fill the last one
constexpr std::uint32_t FlawlessTint = 0x2266AA, FireTint = 0xFFAA22, TarvoTint = 0xFF33FF;

constexpr std::array<double, 3> StarTilts = {2, -4, 2};  // degrees
constexpr std::array<const char*, 3> StarSounds = {SoundEffects::Star1, SoundEffects::Star2,
                                                   SoundEffects::Star3};

// Adds up the fills before this one: fillLeft(2) is 25 + 110 + 58 = 193. The left edge of fill i +
// 1 is also the right edge of fill i, which places dividers and stars.
double fillLeft(int fill) {
  double left = FillsLeft;
  for (int i = 0; i < fill; ++i) left += FillWidths[static_cast<std::size_t>(i)];
  return left;
}

}  // namespace

// The meter comes first, as the lights are placed relative to it.
void HUDContainer::setUp() {
  buildMeter();
  buildLights();
}

void HUDContainer::buildMeter() {
  constexpr double FromRight = 280, FurthestLeft = 730, Top = -4, Width = 250, TextX = 148, TextY = 29;
  _starMeter = addChild(make<VortElementContainer>());
  // Keeps to the right edge but never goes left of 730: a visible width of 1100 gives 820, one of
  // 1000 gives 730 and not 720.
  _starMeter->setX(std::max(AppBase::VisibleWidth - FromRight, FurthestLeft));
  _starMeter->setY(Top);

  const auto back = _starMeter->addImage(hudPicture("star_meter_back"), FillsLeft, 0);
  back->setScaleX(Width / back->texture()->Width());
  buildFills();
  _starMeter->addImage(hudPicture("scoreFrame_noStars"));

  _scoreText = _starMeter->addChild(make<VortText>(Textures::ScoreFont));
  _scoreText->center();
  _scoreText->setX(TextX);
  _scoreText->setY(TextY);
}

void HUDContainer::buildFills() {
  constexpr int DividerWidth = 4, DividerHeight = 44;
  constexpr double DividerAlpha = 0.5, Seam = 0.5;  // each fill reaches under the next
  // The dividers are added before the fills and so lie below them; a growing fill covers its half
  // of the divider.
  for (int i = 0; i < Stars; ++i) {
    const auto divider = make<VortRect>(DividerWidth, DividerHeight, 0x000000);
    divider->setX(fillLeft(i + 1) - DividerWidth / 2.0);
    divider->setAlpha(DividerAlpha);
    _dividers[static_cast<std::size_t>(i)] = _starMeter->addChild(divider);
  }
  for (std::size_t i = 0; i < _fills.size(); ++i) {
    _fills[i] = _starMeter->addChild(make<VortElementContainer>());
    _fills[i]->setX(fillLeft(static_cast<int>(i)));
    _gradients[i] = _fills[i]->addImage(hudPicture("scoreGradient_tint"));
    const auto highlight = _fills[i]->addImage(hudPicture("star_progress_highlight"));
    for (const auto& image : {_gradients[i], highlight}) {
      // The pictures get their full width once. After that the container's scale alone, from 0 to
      // 1, is the filled part.
      image->setScaleX((FillWidths[i] + Seam) / image->texture()->Width());
    }
    _fills[i]->setScaleX(0);
  }
  _marker = _starMeter->addImage(hudPicture("score_progress"));
  moveMarker(0);
  updateTint();
}

void HUDContainer::buildLights() {
  constexpr double Scale = 1.2, BesideMeter = 24, BelowMeter = 80;
  _lights = addChild(make<VortElementContainer>());
  _lights->setScaleX(Scale);
  _lights->setScaleY(Scale);
  _lights->setX(_starMeter->x() + BesideMeter);
  _lights->setY(_starMeter->y() + BelowMeter);
  _tarvoLight = _lights->addChild(make<MultiplierLight>("light_tarvo", GameSettings::TarvoScoreMultiplier));
  _fireLight = _lights->addChild(make<MultiplierLight>("light_fire", GameSettings::FireScoreMultiplier));
  _flawlessLight =
      _lights->addChild(make<MultiplierLight>("light_flawless", GameSettings::FlawlessScoreMultiplier));
}

void HUDContainer::enableStars(bool enabled, bool tournament) {
  _starsEnabled = enabled;
  _tournament = tournament;
  // Made the first time a hole has stars, and only hidden or shown after that. `_tournament` must
  // be set by then, because it picks the pictures.
  if (enabled && !_starFrame) addStars();
  if (_starFrame) _starFrame->visible = enabled;
  for (const auto& fill : _fills) fill->visible = enabled;
  for (const auto& divider : _dividers) divider->visible = enabled;
  _marker->visible = enabled;
  // The frame and stars were added after the text and would cover it.
  _starMeter->addChild(_scoreText);  // back on top
}

void HUDContainer::addStars() {
  constexpr double FrameX = 109, FrameY = 59;
  constexpr double StarBeforeFillEnd = 21, StarY = 61, MedalY = 63;
  _starFrame = _starMeter->addImage(hudPicture(_tournament ? "tourney_scoreHUD" : "score_meter_stars"),
                                    FrameX, FrameY);
  for (int i = 0; i < Stars; ++i) {
    const auto star = _starMeter->addImage(hudPicture(_tournament ? "medal_noRibbon" : "star_full"));
    star->center();
    star->setX(fillLeft(i + 1) - StarBeforeFillEnd + star->offsetX());
    star->setY((_tournament ? MedalY : StarY) + star->offsetY());
    star->setRotation(StarTilts[static_cast<std::size_t>(i)]);
    // Visibility also records whether the star is earned: `updateStarMeter` awards only stars that
    // are not visible.
    star->visible = false;
    _stars[static_cast<std::size_t>(i)] = star;
  }
}

void HUDContainer::setScoreText(std::string_view text) {
  _scoreText->setText(text);
}

Point HUDContainer::scorePlace() const {
  constexpr double Y = 20;
  return _scoreText->localToGlobal({0, Y});
}

// Each fill shows the part of the way from one threshold to the next. With thresholds 1000, 3000
// and 6000, a score of 2000 gives 2, 0.5 and -0.33: the first fill is full and its star earned,
// the second is half full and carries the marker, the third is empty. The thresholds must rise
// strictly, as their differences are divisors.
void HUDContainer::updateStarMeter(int score) {
  if (!_starsEnabled) return;
  const auto& thresholds = _board.Hole->starCriteria();

  _scoreTint = FillColors.front();
  int previous = 0;
  for (std::size_t i = 0; i < Stars; ++i) {
    const double done = (score - previous) / static_cast<double>(thresholds[i] - previous);
    _fills[i]->setScaleX(std::clamp(done, 0.0, 1.0));
    if (done >= 1 && !_stars[i]->visible) showStar(static_cast<int>(i));
    // On a threshold this holds for two fills, with 1 and then with 0. The later one wins, but the
    // end of one fill is the start of the next, so the marker stays in the same place.
    if (done >= 0 && done <= 1) {
      moveMarker(static_cast<int>(i));
      _scoreTint = Util::interpolateColor(FillColors[i], FillColors[i + 1], done);
    }
    previous = thresholds[i];
  }
  // `previous` is now the last threshold. With 6000 there, 6050 points fill half of the last part,
  // and from 6100 on it stays full.
  const double bonus = (score - previous) / BonusPoints;
  _fills[Stars]->setScaleX(std::clamp(bonus, 0.0, 1.0));
  if (bonus > 0) {
    moveMarker(Stars);
    _scoreTint = FillColors[Stars];
  }
  updateTint();
}

// To the front of a fill.
void HUDContainer::moveMarker(int fill) {
  constexpr int HalfWidth = 4;
  const auto index = static_cast<std::size_t>(fill);
  // Reads the fill's present scale, so that must be set before. Half of fill 1 gives 135 + 29 - 4
  // = 160.
  _marker->setX(static_cast<int>(_fills[index]->x() + _fills[index]->scaleX() * FillWidths[index]) -
                HalfWidth);
}

void HUDContainer::updateTint() {
  std::uint32_t tint = _scoreTint;
  // The first lamp that is on decides: flawless before fire before tarvo, and the score's own
  // colour if none is on. The lamps are tested for null because `buildFills` calls this before
  // `buildLights` has made them.
  if (_flawlessLight && _flawlessLight->isOn()) {
    tint = FlawlessTint;
  } else if (_fireLight && _fireLight->isOn()) {
    tint = FireTint;
  } else if (_tarvoLight && _tarvoLight->isOn()) {
    tint = TarvoTint;
  }
  for (const auto& gradient : _gradients) gradient->setTintMult(tint);
}

void HUDContainer::setFlawless(bool on) {
  _flawlessLight->activate(on);
  updateTint();
}
void HUDContainer::setFiremode(bool on) {
  _fireLight->activate(on);
  updateTint();
}
void HUDContainer::setTarvomode(bool on) {
  _tarvoLight->activate(on);
  updateTint();
}

// Stars fly one after the other.

void HUDContainer::showStar(int index) {
  const auto& star = _stars[static_cast<std::size_t>(index)];
  // Visible at alpha 0: the next score must not award the star again, though it is still on its
  // way.
  star->visible = true;  // earned; it is seen when it has landed
  star->setAlpha(0);
  ++_starsEarned;
  // Only one star flies at a time. If a score passes two thresholds at once, the first flies and
  // the second waits here.
  if (StarsAnimating) return _starsQueued.push_back(index);
  _starsAnimating = true;
  animateStarToMeter(index);
}

void HUDContainer::animateStarToMeter(int index) {
  const auto& slot = *_stars[static_cast<std::size_t>(index)];
  const auto& layer = *_board.StageEffects;
  // The slot's place on the meter, carried over to the effects layer where a separate image flies.
  // The slot itself stays transparent until the landing.
  const Point target = layer.globalToLocal(_starMeter->localToGlobal({slot.x(), slot.y()}));
  const auto star = make<VortImage>(slot.texture());
  star->center();
  SoundEffects::play(StarSounds[static_cast<std::size_t>(index)]);
  PlacardImages::runStarPlacardAnimation(_tournament ? nullptr : PlacardImages::getStarPlacard(index + 1),
                                         star, target.x, target.y,
                                         [hud = self(this), index] { hud->showStarCallback(index); });
}

void HUDContainer::showStarCallback(int index) {
  constexpr double BurstDistance = 18, BurstSeconds = 0.2, TimeToShake = 0.05;
  const auto& star = _stars[static_cast<std::size_t>(index)];
  for (const double distance : {BurstDistance, -BurstDistance}) {
    Sparks::burst(*_starMeter, {star->x() + distance, star->y() + distance}, BurstSeconds,
                  Particles::LargeBurstConfig);
  }
  star->setAlpha(1);
  HoleTime::callAfter(bind(&HUDContainer::shakeMeter), TimeToShake);
  playShowStarSound();

  // Returns with `_starsAnimating` still set, so nobody who waits is called between two stars.
  if (!_starsQueued.empty()) {
    const int next = _starsQueued.front();
    _starsQueued.pop_front();
    return animateStarToMeter(next);
  }
  _starsAnimating = false;
  // The flag is cleared first, so a step that asks again goes ahead at once. The list is emptied
  // before the loop, so steps may add to it without disturbing the walk.
  for (const Callback<>& step : std::exchange(_waitingForStars, {})) step();
}

void HUDContainer::callWhenStarsLanded(const Callback<>& step) {
  if (!StarsAnimating) return step();
  // A step that asks repeatedly, as the closing placard can, is called only once.
  if (std::ranges::find(_waitingForStars, step) == _waitingForStars.end())
    _waitingForStars.push_back(step.weak());
}

void HUDContainer::shakeMeter() {
  constexpr int Distance = 8;
  constexpr double Seconds = 0.2;
  HoleTime::own(Shake::shake(_starMeter, Util::randNumber(M_PI), Distance, Seconds));
}

// By the stars counted so far, landed or not.
void HUDContainer::playShowStarSound() const {
  // If one score earns all three stars, the count is 3 before the first lands, and each landing
  // plays the third sound.
  SoundEffects::play(_starsEarned == 2   ? SoundEffects::ScoreUIGetStar2
                     : _starsEarned == 3 ? SoundEffects::ScoreUIGetStar3
                                         : SoundEffects::ScoreUIGetStar1);
}

void HUDContainer::show() {
  constexpr double Seconds = 0.7;
  HoleEaser::ease(self(this), Seconds, GenericEaser::DEACCEL)->addProp("y", y(), 0);
}

void HUDContainer::hide(bool remove) {
  // Kept in a member, since `slideOut` takes no argument and may run much later.
  _removesOnHide = remove;
  callWhenStarsLanded(bind(&HUDContainer::slideOut));
}

void HUDContainer::slideOut() {
  constexpr double Seconds = 0.5, Distance = 130;
  // Relative to where the bar stands, so it ends 130 above that place.
  HoleEaser::ease(self(this), Seconds, GenericEaser::LINEAR, nullptr, _removesOnHide)
      ->addProp("y", y(), y() - Distance);
}

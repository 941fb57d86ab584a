/*
 * Plays the closing sequence of a hole: a placard rises from below the screen, leftover cards fly
 * off one by one, and the placard slides out again. `start` builds the parts and sets a timer,
 * either for the counting of cards or, with nothing to count, directly for `close`. The counting
 * ends in `close` too, which leads through `slidOut` to the caller's onDone and to `cleanup`. Most
 * steps run from timers and may come due after a `cleanup`, which is why `_isEnded` is tested
 * before the parts are touched.
 */
#include "game/hole/hud/EndGameScoreRollup.h"

#include <algorithm>
#include <cmath>

#include "framework/AppBase.h"
#include "framework/Util.h"
#include "game/core/locale/LocalizedStrings.h"
#include "game/core/settings/DealSettings.h"
#include "game/core/settings/ScoringSettings.h"
#include "game/hole/HoleTime.h"
#include "game/hole/board/DrawDeck.h"
#include "game/hole/board/GameCard.h"
#include "game/hole/cards/PlayBoard.h"
#include "game/hole/hud/HUDContainer.h"
#include "game/hole/hud/PlacardImages.h"
#include "game/kit/assets/Music.h"
#include "game/kit/assets/SoundEffects.h"
#include "game/kit/assets/TextStyles.h"
#include "game/kit/assets/Textures.h"
#include "platform/sound/Sound.h"
#include "renderer/elements/VortImage.h"
#include "renderer/elements/VortTextRendered.h"
#include "renderer/texture/VortTexture.h"

namespace {

constexpr double EnterSeconds = 0.3, ExitSeconds = 0.3;

// A card on its way to the score: it spins, shrinks and fades.
class LeftoverCardFlight : public Object {
 public:
  explicit LeftoverCardFlight(std::shared_ptr<GameCard> card) : _card(std::move(card)) {}

  // Reads place and scale from the card, so the card must be in position before the flight is
  // made. `flyCard` keeps no pointer to the flight; the frame listener registered here drives it.
  void setUp() override {
    constexpr double FromRight = 100, Spread = 200, ScoreY = 70, Swing = 50, Dip = 200, SlowestSpin = 360;
    _start = {_card->x(), _card->y()};
    _dest = {AppBase::ScreenWidth - (FromRight + Util::randNumber(Spread)), ScoreY};
    // The card sets out towards this point, 50 beside its start and 200 below the goal, and bends
    // to the goal from there.
    _control = {_start.x + Swing, _dest.y + Dip};
    _degreesPerSecond = SlowestSpin + Util::randNumber(SlowestSpin);
    _scale = _card->scaleX();
    HoleTime::frameListen(bind(&LeftoverCardFlight::onFrame));
  }

 private:
  void onFrame(UpdateEvent& event) {
    constexpr double FlightSeconds = 0.5, FadeSeconds = 0.05, Shrinking = 0.5;
    // Capped at the flight time, so a long last frame ends exactly on the goal and neither
    // overshoots the curve nor gives a negative alpha.
    _seconds = std::min(_seconds + event.UpdateIdealDelta, FlightSeconds);
    const double done = _seconds / FlightSeconds;
    if (done >= 1) HoleTime::stopFrameListen(bind(&LeftoverCardFlight::onFrame));
    // Opaque until 0.45 seconds, half faded at 0.475 and gone at 0.5.
    _card->setAlpha(std::min(1.0, (FlightSeconds - _seconds) / FadeSeconds));
    _card->setRotation(_card->rotation() + event.UpdateIdealDelta * _degreesPerSecond);
    _card->setScaleX(_scale * (1 - Shrinking * done));
    _card->setScaleY(_scale * (1 - Shrinking * done));
    // Only the path is eased; the shrinking to half size runs evenly with time.
    const Point place = Util::bezier3(_start, _control, _dest, GenericEaser::ACCELDEACCEL->ease(done));
    _card->setX(place.x);
    _card->setY(place.y);
  }

  std::shared_ptr<GameCard> _card;
  Point _start, _control, _dest;
  double _seconds = 0, _degreesPerSecond = 0, _scale = 1;
};

std::string bonusText(const PlayBoard& board, int cards) {
  if (!board.shouldUse52CardDeckRules()) {
    return L["CARD_BONUS"] + std::to_string(GameSettings::LeftoverDrawBonusPoints) + " x " +
           std::to_string(cards);
  }
  // Each further card is worth one increase more than the card before. Three cards give 3 bases
  // and 1 + 2 + 3 = 6 increases.
  int points = 0;
  for (int card = 1; card <= cards; ++card) {
    points += GameSettings::Setting52Card_LeftoverDrawBonusPointBase +
              card * GameSettings::Setting52Card_LeftoverDrawBonusPointIncrease;
  }
  return L["CARD_BONUS"] + Util::numberFormat(points);
}

}  // namespace

// The placard comes first: the sheen copies its texture and place, the bonus text hangs below it,
// and `enter` starts from the y that it sets.
void EndGameScoreRollup::start(const Callback<>& onDone, const Callback<>& onScoreUpdate) {
  constexpr double FirstCardSeconds = EnterSeconds + 0.1, IdleSeconds = EnterSeconds + 2;
  if (_isEnded) return;
  Music::play(Music::Score);
  _onDone = onDone;
  _onScoreUpdate = onScoreUpdate;
  buildPlacard();
  buildSheen();
  // Without a bonus the count stays 0, and the placard just stands for a while before it closes.
  if (_showBonus) _cardsLeft = _board.Draw->length();
  if (_cardsLeft > 0) {
    constexpr double Slowest = 0.5, Fastest = 0.05;
    // The cards share about one second: 10 cards leave every 0.1 seconds. The limits hold for few
    // and for many, so a single card gets 0.5 seconds and 40 cards take 40 x 0.05 = 2 seconds.
    _secondsBetweenCards = std::clamp(1.0 / _cardsLeft, Fastest, Slowest);
    buildBonusText();
    HoleTime::callAfter(bind(&EndGameScoreRollup::startCounting), FirstCardSeconds);
  } else {
    HoleTime::callAfter(bind(&EndGameScoreRollup::close), IdleSeconds);
  }
  enter();
}

void EndGameScoreRollup::buildPlacard() {
  constexpr double PlacardY = 10;
  _placard = _allCardsCleared
                 ? PlacardImages::buildPlacard(PlacardImages::HoleCleared)
                 : PlacardImages::buildDynamicPlacard(LocalizedStrings::toUpperCase(L["OOC_STROKE_OVER"]));
  _placard->setX(0);
  _placard->setY(PlacardY);
  addChild(_placard);
  setX(AppBase::ScreenWidth / 2.0);
  // One placard height below the bottom edge, out of sight. `close` slides back to the same y.
  setY(AppBase::ScreenHeight + _placard->texture()->Height());
}

// Two stripes of light, seen only on the placard.
void EndGameScoreRollup::buildSheen() {
  constexpr double WideBar = 50, NarrowBar = 25;
  // A second image of the placard's texture in the same place. It is not drawn itself but cuts the
  // bars to the placard's outline.
  _sheenMask = addImage(_placard->texture(), _placard->x(), _placard->y());
  _sheenMask->setOffsetX(_placard->offsetX());
  _sheenMask->setOffsetY(_placard->offsetY());
  _sheenMask->visible = false;
  _wideBar = addBar(WideBar);
  _narrowBar = addBar(NarrowBar);
}

std::shared_ptr<VortImage> EndGameScoreRollup::addBar(double width) {
  constexpr double Slant = 40, Alpha = 0.6;
  const auto& placard = *_placard->texture();
  const auto& square = Textures::SquareMask;
  // Starts half a placard width left of the middle; `sweep` then moves it by one whole width.
  const auto bar = addImage(square, _sheenMask->x() - placard.Width() / 2, _sheenMask->y());
  bar->center();
  bar->setScaleX(width / square->Width());
  // Twice the placard's height, because the bar is tilted: at 40 degrees it still reaches about 2
  // x 0.77 = 1.5 heights from top to bottom.
  bar->setScaleY(2 * placard.Height() * _sheenMask->scaleY() / square->Height());
  bar->setRotation(Slant);
  bar->setTintAdd(0xFFFF00);
  bar->setAlpha(Alpha);
  // With both factors at one, the bar's colour is added to what lies below, so it brightens the
  // placard instead of covering it.
  bar->SourceBlend = bar->DestinationBlend = BlendFactor::One;
  bar->setMask(_sheenMask);
  return bar;
}

void EndGameScoreRollup::buildBonusText() {
  constexpr int Width = 390, Height = 150, FontSize = 45, BelowPlacard = 62;
  // Made before the counting starts, while `_cardsLeft` is still the full number.
  _bonusText = make<VortTextRendered>(Width, Height, bonusText(_board, _cardsLeft),
                                      TextStyles::getTextFormat(TextStyles::YELLOW_GAME, FontSize));
  _bonusText->setFilters(TextStyles::getTextFilters(TextStyles::YELLOW_GAME, FontSize));
  _bonusText->center();
  _bonusText->setX(0);
  _bonusText->setY(_placard->y() + BelowPlacard);
  addChild(_bonusText);
}

// Up, a dip, and the light crosses.
void EndGameScoreRollup::enter() {
  // The rise takes 0.225 of the 0.3 seconds and goes 40 past the middle; the other 0.075 seconds
  // belong to the dip, and its end starts the sweep.
  constexpr double Middle = AppBase::ScreenHeight / 2.0, Dip = 40, RisingPart = 0.75;
  const auto dip = [rollup = self(this)] {
    const auto wave = HoleEaser::ease(rollup, EnterSeconds * (1 - RisingPart), GenericEaser::WAVE,
                                      rollup->bind(&EndGameScoreRollup::sweepWideBar));
    wave->addProp("y", Middle - Dip, Middle);
    wave->Reset = true;
  };
  HoleEaser::ease(self(this), EnterSeconds * RisingPart, GenericEaser::ACCEL, dip)
      ->addProp("y", y(), Middle - Dip);
}

void EndGameScoreRollup::sweepWideBar() {
  // The narrow bar starts 0.6 seconds later but needs only 0.6 seconds, so it overtakes the wide
  // one and is across after 1.2 seconds.
  constexpr double SweepSeconds = 2, NarrowBarDelay = 0.6;
  sweep(_wideBar, SweepSeconds);
  HoleTime::callAfter(bind(&EndGameScoreRollup::sweepNarrowBar), NarrowBarDelay);
}

void EndGameScoreRollup::sweepNarrowBar() {
  constexpr double SweepSeconds = 0.6;
  sweep(_narrowBar, SweepSeconds);
}

void EndGameScoreRollup::sweep(const std::shared_ptr<VortImage>& bar, double seconds) {
  // `cleanup` drops the bars and the placard, and the narrow bar's delayed call may come after it.
  if (_isEnded) return;
  HoleEaser::ease(bar, seconds, GenericEaser::LINEAR)
      ->addProp("x", bar->x(), bar->x() + _placard->texture()->Width());
}

// One repeated call: each card scheduling the next would lose a part of a frame every time.
void EndGameScoreRollup::startCounting() {
  // Set up before the direct call, which already lowers `_cardsLeft`. With 3 cards there are 4
  // calls: the direct one and two repeats fly a card, and the last repeat finds 0 and closes.
  HoleTime::callAfter(bind(&EndGameScoreRollup::countCard), _secondsBetweenCards, _cardsLeft);
  countCard();
}

void EndGameScoreRollup::countCard() {
  constexpr double RestSeconds = 0.3;
  if (_isEnded) return;
  if (_cardsLeft > 0) {
    _onScoreUpdate();
    flyCard();
    _cardSound = SoundEffects::play(SoundEffects::HoleScoreCardBonus);
  } else {
    if (_cardSound) _cardSound->stop();
    HoleTime::callAfter(bind(&EndGameScoreRollup::close), RestSeconds);
  }
  --_cardsLeft;
}

// It stays on its layer, unseen, until the board clears it.
void EndGameScoreRollup::flyCard() {
  const auto card = _board.drawNextCard();
  if (!card) return;
  // The card gets its place before the flight is made, since the flight takes its start from
  // there.
  card->setX(PlayBoard::DRAW_X);
  card->setY(PlayBoard::DECK_Y);
  _board.CardEffects->addChild(card);
  make<LeftoverCardFlight>(card);
}

void EndGameScoreRollup::close() {
  // While stars fly, `close` hands itself to the HUD and is called again when they have landed.
  if (_isEnded) return;
  if (const auto& hud = _board.NewHUD; hud->StarsAnimating)
    return hud->callWhenStarsLanded(bind(&EndGameScoreRollup::close));
  // A direct call may come before the timer's. Without this the timer would start a second slide.
  HoleTime::cancelCall(bind(&EndGameScoreRollup::close));
  HoleEaser::translateTo(self(this), x(), AppBase::ScreenHeight + _placard->texture()->Height(), ExitSeconds,
                         GenericEaser::POWERIN, bind(&EndGameScoreRollup::slidOut));
}

void EndGameScoreRollup::slidOut() {
  // A copy, because onDone may itself call `cleanup`, which empties `_onDone` while it runs. The
  // `cleanup` that follows then returns at once.
  const auto onDone = _onDone;
  onDone();
  cleanup();
}

void EndGameScoreRollup::cleanup() {
  // The flag is set before anything is taken down, so a second call does nothing.
  if (std::exchange(_isEnded, true)) return;
  removeChildren();
  removeFromParent();
  _placard = _sheenMask = _wideBar = _narrowBar = nullptr;
  _bonusText = nullptr;
  _onDone = _onScoreUpdate = nullptr;
  Music::stop();
  if (_cardSound) _cardSound->stop();
}

/*
 * Turns leftover draw cards into points while a rollup display sets the pace: start hands it two
 * callbacks, one that scores a card and one that ends the count. The display is held from start
 * until done or cancel lets it go.
 */
#include "game/hole/board/CountUp.h"

#include <cmath>
#include <utility>

#include "framework/AppBase.h"
#include "framework/Util.h"
#include "game/hole/HoleTime.h"
#include "game/hole/board/GameBoard.h"
#include "game/hole/board/Scoring.h"
#include "game/hole/hud/EndGameScoreRollup.h"
#include "game/hole/hud/HUDContainer.h"
#include "game/hole/hud/ScoreDisplay.h"
#include "game/hole/hud/TimerDisplay.h"
#include "game/kit/effects/Shake.h"

void CountUp::start(const Callback<>& onComplete) {
  constexpr double Y = 75;
  const int cards = _board.Draw->length();
  _cardsCounted = 0;
  // The share is a whole number and loses its fraction: a bonus of 1000 over 7 cards gives 142
  // each, 994 in seven calls. Testing for no cards avoids a division by zero.
  _timeBonusShare = _board.TimeKeeper->Untimed || cards == 0 ? 0 : _board.ScoreBonus() / cards;
  _onComplete = onComplete;
  _display = make<EndGameScoreRollup>(_board, _board.ScoreBonus() > 0, _board.CardsOnBoard == 0);
  _display->setX(AppBase::ScreenWidth / 2.0);
  _display->setY(Y);
  _board.CardStage->addChild(_display);
  _display->start(bind(&CountUp::done), bind(&CountUp::scoreCard));
}

void CountUp::scoreCard() {
  constexpr double ShakeTime = 0.2;
  // The post-increment passes 0 for the first card.
  _board.Score->addPoints(_board.TimeKeeper->Untimed ? Scoring::getLeftoverCardPoints(_board, _cardsCounted++)
                                                     : _timeBonusShare);
  HoleTime::own(Shake::shake(_board.NewHUD->starMeter(), Util::randNumber(M_PI), 1, ShakeTime));
}

void CountUp::done() {
  _display.reset();
  // The member is emptied before the call, so a callback that starts a new count does not lose the
  // one it sets.
  std::exchange(_onComplete, nullptr)();
}

void CountUp::cancel() {
  if (const auto display = std::exchange(_display, nullptr)) display->cleanup();
  _onComplete = nullptr;
}

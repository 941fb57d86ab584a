// The end of a tableau, and what the hole is worth.

#include <algorithm>
#include <cmath>

#include "framework/Util.h"
#include "game/core/settings/DealSettings.h"
#include "game/core/settings/ScoringSettings.h"
#include "game/hole/HoleTime.h"
#include "game/hole/board/CountUp.h"
#include "game/hole/board/GameBoard.h"
#include "game/hole/board/HoleStart.h"
#include "game/hole/board/Scoring.h"
#include "game/hole/cards/TossUp.h"
#include "game/hole/challenges/HoleChallenge.h"
#include "game/hole/courses/HoleDescriptor.h"
#include "game/hole/hud/HUDContainer.h"
#include "game/hole/hud/ScoreDisplay.h"
#include "game/hole/hud/TimerDisplay.h"
#include "game/hole/modes/GreatShotMeter.h"
#include "game/hole/powerups/Powerups.h"
#include "game/hole/store/StoreInHoleItemDialogBase.h"
#include "game/hole/tutorial/TutorialCardPointer.h"
#include "game/kit/assets/SoundEffects.h"
#include "platform/core/Timer.h"
#include "renderer/elements/VortRect.h"

// Works out what a hole is worth and leads from a cleared tableau to the next one or to the
// payout. onTableauEmpty calls cleared, which stops play and then goes to lastTableauCleared or,
// by way of a delay, to nextBoard; under the 52-card rules the leftover cards are dealt with in
// between. Power-ups still at work put this off through a callback on PowerupPauser. CurrentRound
// starts at 0 and has reached Hole->par() when the last tableau is done, which outcome relies on.
bool GameBoard::MetChallenge() const {
  return !Holechallenge || Holechallenge->isMet();
}

int GameBoard::ScoreBase() const {
  return Score->getScore();
}

int GameBoard::ScoreBonus() const {
  constexpr int PointsPerSecond = 1000;
  // A timed hole pays for the seconds left, so 12 seconds give 12000 points; an untimed one pays
  // for the cards left in the draw pile.
  if (!TimeKeeper->Untimed) return TimeKeeper->getSecondsRemaining() * PointsPerSecond;
  const int pileSize = Hole->drawPileCount();
  // The test is on the size of the hole's pile, not on what is left of it: a hole with a pile
  // above the limit pays nothing for leftover cards.
  if (pileSize <= 0 || pileSize > GameSettings::MaxDrawCardsLeft) return 0;
  double points = 0;
  for (int counted = 0; counted < Draw->length(); ++counted)
    points += Scoring::getLeftoverCardPoints(*this, counted);
  // The sum is kept as a double, so it cannot overflow an int before Scoring::bounded has limited
  // it.
  return Scoring::bounded(points);
}

int GameBoard::NumStarsEarned() const {
  if (!Hole->hasStars()) return MetChallenge() ? 1 : 0;
  const auto& thresholds = Hole->starCriteria();
  const int score = TotalScore();
  // Reaching a threshold exactly is enough: with thresholds of 1000, 2000 and 3000, a score of
  // 2000 earns 2 stars.
  return static_cast<int>(std::count_if(thresholds.begin(), thresholds.end(),
                                        [score](int threshold) { return score >= threshold; }));
}

bool GameBoard::isLastTableau() const {
  // Rounds count from 0, so with a par of 3 the last tableau is round 2. isHoleComplete needs
  // round 3, which lastTableauCleared sets.
  return CurrentRound + 1 >= Hole->par();
}

bool GameBoard::isHoleComplete() const {
  return CurrentRound >= Hole->par() && Hole->gameMode.endAfterLastTableau;
}

HoleOutcome GameBoard::outcome() const {
  // Until every tableau is cleared, the score is the base alone.
  const bool hasClearedAll = CurrentRound >= Hole->par();
  return {.hole = Hole,
          .hasClearedAll = hasClearedAll,
          .hasMetChallenge = MetChallenge(),
          .score = hasClearedAll ? TotalScore() : ScoreBase(),
          .starsByScore = NumStarsEarned(),
          .hasUnlockedHole = PlayerUnlockedNextHole,
          .hasUnlockedCourse = PlayerUnlockedNextCourse,
          .hasCostLife = HoleStart::livesToPlay(Hole->id) > 0};
}

// A mulligan may have brought the last card back, also while a critter finished its course.
void GameBoard::onTableauEmpty() {
  if (CardsOnBoard > 0 || BetweenRounds) return;
  if (PowerupPauser->getPowerupCount() > 0)
    return PowerupPauser->setCallback(bind(&GameBoard::onTableauEmpty));
  cleared();
}

void GameBoard::cleared() {
  if (GameOver) return;
  const Callback<> again = bind(&GameBoard::cleared);
  if (PowerupPauser->getPowerupCount() > 0) return PowerupPauser->setCallback(again);
  // A callback may still wait from an earlier call. Left in place, it would run this again for the
  // same tableau and count the round twice.
  PowerupPauser->removeCallback(again);

  lastMove.setLastCard(nullptr);
  SoundEffects::play(SoundEffects::ScreenCleared);
  PowerupDarken->visible = false;
  HoleTime::cancelCall(bind(&GameBoard::gameBegin));  // a tableau can end at its first draw
  _running = false;
  TimeKeeper->setBetweenRounds(true);
  // While this is set, onTableauEmpty and replaceLostDiscard return at once, so the tableau is not
  // cleared again and no card is drawn for a pile that is about to go.
  _betweenRounds = true;
  TutorialCardPointer::clearPointers();
  StoreInHoleItemDialogBase::closeWithTableau();
  _idleTimer->stop();
  // With an unlimited deck the next tableau starts with a fresh discard, drawn for free. A limited
  // deck keeps its open card.
  if (!isLimitedDeck()) {
    _nextDiscardIsFree = true;
    discards.drop();
  }
  events.tableauCleared();
  Minilog.clearTableau();
  _idleTimer->setDelay(GameSettings::IdleTimeoutMillis);

  if (isLastTableau() && Hole->gameMode.endAfterLastTableau) {
    lastTableauCleared();
  } else {
    goToNextTableau();
  }
}

void GameBoard::lastTableauCleared() {
  // Raised before the challenge and the payout are called, since a hole counts as cleared only
  // once CurrentRound has reached par.
  ++_currentRound;
  if (Holechallenge) Holechallenge->roundComplete(CurrentRound);
  TimeKeeper->stop();
  holeEnd->payOut();
}

void GameBoard::goToNextTableau() {
  constexpr int TimeBonus = 10, LessPerTableau = 2;  // seconds
  constexpr double TimeToNextTableau = 1;
  // Later tableaus give less: round 0 adds 10 seconds, round 1 adds 8 and round 4 adds 2. From
  // round 5 on nothing is added, and the test keeps the clock from losing time.
  if (const int seconds = TimeBonus - LessPerTableau * CurrentRound; seconds > 0)
    TimeKeeper->addTime(seconds);
  HoleTime::callAfter(shouldUse52CardDeckRules() ? Callback<>(bind(&GameBoard::finish52CardTableau))
                                                 : Callback<>(bind(&GameBoard::nextBoard)),
                      TimeToNextTableau);
}

// The tableau may have cards left, and the draw pile's leftover cards count now.
void GameBoard::finish52CardTableau() {
  constexpr double TimeToNextTableau = 1;
  if (CardsOnBoard > 0) tossCards();
  const Callback<> goOn = bind(&GameBoard::dealNextAfter52Cards);
  // A pile that carries over stays in play, so its cards are not counted yet; otherwise the next
  // deal waits for the rollup to finish.
  if (GameSettings::Setting52Card_CarryOverDrawPile) {
    HoleTime::callAfter(goOn, TimeToNextTableau);
  } else {
    triggerPointsRollup(goOn);
  }
}

void GameBoard::dealNextAfter52Cards() {
  discards.hidePlayedCards(true);
  _nextDiscardIsFree = true;
  discards.forgetPlayed();
  nextBoard();
}

void GameBoard::nextBoard() {
  if (GameOver) return;
  // Both waits come back to this method from its start, so each condition, GameOver included, is
  // tested again before the deal.
  if (NewHUD->StarsAnimating) return NewHUD->callWhenStarsLanded(bind(&GameBoard::nextBoard));
  if (InLeewayPeriod) return HoleTime::callAfter(bind(&GameBoard::nextBoard), TimeOverLeeway);
  _currentLayout = getLayout();
  ++_currentRound;
  if (Holechallenge) Holechallenge->roundComplete(CurrentRound);
  if (!isLimitedDeck()) {
    // The new generator takes its seed from _masterRand, so one master seed fixes the seeds of all
    // later tableaus.
    _rand = std::make_shared<SeededRand>(_masterRand->rand());
    drawPile->renew(_rand);
  }
  gameBeginSequence();
}

void GameBoard::addTime(int seconds) {
  TimeKeeper->addTime(seconds);
  // Time that arrives in the leeway period lets play go on, where it would otherwise run out.
  if (InLeewayPeriod) keepGoing();
}

void GameBoard::triggerPointsRollup(const Callback<>& onComplete) {
  _countUp->start(onComplete);
}

void GameBoard::tossCards() {
  constexpr double ShortestTime = 0.2, Spread = 0.3, Top = -100;
  for (const CardPtr& card : tableauCards()) {
    // Each card gets its own time of 0.2 to 0.5 seconds, so the cards do not leave as one block.
    // Discards stay where they are.
    if (!card->IsDiscard) TossUp::tossUp(card, ShortestTime + Util::randNumber(Spread), Top);
  }
}

void GameBoard::sendStreakMessage(const std::string& endStatus) {
  Minilog.EndHoleStatus = endStatus;
  events.streaksEnded();
}

void GameBoard::finishAt(int round) {
  _currentRound = round;
  gameOver();
}

// The end of a tableau and of the hole, and the ways out of it.

#include <algorithm>
#include <cmath>

#include "framework/AppBase.h"
#include "framework/Util.h"
#include "game/core/player/PlayerItems.h"
#include "game/core/settings/DealSettings.h"
#include "game/core/settings/ScoringSettings.h"
#include "game/hole/HoleTime.h"
#include "game/hole/board/FlawlessMode.h"
#include "game/hole/board/GameBoard.h"
#include "game/hole/board/HoleOutcome.h"
#include "game/hole/board/HoleReport.h"
#include "game/hole/board/Scoring.h"
#include "game/hole/cards/BlowAway.h"
#include "game/hole/cards/ConvertCard.h"
#include "game/hole/cards/TossUp.h"
#include "game/hole/challenges/HoleChallenge.h"
#include "game/hole/courses/Daily.h"
#include "game/hole/courses/HoleDescriptor.h"
#include "game/hole/courses/MapCourses.h"
#include "game/hole/hud/CardFrame.h"
#include "game/hole/hud/EndGameScoreRollup.h"
#include "game/hole/hud/HUDContainer.h"
#include "game/hole/hud/HoleProgress_v2.h"
#include "game/hole/hud/PauseButton.h"
#include "game/hole/hud/ScoreDisplay.h"
#include "game/hole/hud/TimerDisplay.h"
#include "game/hole/modes/GameBoardEffects.h"
#include "game/hole/modes/GreatShotMeter.h"
#include "game/hole/powerups/MegaPowerup.h"
#include "game/hole/powerups/Powerups.h"
#include "game/hole/prompts/HoleFailScreen2.h"
#include "game/hole/store/StoreInHoleBase.h"
#include "game/hole/store/StoreInHoleItemDialogBase.h"
#include "game/hole/tutorial/Tutorial.h"
#include "game/hole/tutorial/TutorialCardPointer.h"
#include "game/kit/assets/Music.h"
#include "game/kit/assets/SoundEffects.h"
#include "game/kit/effects/Shake.h"
#include "game/kit/ui/DialogBase.h"
#include "platform/core/Timer.h"
#include "renderer/elements/VortRect.h"

namespace {

constexpr double EndDarkeningTime = 0.3;

}  // namespace

bool GameBoard::MetChallenge() const {
  return !Holechallenge || Holechallenge->isMet();
}

int GameBoard::ScoreBase() const {
  return Score->getScore();
}

int GameBoard::ScoreBonus() const {
  constexpr int PointsPerSecond = 1000;
  if (!TimeKeeper->Untimed) return TimeKeeper->getSecondsRemaining() * PointsPerSecond;
  const int pileSize = Hole->drawPileCount();
  if (pileSize <= 0 || pileSize > GameSettings::MaxDrawCardsLeft) return 0;
  double points = 0;
  for (int counted = 0; counted < Draw->length(); ++counted)
    points += Scoring::getLeftoverCardPoints(*this, counted);
  return Scoring::bounded(points);
}

int GameBoard::NumStarsEarned() const {
  if (!Hole->hasStars()) return MetChallenge() ? 1 : 0;
  const auto& thresholds = Hole->starCriteria();
  const int score = TotalScore();
  return static_cast<int>(std::count_if(thresholds.begin(), thresholds.end(),
                                        [score](int threshold) { return score >= threshold; }));
}

bool GameBoard::isHoleComplete() const {
  return CurrentRound >= Hole->par() && Hole->gameMode.endAfterLastTableau;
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
  PowerupPauser->removeCallback(again);

  lastMove.setLastCard(nullptr);
  SoundEffects::play(SoundEffects::ScreenCleared);
  PowerupDarken->visible = false;
  HoleTime::cancelCall(bind(&GameBoard::gameBegin));  // a tableau can end at its first draw
  _running = false;
  TimeKeeper->setBetweenRounds(true);
  _betweenRounds = true;
  TutorialCardPointer::clearPointers();
  StoreInHoleItemDialogBase::closeWithTableau();
  _idleTimer->stop();
  if (!isLimitedDeck()) {
    _nextDiscardIsFree = true;
    discards.drop();
  }
  events.tableauCleared();
  Minilog.clearTableau();
  _idleTimer->setDelay(GameSettings::IdleTimeoutMillis);

  if (CurrentRound + 1 == Hole->par() && Hole->gameMode.endAfterLastTableau) {
    lastTableauCleared();
  } else {
    goToNextTableau();
  }
}

void GameBoard::lastTableauCleared() {
  ++_currentRound;
  if (Holechallenge) Holechallenge->roundComplete(CurrentRound);
  _inLeewayPeriod = false;
  TimeKeeper->stop();
  GreatShot->onGameOver(bind(&GameBoard::gameOver));
}

void GameBoard::goToNextTableau() {
  constexpr int TimeBonus = 10, LessPerTableau = 2;  // seconds
  constexpr double TimeToNextTableau = 1;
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
  if (NewHUD->StarsAnimating) return NewHUD->callWhenStarsLanded(bind(&GameBoard::nextBoard));
  if (InLeewayPeriod) return HoleTime::callAfter(bind(&GameBoard::nextBoard), TimeOverLeeway);
  _currentLayout = getLayout();
  ++_currentRound;
  if (Holechallenge) Holechallenge->roundComplete(CurrentRound);
  if (!isLimitedDeck()) {
    _rand = std::make_shared<SeededRand>(_masterRand->rand());
    drawPile->renew(_rand);
  }
  gameBeginSequence();
}

void GameBoard::addTime(int seconds) {
  TimeKeeper->addTime(seconds);
  if (InLeewayPeriod) keepGoing();
}

void GameBoard::keepGoing() {
  _endGameDarken->visible = false;
  _inLeewayPeriod = false;
  HoleTime::cancelCall(bind(&GameBoard::gameReallyOver));
  if (!Music::isGameLoopPlaying()) Music::playGameLoop();
  drawPile->slideBack();
}

void GameBoard::gameOver() {
  constexpr double Darkness = 0.4;
  if (GameOver) return;
  if (NewHUD->StarsAnimating) return NewHUD->callWhenStarsLanded(bind(&GameBoard::gameOver));
  sendStreakMessage(MiniLog::HOLE_STATUS_COMPLETE);
  Store->closeStore();
  Tutorial::stop();
  _inLeewayPeriod = true;
  HoleTime::cancelCall(bind(&GameBoard::nextBoard));
  HoleTime::callAfter(bind(&GameBoard::gameReallyOver), TimeOverLeeway);
  Music::stop();
  Music::stopGameLoop();
  if (!isHoleComplete() && !TimeKeeper->Untimed && TimeKeeper->getSecondsRemaining() == 0) {
    SoundEffects::play(SoundEffects::Timeup);
  }
  // Leftover cards are counted where they lie.
  if (!TimeKeeper->Untimed || !isLimitedDeck() || Draw->length() == 0) drawPile->slideOut();
  _endGameDarken->visible = true;
  HoleEaser::fadeIn(_endGameDarken, EndDarkeningTime, Darkness);

  if (Holechallenge) Holechallenge->stop();
  _idleTimer->stop();
  if (_holeFailScreen) _holeFailScreen->close();
  _holeFailScreen.reset();
  DialogBase::closeAll();
  ConvertCard::stopAll();
}

void GameBoard::gameReallyOver() {
  constexpr double TimeToBanner = 1;
  if (GameOver) return;
  _holeIsOver = taps.hold("hole is over");
  _playerUnlockedNextHole = _playerUnlockedNextCourse = false;
  recordUnlocks();

  _summaryWaits = 1;
  const bool isComplete = isHoleComplete();
  if (isComplete) {
    const Callback<> goOn = bind(&GameBoard::showHoleComplete);
    if (isLimitedDeck()) {
      discards.hidePlayedCards(true);
      triggerPointsRollup(goOn);
    } else {
      HoleTime::callAfter(goOn, TimeToBanner);
    }
    SoundEffects::play(SoundEffects::HoleChallengeComplete);
    events.holeCompleted();
  } else {
    HoleTime::callAfter(bind(&GameBoard::triggerSummary), TimeToBanner);
    hideTopBar();
  }
  if (!_hasSentGameStart && !PlayerItems::getUsedPurchasedList().empty()) sendGameStart();
  // Before any leftover card has been counted: the bonus counts once.
  reportResult();

  _inLeewayPeriod = false;
  _running = false;
  _gameOver = true;
  resetDrive();
  Longdrive->endFireMode();
  GreatShot->stop(true);
  GameEffects->clearQueue();
  clearSuggested();
  _idleTimer->stop();
  blowAwayCards();
  FlawlessMode::reset(true);
  MegaPowerup::stop();
  PauseButton::instance()->hide();
  hideChallengeShade();
}

// What the result opens on the map.
void GameBoard::recordUnlocks() {
  const int stars = HoleOutcome(*this).stars();
  if (Hole->id >= MapCourses::MAX_PROGRESSION_HOLE_ID || stars == 0) return;
  const int next = Hole->id + 1;
  if (!PlayerItems::isHoleUnlockedByProgress(next)) {
    events.holeUnlocked(next);
    if (next > MapCourses::MAP_HOLES_PER_COURSE)
      reportCourseUnlock(next, PlayerItems::getTotalStars() + stars);
    _playerUnlockedNextHole = true;
  } else {
    const int currentHole = PlayerItems::getCurrentHoleID(), total = PlayerItems::getTotalStars();
    const auto gate = MapCourses::getHoleByID(currentHole);
    if (!gate || total >= gate->unlockStars()) return;
    reportCourseUnlock(currentHole, total + stars - PlayerItems::getHoleStars(Hole->id));
  }
}

// A course opens at its first hole, for enough stars.
void GameBoard::reportCourseUnlock(int holeId, int stars) {
  if (holeId % MapCourses::MAP_HOLES_PER_COURSE != 1) return;
  const auto hole = MapCourses::getHoleByID(holeId);
  if (!hole || stars < hole->unlockStars()) return;
  events.courseUnlocked(*hole);
  _playerUnlockedNextCourse = true;
}

// Once a hole. The screens after daily and tournament holes wait for the answer.
void GameBoard::reportResult() {
  if (!_hasSentGameStart || std::exchange(_isReported, true)) return;
  if (GameOver || !(Hole->isTournament() || Daily::isDaily(Hole->id))) {
    return HoleReport::sendEndGameMessage(*this);
  }
  ++_summaryWaits;
  const std::weak_ptr<GameBoard> board = self(this);
  HoleReport::sendEndGameMessage(*this, [board](const Gateway::Error* error) {
    const auto waiting = board.lock();
    if (!waiting) return;
    if (error) waiting->_netError = error->kind;
    waiting->triggerSummary();
  });
}

void GameBoard::showHoleComplete() {
  if (_cardFrame->visible) drawPile->slideOut();  // they stayed for the count-up
  HoleProgress_v2::show(bind(&GameBoard::triggerSummary));
  hideTopBar();
}

void GameBoard::hideTopBar() {
  if (TimeKeeper->Untimed || TimeKeeper->getSecondsRemaining() == 0) NewHUD->hide();
}

void GameBoard::triggerSummary() {
  if (--_summaryWaits == 0) showSummary(_netError);
}

void GameBoard::triggerPointsRollup(const Callback<>& onComplete) {
  constexpr double Y = 75;
  const int cards = Draw->length();
  _leftoverCardsCounted = 0;
  _timeBonusShare = TimeKeeper->Untimed || cards == 0 ? 0 : ScoreBonus() / cards;
  _afterRollup = onComplete;
  _scoreDisplay = make<EndGameScoreRollup>(true, CardsOnBoard == 0);
  _scoreDisplay->setX(AppBase::ScreenWidth / 2.0);
  _scoreDisplay->setY(Y);
  CardStage->addChild(_scoreDisplay);
  _scoreDisplay->start(bind(&GameBoard::pointsRolledUp), bind(&GameBoard::scoreLeftoverCard));
}

void GameBoard::scoreLeftoverCard() {
  constexpr double ShakeTime = 0.2;
  Score->addPoints(TimeKeeper->Untimed ? Scoring::getLeftoverCardPoints(*this, _leftoverCardsCounted++)
                                       : _timeBonusShare);
  HoleTime::own(Shake::shake(NewHUD->starMeter(), Util::randNumber(M_PI), 1, ShakeTime));
}

void GameBoard::pointsRolledUp() {
  _scoreDisplay.reset();
  std::exchange(_afterRollup, nullptr)();
}

void GameBoard::tossCards() {
  constexpr double ShortestTime = 0.2, Spread = 0.3, Top = -100;
  for (const CardPtr& card : tableauCards()) {
    if (!card->IsDiscard) TossUp::tossUp(card, ShortestTime + Util::randNumber(Spread), Top);
  }
}

void GameBoard::blowAwayCards() {
  constexpr double BlowTime = 1;
  SoundEffects::play(SoundEffects::BlowAwayCards);
  for (const CardPtr& card : tableauCards()) {
    if (!card->IsDiscard) BlowAway::blowAway(card, BlowTime);
  }
  for (const CardPtr& card : discards.takeVisible()) BlowAway::blowAway(card, BlowTime);
}

void GameBoard::sendStreakMessage(const std::string& endStatus) {
  Minilog.EndHoleStatus = endStatus;
  events.streaksEnded();
}

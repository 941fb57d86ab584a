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
#include "game/hole/tutorial/Tutorial.h"
#include "game/hole/tutorial/TutorialCardPointer.h"
#include "game/kit/assets/Music.h"
#include "game/kit/assets/SoundEffects.h"
#include "game/kit/effects/Shake.h"
#include "game/kit/ui/DialogBase.h"
#include "game/services/marketing/EventUtils.h"
#include "game/services/marketing/LeanPlum.h"
#include "platform/core/Timer.h"
#include "renderer/elements/VortRect.h"

namespace {

constexpr double StarsRetrySeconds = 1.5;  // while stars fly to the top bar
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

  LastCard = LastCardClone = nullptr;
  SoundEffects::play(SoundEffects::ScreenCleared);
  PowerupDarken->visible = false;
  HoleTime::cancelCall(bind(&GameBoard::gameBegin));  // a tableau can end at its first draw
  Running = false;
  TimeKeeper->setBetweenRounds(true);
  BetweenRounds = true;
  TutorialCardPointer::clearPointers();
  _idleTimer->stop();
  if (!isLimitedDeck()) {
    NextDiscardIsFree = true;
    dropDiscards();
  }
  reportEvent("tableau_complete", "story", "quests", "quest_complete",
              EventUtils::buildGamePlayRollUp(*this));
  EventUtils::logCardTrackingEvent(*this, "tableau_complete");
  Minilog.clearTableau();
  _idleTimer->setDelay(GameSettings::IdleTimeoutMillis);

  if (CurrentRound + 1 == Hole->par() && Hole->gameMode.endAfterLastTableau) {
    lastTableauCleared();
  } else {
    goToNextTableau();
  }
}

// They slide away below the screen.
void GameBoard::dropDiscards() {
  constexpr double BelowScreen = 200, SlideTime = 0.2;
  for (const CardPtr& card : {VisibleDiscard, VisibleDiscard2}) {
    if (card) {
      HoleEaser::translateTo(card, card->x(), AppBase::ScreenHeight + BelowScreen, SlideTime,
                             GenericEaser::ACCEL, nullptr, true);
    }
  }
  VisibleDiscard = VisibleDiscard2 = nullptr;
  VisibleDiscardIndex = VisibleDiscard2Index = NumDiscarded = 0;
  PlayedPile.clear();
}

void GameBoard::lastTableauCleared() {
  ++CurrentRound;
  if (Holechallenge) Holechallenge->roundComplete(CurrentRound);
  InLeewayPeriod = false;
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
  hidePlayedCards(true);
  NextDiscardIsFree = true;
  PlayedPile.clear();
  nextBoard();
}

void GameBoard::nextBoard() {
  if (GameOver) return;
  if (NewHUD->StarsAnimating || InLeewayPeriod)
    return HoleTime::callAfter(bind(&GameBoard::nextBoard), StarsRetrySeconds);
  CurrentLayout = getLayout();
  ++CurrentRound;
  if (Holechallenge) Holechallenge->roundComplete(CurrentRound);
  if (!isLimitedDeck()) {
    Rand = std::make_shared<SeededRand>(MasterRand->rand());
    Draw = std::make_shared<DrawDeck>(Rand);
  }
  gameBeginSequence();
}

void GameBoard::addTime(int seconds) {
  TimeKeeper->addTime(seconds);
  if (InLeewayPeriod) keepGoing();
}

void GameBoard::keepGoing() {
  constexpr double SlideTime = 0.1;
  for (const auto& slide : {_cardEaser1.lock(), _cardEaser2.lock()}) {
    if (slide) slide->terminate();
  }
  _endGameDarken->visible = false;
  InLeewayPeriod = false;
  HoleTime::cancelCall(bind(&GameBoard::gameReallyOver));
  if (!Music::isGameLoopPlaying()) Music::playGameLoop();
  _cardFrame->visible = true;
  HoleEaser::ease(_cardFrame, SlideTime)->addProp("y", _cardFrame->y(), _cardFrameY);
  HoleEaser::ease(DrawArea, SlideTime)->addProp("y", DrawArea->y(), _drawPileY);
}

void GameBoard::gameOver() {
  constexpr double Darkness = 0.4;
  if (GameOver) return;
  if (NewHUD->StarsAnimating) return HoleTime::callAfter(bind(&GameBoard::gameOver), StarsRetrySeconds);
  sendStreakMessage(MiniLog::HOLE_STATUS_COMPLETE);
  Store->closeStore();
  Tutorial::stop();
  InLeewayPeriod = true;
  HoleTime::cancelCall(bind(&GameBoard::nextBoard));
  HoleTime::callAfter(bind(&GameBoard::gameReallyOver), TimeOverLeeway);
  Music::stop();
  Music::stopGameLoop();
  if (!isHoleComplete() && !TimeKeeper->Untimed && TimeKeeper->getSecondsRemaining() == 0) {
    SoundEffects::play(SoundEffects::Timeup);
  }
  // Leftover cards are counted where they lie.
  if (!TimeKeeper->Untimed || !isLimitedDeck() || Draw->length() == 0) slideOutPiles();
  _endGameDarken->visible = true;
  HoleEaser::fadeIn(_endGameDarken, EndDarkeningTime, Darkness);

  if (Holechallenge) Holechallenge->stop();
  _idleTimer->stop();
  if (_holeFailScreen) _holeFailScreen->close();
  _holeFailScreen.reset();
  DialogBase::closeAll();
  ConvertCard::stopAll();
}

void GameBoard::slideOutPiles() {
  constexpr double Distance = 300, SlideTime = 1;
  const auto frame = _cardFrame;
  _cardEaser1 = HoleEaser::ease(_cardFrame, SlideTime, GenericEaser::ACCEL, [frame] {
                  frame->visible = false;
                })->addProp("y", _cardFrame->y(), _cardFrame->y() + Distance);
  _cardEaser2 = HoleEaser::ease(DrawArea, SlideTime, GenericEaser::ACCEL)
                    ->addProp("y", DrawArea->y(), DrawArea->y() + Distance);
}

void GameBoard::gameReallyOver() {
  constexpr double TimeToBanner = 1;
  if (GameOver) return;
  _holeIsOver = taps.hold("hole is over");
  PlayerUnlockedNextHole = PlayerUnlockedNextCourse = false;
  recordUnlocks();

  _summaryWaits = 1;
  const bool isComplete = isHoleComplete();
  if (isComplete) {
    const Callback<> goOn = bind(&GameBoard::showHoleComplete);
    if (isLimitedDeck()) {
      hidePlayedCards(true);
      triggerPointsRollup(goOn);
    } else {
      HoleTime::callAfter(goOn, TimeToBanner);
    }
    SoundEffects::play(SoundEffects::HoleChallengeComplete);
    reportTutorialHole(Hole->id, "complete");
    LeanPlum::track("hole_complete", Hole->id, "", EventUtils::buildGamePlayRollUp(*this));
  } else {
    HoleTime::callAfter(bind(&GameBoard::triggerSummary), TimeToBanner);
    hideTopBar();
  }
  if (!_hasSentGameStart && !PlayerItems::getUsedPurchasedList().empty()) sendGameStart();
  // Before any leftover card has been counted: the bonus counts once.
  reportResult();

  InLeewayPeriod = false;
  Running = false;
  GameOver = true;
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
    ValueMap figures;
    figures["hole"] = next;
    reportEvent("hole_unlock", "story", "quests", "quest_unlock", figures);
    LeanPlum::advance("hole_unlock", std::to_string(next), figures);
    reportTutorialHole(next, "unlock");
    if (next > MapCourses::MAP_HOLES_PER_COURSE)
      reportCourseUnlock(next, PlayerItems::getTotalStars() + stars);
    PlayerUnlockedNextHole = true;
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
  ValueMap figures;
  figures["course"] = hole->courseID;
  figures["purchase"] = "no";
  reportEvent("course_unlock", "story", "quests", "quest_unlock", figures);
  PlayerUnlockedNextCourse = true;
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
  if (_cardFrame->visible) slideOutPiles();  // they stayed for the count-up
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

void GameBoard::hidePlayedCards(bool animate) {
  constexpr double Distance = 300, SlideTime = 0.2;
  VisibleDiscard = VisibleDiscard2 = nullptr;
  for (const CardPtr& card : PlayedPile) {
    if (!animate || !card->onStage()) {
      card->visible = false;
      continue;
    }
    const double y = card->y();
    HoleEaser::ease(card, SlideTime, GenericEaser::ACCEL, [card, y] {
      card->visible = false;
      card->setY(y);
    })->addProp("y", y, y + Distance);
  }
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
  for (const CardPtr& card : {VisibleDiscard, VisibleDiscard2}) {
    if (card) BlowAway::blowAway(card, BlowTime);
  }
  VisibleDiscard = VisibleDiscard2 = nullptr;
}

void GameBoard::sendStreakMessage(const std::string& endStatus) {
  Minilog.EndHoleStatus = endStatus;
  reportEvent("super_streak", "game_play_tuning", "super_streak_play", "n/a",
              EventUtils::buildStreakEvent(*this));
}

/*
 * Turns the starts and ends of a hole's scoring modes into tint, vignette, flames, sound and
 * placards, all built once in `setUp` and reused. Ending fire or flawless mode also ends the look
 * of tarvo mode. At such an end the tint and the lights of the top bar are worked out from the
 * board's own mode flags, so the board must change those before it calls. The message queue lives
 * from `setUp` to `stop`, and the methods that use it cope with its absence.
 */
#include "game/hole/modes/GameBoardEffects.h"

#include "framework/AppBase.h"
#include "game/core/settings/DealSettings.h"
#include "game/core/settings/ScoringSettings.h"
#include "game/hole/HoleTime.h"
#include "game/hole/cards/PlayBoard.h"
#include "game/hole/hud/HUDContainer.h"
#include "game/hole/hud/PlacardImages.h"
#include "game/hole/hud/TimerDisplay.h"
#include "game/hole/modes/BackgroundTint.h"
#include "game/hole/modes/FlameWall.h"
#include "game/hole/modes/FlawlessVignette.h"
#include "game/hole/modes/GameBoardEffectModePlacard.h"
#include "game/hole/modes/GameBoardEffectSuperStreakPlacard.h"
#include "game/hole/modes/GreatShotMeter.h"
#include "game/kit/assets/SoundEffects.h"

// All of it lies under the cards: nothing hides a rank.
void GameBoardEffects::setUp() {
  using Mode = GameBoardEffectModePlacard::Mode;
  _tint = make<BackgroundTint>();
  // The smoke gets its layer before the vignette and the flames are added, so it lies beneath
  // both, although it is the flame wall that works with it.
  const auto smokeLayer = _board.UnderCards->addChild(make<VortElementContainer>());
  _vignette = _board.UnderCards->addChild(make<FlawlessVignette>());
  _flames =
      _board.UnderCards->addChild(make<FlameWall>(_board, smokeLayer, bind(&GameBoardEffects::onFlamesOut)));
  _firePlacard = make<GameBoardEffectModePlacard>(_board, Mode::Fire);
  _flawlessPlacard = make<GameBoardEffectModePlacard>(_board, Mode::Flawless);
  _tarvoPlacard = make<GameBoardEffectModePlacard>(_board, Mode::Tarvo);
  _topBarQueue = make<TopBarMessageQueue>();
}

// The modes.

void GameBoardEffects::startFireEmitter() {
  _flames->light();
}

bool GameBoardEffects::areFlamesBurning() const {
  return _flames->isBurning();
}

void GameBoardEffects::onFlamesOut() {
  _tint->fadeTo(BackgroundTint::NO_TINT);
}

void GameBoardEffects::startFireMode() {
  SoundEffects::play(SoundEffects::FireMode);
  SoundEffects::play(SoundEffects::FireModeVoice);
  _flames->light();
  _flames->flareUp();
  _tint->fadeTo(GameSettings::FireTint);
  _firePlacard->queue();
}

// The flames sink by themselves.
void GameBoardEffects::endFireMode() {
  _firePlacard->hide(true);
  // Called whether or not tarvo mode was on, because it also chooses the tint and refreshes the
  // lights of the top bar.
  endTarvoMode();
}

void GameBoardEffects::showFlawlessVignette(double alpha) {
  // The second argument is true just for a hole played against the clock: there is a time keeper,
  // and it isn't untimed.
  _vignette->fadeTo(alpha, _board.TimeKeeper && !_board.TimeKeeper->Untimed);
}

void GameBoardEffects::startFlawlessMode() {
  showFlawlessVignette(1);
  SoundEffects::play(SoundEffects::Flawless);
  SoundEffects::play(SoundEffects::FlawlessVoice);
  _vignette->startStars();
  _flawlessPlacard->queue();
}

void GameBoardEffects::endFlawlessMode() {
  showFlawlessVignette(0);
  _vignette->stopStars();
  _flawlessPlacard->hide(true);
  endTarvoMode();
}

void GameBoardEffects::startTarvoMode() {
  _tint->fadeTo(GameSettings::TarvoTint);
  _tarvoPlacard->queue();
  _vignette->setPurple(true);
  _flames->setPurple(true);
  _flames->flareUp();
}

void GameBoardEffects::endTarvoMode() {
  // Tarvo mode may end while fire mode goes on, and then the fire tint comes back. When
  // `endFireMode` leads here the board's flag must be down already, or the fade would go to the
  // fire tint again.
  _tint->fadeTo(_board.fireMode() ? GameSettings::FireTint : BackgroundTint::NO_TINT);
  _vignette->setPurple(false);
  _flames->setPurple(false);
  _tarvoPlacard->hide(true);
  updateHUDLight();
}

void GameBoardEffects::updateHUDLight() {
  // Tarvo mode outranks the other two: with fire, flawless and tarvo all holding, just the tarvo
  // light is on. The others return when it ends, since `endTarvoMode` comes through here.
  const bool isTarvo = _board.tarvoMode();
  _board.NewHUD->setFiremode(!isTarvo && _board.fireMode());
  _board.NewHUD->setFlawless(!isTarvo && _board.flawlessMode());
  _board.NewHUD->setTarvomode(isTarvo);
}

// Streaks and the challenge.

void GameBoardEffects::startSuperStreak(int streak, bool bonus) {
  if (GreatShotMeter::isOffered(_board))
    make<GameBoardEffectSuperStreakPlacard>(_board, streak, bonus)->queue();
}

void GameBoardEffects::triggerChallengeComplete() {
  constexpr double TimeToReward = 0.3;
  if (_board.GameOver) return;
  const auto placard = PlacardImages::buildPlacard(PlacardImages::ChallengeComplete);
  placard->setY(AppBase::ScreenHeight / 2.0);
  PlacardImages::showFlyUpFade(placard);
  // The placard has been shown by now; under these rules and this setting just the reward is left
  // out.
  if (_board.shouldUse52CardDeckRules() && GameSettings::Setting52Card_NoChallengeCompleteBonus) return;
  HoleTime::callAfter(bind(&GameBoardEffects::giveChallengeReward), TimeToReward);
}

void GameBoardEffects::giveChallengeReward() {
  constexpr double Interval = 0.3;
  const bool addsToDraw =
      _board.shouldUse52CardDeckRules() && GameSettings::Setting52Card_ChallengeCompleteAddToDraw;
  _board.convertRandomCardsToHelper(GameSettings::NumHelperCardsGivenChallengeComplete, addsToDraw, Interval);
}

// The queue.

int GameBoardEffects::addToQueue(const Callback<>& startFunction, const Callback<>& stopFunction,
                                 int priority) {
  if (!_topBarQueue) return TopBarMessageQueue::NoMessage;
  return _topBarQueue->addToQueue(startFunction, stopFunction, priority);
}

void GameBoardEffects::removeFromQueue(int id) {
  if (_topBarQueue) _topBarQueue->removeFromQueue(id);
}

bool GameBoardEffects::isQueueObjectShowing(int id) const {
  return _topBarQueue && _topBarQueue->isQueueObjectShowing(id);
}

void GameBoardEffects::clearQueue() {
  if (_topBarQueue) _topBarQueue->clearQueue();
  // The mode placards are kept for the whole hole and queued anew at each start, so they must not
  // hold on to places that the emptied queue has dropped.
  for (const auto& placard : {_firePlacard, _flawlessPlacard, _tarvoPlacard}) placard->forgetQueue();
}

// Pauses and the end. What moves stands still with the clock.

void GameBoardEffects::pause() {
  _flames->silence();
}

void GameBoardEffects::unpause() {
  _flames->resumeSound();
}

void GameBoardEffects::stop() {
  // The modes end first, while the queue still exists. Both calls start a fade of the tint, so
  // `clear` has to follow them. Once the queue is reset, `addToQueue` answers NoMessage and
  // `isQueueObjectShowing` answers false.
  endFireMode();
  endFlawlessMode();
  _tint->clear();
  _flames->cleanup();
  if (_topBarQueue) _topBarQueue->cleanup();
  _topBarQueue.reset();
}

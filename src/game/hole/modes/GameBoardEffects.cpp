#include "game/hole/modes/GameBoardEffects.h"

#include "framework/TimeMan.h"
#include "game/core/settings/GameSettings.h"
#include "game/hole/board/FlawlessMode.h"
#include "game/hole/board/GameBoard.h"
#include "game/hole/hud/HUDContainer.h"
#include "game/kit/assets/SoundEffects.h"

void GameBoardEffects::startFireMode() {
  SoundEffects::play(SoundEffects::FireMode);
  SoundEffects::play(SoundEffects::FireModeVoice);
  updateHUDLight();
}

void GameBoardEffects::startFlawlessMode() {
  SoundEffects::play(SoundEffects::Flawless);
  SoundEffects::play(SoundEffects::FlawlessVoice);
  updateHUDLight();
}

void GameBoardEffects::updateHUDLight() {
  const bool isTarvo = _board.tarvoMode();
  _board.NewHUD->setFiremode(!isTarvo && _board.Longdrive->isFireModeActive());
  _board.NewHUD->setFlawless(!isTarvo && FlawlessMode::isFlawlessOrSuperFlawless());
  _board.NewHUD->setTarvomode(isTarvo);
}

void GameBoardEffects::triggerChallengeComplete() {
  constexpr double TimeToReward = 0.3, Interval = 0.3;
  if (_board.GameOver) return;
  const bool is52 = _board.shouldUse52CardDeckRules();
  if (is52 && GameSettings::Setting52Card_NoChallengeCompleteBonus) return;
  const bool addsToDraw = is52 && GameSettings::Setting52Card_ChallengeCompleteAddToDraw;
  const Callback<> reward = [board = std::weak_ptr<Object>(_board.weak_from_this()), addsToDraw] {
    if (const auto held = std::static_pointer_cast<GameBoard>(board.lock())) {
      held->convertRandomCardsToHelper(GameSettings::NumHelperCardsGivenChallengeComplete, addsToDraw,
                                       Interval);
    }
  };
  TimeMan::callAfter(reward, TimeToReward);
}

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
}

void GameBoardEffects::stop() {
  if (_topBarQueue) _topBarQueue->cleanup();
  _topBarQueue.reset();
}

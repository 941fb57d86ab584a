// Fire, Flawless and Tarvo mode; the hole's challenge and what it gives.

#include <algorithm>
#include <utility>

#include "framework/Util.h"
#include "game/core/settings/GameSettings.h"
#include "game/core/settings/ScoringSettings.h"
#include "game/hole/HoleTime.h"
#include "game/hole/board/FlawlessMode.h"
#include "game/hole/board/GameBoard.h"
#include "game/hole/cards/ConvertCard.h"
#include "game/hole/challenges/ChallengeEvent.h"
#include "game/hole/challenges/HoleChallenge.h"
#include "game/hole/courses/HoleDescriptor.h"
#include "game/hole/hud/TimerDisplay.h"
#include "game/hole/modes/GameBoardEffects.h"
#include "game/hole/modes/GreatShotMeter.h"

// Switches Fire, Flawless and Tarvo mode, ends a hole whose challenge is met, and turns tableau
// cards into bonus cards. Tarvo needs the other two together: whichever starts second schedules a
// check, and the end of either one ends it. Fire and Flawless are asked of Longdrive and
// FlawlessMode, while Tarvo has its own flag, _tarvoMode.
bool GameBoard::flawlessMode() const {
  return FlawlessMode::isFlawlessOrSuperFlawless();
}
bool GameBoard::fireMode() const {
  return Longdrive->isFireModeActive();
}

void GameBoard::setFireMode(bool on) {
  if (on) {
    Minilog.startFire();
    GameEffects->startFireMode();
    if (FlawlessMode::isFlawless()) scheduleTarvo();
  } else {
    Minilog.endFire();
    GameEffects->endFireMode();
    endTarvo();
  }
}

void GameBoard::setFlawless(bool on) {
  if (on) {
    Minilog.startFlawless();
    GameEffects->startFlawlessMode();
    if (fireMode()) scheduleTarvo();
  } else {
    Minilog.endFlawless();
    GameEffects->endFlawlessMode();
    endTarvo();
  }
}

void GameBoard::startFireEmitter() {
  GameEffects->startFireEmitter();
}

void GameBoard::showFlawlessVignette(double alpha) {
  GameEffects->showFlawlessVignette(alpha);
}

// Each start of a mode has a check of its own.
void GameBoard::scheduleTarvo() {
  HoleTime::callAfter([board = self(this)] { board->checkTarvo(); }, TARVO_MODE_DELAY);
}

void GameBoard::checkTarvo() {
  // Either mode may have ended during the delay, so both are tested again before Tarvo starts.
  if (!flawlessMode() || !fireMode()) return;
  Minilog.startTarvo();
  _tarvoMode = true;
  GameEffects->startTarvoMode();
}

void GameBoard::endTarvo() {
  // Called at the end of Fire and of Flawless, whether or not Tarvo ran. The exchange lets the
  // first call end it and makes the other do nothing.
  if (!std::exchange(_tarvoMode, false)) return;
  Minilog.endTarvo();
  GameEffects->endTarvoMode();
}

void GameBoard::onFrameUpdate(UpdateEvent& /*event*/) {
  ++_currentFrameNumber;
}

void GameBoard::challengeMet(Event& event) {
  const auto* result = dynamic_cast<const ChallengeEvent*>(&event);
  // The cast gives null for another kind of event, which is ignored like a failed challenge. A
  // hole that does not end with its challenge plays on.
  if (GameOver || InLeewayPeriod || !Hole->getEndAfterChallenge() || !result || !result->Success) return;
  TimeKeeper->stop();
  gameOver();
}

void GameBoard::convertRandomCardsToHelper(int numToTurn, bool replaceInDraw, double interval,
                                           const Callback<>& onComplete) {
  constexpr double ConvertTime = 0.5;
  const ValueList kinds = Hole->getBonusCards(true).value_or(ValueList());
  CardList cards = tableauCards();
  std::erase_if(cards, [](const CardPtr& card) {
    return card->Suit == GameCard::SUIT_POWERUP || card->isCritter() || card->hasHazard();
  });
  // A hole without bonus cards converts nothing, and a request for 10 cards with 6 suitable ones
  // converts 6. So the random picks below never meet an empty list.
  const int count = kinds.empty() ? 0 : std::min(numToTurn, static_cast<int>(cards.size()));

  std::vector<DeckCard> replaced;
  double delay = interval;
  for (int i = 0; i < count; ++i, delay += interval) {
    const auto picked = cards.begin() + Util::randUint(static_cast<std::uint32_t>(cards.size()));
    const CardPtr card = *picked;
    // Taken out of the list so that no card is picked twice. The pointer was copied first, because
    // erasing makes the iterator invalid.
    cards.erase(picked);
    // Value and suit are noted before the conversion, so the draw pile gets the card as it was.
    if (replaceInDraw) replaced.emplace_back(card->Value, card->Suit);
    const int kind = kinds[Util::randUint(static_cast<std::uint32_t>(kinds.size()))].integer();
    ConvertCard::convertCard(card, kind, GameCard::SUIT_BONUS, true, ConvertTime, delay);
  }
  if (!replaced.empty()) addCardsToDrawPile(static_cast<int>(replaced.size()), replaced, true);
  if (!onComplete) return;
  // The delay is unchanged if no card was converted, or if the interval is 0, and the callback
  // then runs at once. With an interval of 0.2 and 3 cards, the conversions get delays of 0.2, 0.4
  // and 0.6, and the callback follows at 0.8.
  if (delay == interval) {
    onComplete();
  } else {
    HoleTime::callAfter(onComplete, delay);
  }
}

void GameBoard::triggerChallengeComplete() {
  GameEffects->triggerChallengeComplete();
}

void GameBoard::triggerSuperStreak(bool bonus) {
  if (!GreatShot || GameSettings::GreatShotBonusType() == GameSettings::GREAT_SHOT_NONE) return;
  GameEffects->startSuperStreak(GreatShot->totalStreak(), bonus);
}

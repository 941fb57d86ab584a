#pragma once

#include <memory>
#include <vector>

#include "game/hole/board/DeckCard.h"
#include "game/hole/cards/CardBoard.h"
#include "platform/core/Callback.h"

class PremiumPowerupBase;
class VortEmitter;
struct HoleOutcome;

// The rules of the hole in play, for all that takes part in it: critters, hazards, power-ups, modes,
// challenges, the store, and the prompts that ask how it goes on.
class PlayBoard : public CardBoard {
 public:
  static std::shared_ptr<PlayBoard> current();  // none between holes

  virtual bool shouldUse52CardDeckRules() const = 0;
  virtual bool mayLeaveCards() const = 0;  // a tableau needn't be cleared
  virtual bool isDealing() const = 0;      // cards of the tableau are not in their places yet
  virtual bool isLastTableau() const = 0;
  virtual CardList tableauCards() const = 0;  // as they lie, the lowest first
  virtual int getNumberRemainingCardsInHole() const = 0;
  virtual HoleOutcome outcome() const = 0;  // how the hole stands

  // Cards.
  virtual bool cardClicked(const CardPtr& card) = 0;  // false: refused, or a mistake
  virtual void setCardClickable(const CardPtr& card, bool clickable = true) = 0;
  virtual void playCard(const CardPtr& card, bool leftDiscard) = 0;
  virtual void helperPlayCard(const CardPtr& card) = 0;  // for a critter
  virtual void playBonusCard(const CardPtr& card) = 0;
  virtual CardPtr knockOffDiscard() = 0;  // the newest, for a rough card; none without one
  virtual void convertRandomCardsToHelper(int numToTurn, bool replaceInDraw = false, double interval = 0,
                                          const Callback<>& onComplete = nullptr) = 0;
  virtual bool drawDiscard() = 0;                              // true: a card went onto the discard pile
  virtual CardPtr drawNextCard(bool leftDiscard = false) = 0;  // off the pile, for the caller to show
  virtual void guaranteePlayable(int draws) = 0;
  virtual void addCardsToDrawPile(int howMany, std::vector<DeckCard> cards = {}, bool animate = false) = 0;
  virtual void hideDrawPile(bool hide, bool remove = false) = 0;
  virtual void setXRayCard() = 0;
  virtual std::shared_ptr<PremiumPowerupBase> makePowerup(int itemId) = 0;

  // Fire, Flawless, Tarvo.
  virtual bool fireMode() const = 0;
  virtual bool flawlessMode() const = 0;
  virtual bool tarvoMode() const = 0;
  virtual void setFireMode(bool on) = 0;
  virtual void setFlawless(bool on) = 0;
  virtual void enableDoubleDeal() = 0;
  virtual void endDoubleDeal() = 0;
  virtual void startFireEmitter() = 0;                  // the first flames, on the way to Fire mode
  virtual void showFlawlessVignette(double alpha) = 0;  // and on the way to Flawless mode
  // In Fire mode: a burst, and the flames that a card in flight draws behind it.
  virtual std::shared_ptr<VortEmitter> startFlameTrail(const GameCard& card) = 0;

  // What the hole's parts tell it.
  virtual void gameOver() = 0;  // the clock has run out, say
  virtual void triggerChallengeFail() = 0;
  virtual void triggerChallengeComplete() = 0;
  virtual void triggerSuperStreak(bool bonus) = 0;
  virtual void itemDialogDismissed() = 0;  // a player without cards is asked again what to do
  virtual void storeHintHidden() = 0;      // and gets the quit button back that the hint displaced
  virtual void resetIdleness() = 0;        // the player is busy: a hint can wait
  virtual void showHoleFailMini() = 0;     // the out-of-cards bar
  virtual void showHoleFailUpsell() = 0;

  // The ways out.
  virtual void standStill() = 0;  // about to be left: no resume sets it going again
  virtual void exitGame(bool showTitleScreen = true) = 0;
  virtual void abandonGame() = 0;
  virtual void restartGame() = 0;

  // For the developer console.
  static inline bool SweeperMode = false;  // the next hole is the sweeper test
  bool AllPlayable = false;                // every card plays
  virtual void finishAt(int round) = 0;
  virtual CardPtr getRandomUncoveredCard() const = 0;
};

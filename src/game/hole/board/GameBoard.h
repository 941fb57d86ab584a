#pragma once

#include <memory>
#include <string>
#include <vector>

#include "framework/Gate.h"
#include "framework/SeededRand.h"
#include "framework/UpdateEvent.h"
#include "game/hole/board/DiscardPiles.h"
#include "game/hole/board/DrawPile.h"
#include "game/hole/board/GameCard.h"
#include "game/hole/board/HoleEnd.h"
#include "game/hole/board/HoleEvents.h"
#include "game/hole/board/HoleOutcome.h"
#include "game/hole/board/LastMove.h"
#include "game/hole/board/LongDrive.h"
#include "game/hole/board/MagicDeal.h"
#include "game/hole/cards/PlayBoard.h"
#include "platform/data/Value.h"
#include "renderer/elements/VortElementContainer.h"

class CountUp;
class Event;
class GreatShotMeter;
class HoleFailScreen2;
class HoleLayout;
class SecondPile;
class Timer;
class VortTarget;

// The hole in play: its cards, its piles and the rules between them. The application holds the one board; a
// hole is played on a fresh one:
//
//   GameBoard::setupBoard();
//   currentBoard()->startMapGame(hole);
//
// Everything it shows lives in `CardStage`. The rules run in game time and need no display. Its piles, the
// last move, its events and its end are classes of their own; the sources follow the course of a hole, as the
// groups below.
class GameBoard : public Object, public PlayBoard {
 public:
  // GameBoard.cpp: structure, and the start of a hole.
  static constexpr double TARVO_MODE_DELAY = 1.5;  // seconds, as all below
  static constexpr double ReadyTime = 1.4;         // from the ready count to the play placard
  static constexpr double PlayTime = 1.4;          // from there to the first draw
  static constexpr double TimeOverLeeway = 1.4;    // from the game over to the end proper

  static inline double LayoutOffsetX = 0, LayoutOffsetY = 0;

  static void setupBoard();  // a fresh one, hidden, in place of the last
  static void clearBoard();

  GameBoard();
  ~GameBoard() override;
  void setUp() override;
  std::shared_ptr<GameBoard> shared() { return self(this); }
  void reset();  // ready for a hole
  void startMapGame(const std::shared_ptr<HoleDescriptor>& holeData);
  void addCard(const CardPtr& card);
  bool isDealing() const override;
  void setVisible(bool visible);
  bool isLimitedDeck() const;

  // How play stands, beside what everybody sees.
  const std::shared_ptr<HoleEnd> holeEnd = make<HoleEnd>(*this, _isOver, _isInLeeway);
  const int& DrawCount = _drawCount;  // since the last play
  const bool& HoleFailUpsellShown = _holeFailUpsellShown;
  const bool& HasSentGameStart = _hasSentGameStart;
  const bool& PlayerUnlockedNextHole = holeEnd->hasUnlockedHole();
  const bool& PlayerUnlockedNextCourse = holeEnd->hasUnlockedCourse();
  const CardList& CardsToDeal = _cardsToDeal;  // of the tableau, before they fly in

  // The piles. Plays are judged against the current discards; the visible ones have landed.
  const std::shared_ptr<DrawPile> drawPile = make<DrawPile>(*this, _draw);
  DiscardPiles discards{*this, _discards};
  const CardPtr& CurrentDiscard2 = _discards.left.current;
  const CardPtr& VisibleDiscard = _discards.first.visible;
  const CardPtr& VisibleDiscard2 = _discards.left.visible;
  const int& NumDiscarded = discards.numDiscarded();
  LastMove lastMove{*this, _lastCard};
  MagicDeal magicDeal{*this};

  // The hole's other parts.
  const std::shared_ptr<GreatShotMeter>& GreatShot = _greatShot;
  const HoleEvents events{*this};

  const std::shared_ptr<VortRect>& EndGameDarken = _endGameDarken;  // also under the banner between tableaux
  const std::shared_ptr<VortTarget>& DrawHitArea = drawPile->tapArea();

  // GameBoardDeal.cpp: from the layout to the first tap.
  void showPlay();
  void gameBegin();
  void hideChallengeShade();
  bool shouldShowRatePrompt() const;
  void showRatingPrompt();

  // GameBoardPlay.cpp: taps, and cards that leave the tableau.
  bool cardClicked(const CardPtr& card) override;
  void sendGameStart();  // once: it costs the life
  void setCardClickable(const CardPtr& card, bool clickable = true) override;
  void playCard(const CardPtr& card, bool leftDiscard) override;
  void helperPlayCard(const CardPtr& card) override;
  void playBonusCard(const CardPtr& card) override;
  int applyCardHit(const CardPtr& card);  // scores a card that has left; its points
  void sendToDiscard(const CardPtr& card, bool leftDiscard = false);  // scores it, too
  void removeCard(const CardPtr& card);
  void replaceCard(const CardPtr& card);  // back onto the tableau
  void triggerChallengeFail() override;
  std::shared_ptr<VortEmitter> startFlameTrail(const GameCard& card) override;
  CardPtr getRandomUncoveredCard() const override;
  CardList tableauCards() const override;

  // GameBoardEnd.cpp: the end of a tableau, and what the hole is worth.
  bool MetChallenge() const;
  int ScoreBase() const;
  int ScoreBonus() const;  // for time or draw cards left
  int TotalScore() const { return ScoreBase() + ScoreBonus(); }
  int NumStarsEarned() const;
  bool isLastTableau() const override;
  bool isHoleComplete() const;
  HoleOutcome outcome() const override;

  void cleared();
  void nextBoard();
  void addTime(int seconds);
  void triggerPointsRollup(const Callback<>& onComplete = nullptr);
  void sendStreakMessage(const std::string& endStatus);

  // The end of the hole, and the ways out.
  void gameOver() override { holeEnd->gameOver(); }
  void keepGoing() { holeEnd->keepGoing(); }
  void exitGame(bool showTitleScreen = true) override { holeEnd->exitGame(showTitleScreen); }
  void abandonGame() override { holeEnd->abandonGame(); }
  void restartGame() override { holeEnd->restartGame(); }
  void standStill() override { holeEnd->finish(); }
  void finishAt(int round) override;
  void cleanup();       // the hole is done with
  void finalCleanup();  // the board is

  // GameBoardPause.cpp: pauses, the idle timer and its two outcomes.
  void onPause(bool stopMusic = true);
  void onResume();
  void resetIdleness() override;
  void stopIdleness();  // no more hints
  void stopPlay();      // nor taps
  void setIdleTimeout(int milliseconds);
  void clearSuggested();
  CardPtr findSuggestedMove();  // DrawButton for a draw

  // GameBoardDraw.cpp: draws.
  bool drawDiscard() override;
  void drawLeftDiscard(bool doubleInit = false);  // the second pile's share of a draw
  CardPtr drawNextCard(bool leftDiscard = false) override;
  void guaranteePlayable(int draws) override { magicDeal.guarantee(draws); }
  bool shouldUse52CardDeckRules() const override;
  bool mayLeaveCards() const override;
  void setXRayCard() override { drawPile->setXRayCard(); }
  bool drawPowerup(DeckCard& powerupCard);
  void showHoleFailMini() override;
  void hideHoleFailMini();
  void dropHoleFailMini();
  void showHoleFailUpsell() override;
  void itemDialogDismissed() override;
  void storeHintHidden() override;
  int getNumberRemainingCardsInHole() const override;

  // The piles.
  int setDiscard(const CardPtr& card, bool leftDiscard = false) {
    return discards.setDiscard(card, leftDiscard);
  }
  bool setVisibleDiscard(const Card& card, int indexPos, bool leftDiscard = false,
                         bool doubleInit = false) override;
  CardPtr knockOffDiscard() override;
  void withdrawDiscard(const CardPtr& card);  // of the first pile, as if it had never lain there
  void hideDrawPile(bool hide, bool remove = false) override { drawPile->hide(hide, remove); }
  void addCardsToDrawPile(int howMany, std::vector<DeckCard> cards = {}, bool animate = false) override {
    drawPile->addCards(howMany, std::move(cards), animate);
  }

  void enableDoubleDeal() override;
  void endDoubleDeal() override;
  bool canMulliganLastCard() const { return lastMove.canMulliganLastCard(); }
  void mulliganLastCard() { lastMove.mulliganLastCard(); }

  // GameBoardModes.cpp: Fire, Flawless, Tarvo, and what a met challenge gives.
  void setFireMode(bool on) override;
  void setFlawless(bool on) override;
  void setSuperFlawless(bool on) { setFlawless(on); }
  void startFireEmitter() override;
  void showFlawlessVignette(double alpha) override;
  bool flawlessMode() const override;
  bool fireMode() const override;
  bool tarvoMode() const override { return _tarvoMode; }
  void challengeMet(Event& event);
  void convertRandomCardsToHelper(int numToTurn, bool replaceInDraw = false, double interval = 0,
                                  const Callback<>& onComplete = nullptr) override;
  void triggerChallengeComplete() override;
  void triggerSuperStreak(bool bonus) override;
  std::shared_ptr<PremiumPowerupBase> makePowerup(int itemId) override;

  // CardBoard: for the flights of cards.
  Card newCard(int value, int suit) override;
  void startWaterAnimation(const CardElement& card) override;
  void cardHitPail() override;
  void returnToDrawPile(const CardElement& card) override;

 private:
  // Structure.
  void buildLayers();
  std::shared_ptr<VortRect> addDarkening(double alpha);
  void seed();
  std::shared_ptr<HoleLayout> getLayout();
  void startSweeperTest(const HoleDescriptor& hole);
  void setTimeLimit();
  void release();

  // Deal.
  void gameBeginSequence();
  void slideInPiles();
  void continueSequencePreDeal();
  void continueSequence();
  void dealFirstTableau(bool isUnscripted);
  void dealNextTableau(bool isUnscripted);
  void addCritterCardsToTableau(DrawDeck& deck);
  void insertDrawPilePowerups();
  void showDrawPile();
  void showBannerAndDeal();
  void bannerDone();
  double deal();  // seconds until the last card has landed
  void dealCard();
  void postIntroContinue(double delaySeconds);
  void showNewFeatureDialog();
  void readyPlayBegin();
  void drawFirstCard();
  void showReady();
  void showChallengeShade();
  void startClock();
  void setStrokeText();

  // Plays.
  void makeMistake(const CardPtr& card);
  void uncover(const CardPtr& card);
  void clearLoneCritters();
  void removeLoneCritter();

  // End of a tableau.
  void onTableauEmpty();
  void lastTableauCleared();
  void goToNextTableau();
  void finish52CardTableau();
  void dealNextAfter52Cards();
  void tossCards();

  // Pause.
  void onIdleTimer();
  void highlightSuggested();
  void outOfCards();
  void endWithoutCards();  // also for the draw from an empty pile

  // Draws.
  void showDrawnCard(const CardPtr& card, int index);
  void payStreakCards(bool afterFlawless);
  void breakStreak();
  void drawAfterStreak();
  bool payPowerupOnTop();
  int shakeAvailableCards();  // how many there were
  void shakeCard(const CardPtr& card);
  void runOutOfCards(bool isMistake, bool hasEarnedCards);
  void resetDrive() { Longdrive->resetDrive(); }

  // Discards.
  void replaceLostDiscard();

  // Modes.
  void scheduleTarvo();
  void checkTarvo();
  void endTarvo();
  void onFrameUpdate(UpdateEvent& event);

  Gate::Hold _streakPayout;  // on the draw pile

  friend struct BoardAccess;  // tests put it into states that play would take long to reach

  int _drawCount = 0;
  bool _holeFailUpsellShown = false;
  bool _nextDiscardIsFree = false;     // the next draw neither ends the drive nor is a mistake
  bool _waitingDrawIsMistake = false;  // it was judged before the pay-out
  std::uint32_t _currentFrameNumber = 0, _lastMoveFrameNumber = 0;
  std::shared_ptr<HoleLayout> _currentLayout;
  std::shared_ptr<SeededRand> _masterRand;  // the hole's own
  std::shared_ptr<SeededRand> _rand;        // of the current draw pile
  CardList _cardsToDeal;

  std::shared_ptr<GreatShotMeter> _greatShot;
  CardPtr _suggestedMove;
  CardPtr _loneCritter;  // scored, and about to go
  std::shared_ptr<Timer> _idleTimer;
  std::shared_ptr<VortRect> _endGameDarken;
  std::shared_ptr<SecondPile> _secondPile;
  std::shared_ptr<HoleFailScreen2> _holeFailScreen;
  std::shared_ptr<CountUp> _countUp;

  double _dealtAt = 0;  // game time
  bool _challengeFailedDialogShown = false;
  bool _tarvoMode = false;
  bool _tutorialHole = false;  // a lesson was shown at the start of this tableau
  bool _hasSentGameStart = false;
  bool _isPaused = false, _isMusicPaused = false;
  bool _isCleanedUp = false;
};

// The one way to the board in play; none between holes. Only the parts of a board are handed theirs, and keep
// a reference. Who may outlive a hole, and must not take the next one for it, remembers its board weakly.
std::shared_ptr<GameBoard> currentBoard();

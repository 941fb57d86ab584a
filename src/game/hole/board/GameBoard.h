#pragma once

#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "framework/Gate.h"
#include "framework/SeededRand.h"
#include "framework/UpdateEvent.h"
#include "game/hole/board/DrawDeck.h"
#include "game/hole/board/GameCard.h"
#include "game/hole/board/LongDrive.h"
#include "game/hole/board/MiniLog.h"
#include "game/hole/cards/CardBoard.h"
#include "platform/data/Value.h"
#include "renderer/elements/VortElementContainer.h"

class CardFrame;
class Crabgrass;
class EndGameScoreRollup;
class Event;
class GameBoardEffects;
class GreatShotMeter;
class HoleChallenge;
class HoleDescriptor;
class HoleFailScreen2;
class HoleLayout;
class HUDContainer;
class Powerups;
class ScoreDisplay;
class StoreInHoleBase;
class Timer;
class TimerDisplay;
class VortEmitter;
class VortRect;
class VortTarget;

// The hole in play: its cards, its piles and the rules between them. The application holds the one board; a
// hole is played on a fresh one:
//
//   KestrinTarvo::Singleton->setupBoard();
//   KestrinTarvo::Singleton->CurrentBoard->startMapGame(hole);
//
// Everything it shows lives in `CardStage`. The rules run in game time and need no display. The class is one,
// its sources follow the course of a hole, and the groups below are named after them.
class GameBoard : public Object, public CardBoard {
 public:
  using CardPtr = GameCard::Ptr;
  using CardList = GameCard::List;

  // GameBoard.cpp: structure, and the start of a hole.
  static constexpr double TARVO_MODE_DELAY = 1.5;  // seconds, as all below
  static constexpr double ReadyTime = 1.4;         // from the ready count to the play placard
  static constexpr double PlayTime = 1.4;          // from there to the first draw
  static constexpr double TimeOverLeeway = 1.4;    // from the game over to the end proper

  static constexpr double DRAW_X = 375;
  static constexpr double DISCARD_X = 512;
  static constexpr double DOUBLEDRAW_X = 280;      // in double deal
  static constexpr double DOUBLEDISCARD1_X = 583;  // the second pile, the "left" one
  static constexpr double DOUBLEDISCARD2_X = 465;  // the first pile
  static constexpr double DECK_Y_BASE = 695;

  // They follow the display's shape, from `setUp`.
  static inline double DECK_Y = DECK_Y_BASE;
  static inline double DECK_SCALE = 1;  // of cards on the piles
  static inline double LayoutOffsetX = 0, LayoutOffsetY = 0;

  static inline bool SweeperMode = false;  // debug: the next hole is the sweeper test

  GameBoard();
  ~GameBoard() override;
  void setUp() override;
  void reset();  // ready for a hole
  void startMapGame(const std::shared_ptr<HoleDescriptor>& holeData);
  void addCard(const CardPtr& card);
  bool isDealing() const;  // cards of the tableau are not in their places yet
  void setVisible(bool visible);
  bool isLimitedDeck() const;

  bool Running = false;         // taps are taken
  bool BetweenRounds = true;    // the tableau is being dealt, or none is there
  bool GameOver = true;         // no hole is being played
  bool InLeewayPeriod = false;  // between the game over and the end proper
  int CurrentRound = 0;         // the tableau in play; the hole's par once all are cleared
  int PauseDepth = 0;
  bool AllPlayable = false;  // debug: every card plays

  std::shared_ptr<HoleDescriptor> Hole;
  std::shared_ptr<HoleChallenge> Holechallenge;
  std::shared_ptr<HoleLayout> CurrentLayout;

  std::shared_ptr<SeededRand> MasterRand;  // the hole's own
  std::shared_ptr<SeededRand> Rand;        // of the current draw pile
  std::shared_ptr<DrawDeck> Draw;

  CardList CardsToDeal;     // of the tableau, before they fly in
  int CardsOnBoard = 0;     // critter cards included
  CardList ClickableCards;  // in the order in which they were uncovered
  std::shared_ptr<Crabgrass> CrabgrassCards;

  CardList PlayedPile;  // all that was put on a discard pile, plays and draws, the oldest first
  int NumDiscarded = 0;
  CardPtr CurrentDiscard, CurrentDiscard2;  // plays are judged against them
  CardPtr VisibleDiscard, VisibleDiscard2;  // what has landed
  int VisibleDiscardIndex = 0, VisibleDiscard2Index = 0;
  bool DoubleDeal = false;         // two discard piles are in play
  Gate drawing;                    // taps on the draw pile, and all draws
  bool NextDiscardIsFree = false;  // the next draw neither ends the drive nor is a mistake
  int GuaranteedPlayableLeft = 0;
  int DrawCount = 0;  // since the last play
  bool HoleFailUpsellShown = false;

  // What a mulligan would take back: a card just played, with a copy of it as it lay, or DrawButton.
  CardPtr LastCard, LastCardClone;
  std::shared_ptr<CardList> LastCardHazardUnlocks;

  std::uint32_t CurrentFrameNumber = 0, LastMoveFrameNumber = 0;

  std::shared_ptr<TimerDisplay> TimeKeeper;
  std::shared_ptr<ScoreDisplay> Score;
  std::shared_ptr<LongDrive> Longdrive;
  std::shared_ptr<GreatShotMeter> GreatShot;
  std::shared_ptr<StoreInHoleBase> Store;
  std::shared_ptr<GameBoardEffects> GameEffects;
  std::shared_ptr<Powerups> PowerupPauser;  // a tableau ends when no critter is at work
  MiniLog Minilog;

  // Layers, from the bottom. CardEffects, of CardBoard, lies over NewHUD.
  using Layer = std::shared_ptr<VortElementContainer>;
  Layer CardStage;
  Gate taps;  // on everything in CardStage
  Layer UnderCards;
  Layer CardHolder;  // holds the cards of the tableau and nothing else
  Layer DrawArea;
  std::shared_ptr<HUDContainer> NewHUD;
  std::shared_ptr<VortRect> PowerupDarken;
  Layer StageEffects;
  std::shared_ptr<VortTarget> DrawHitArea;

  Layer DrawButtonContainer;  // the backs under DrawButton
  CardPtr DrawButton;         // the top of the draw pile; a tap on it draws
  std::shared_ptr<CardFrame> _cardFrame;

  // GameBoardDeal.cpp: from the layout to the first tap.
  void showPlay();
  void gameBegin();
  bool shouldShowRatePrompt() const;
  void showRatingPrompt();

  // GameBoardPlay.cpp: taps, and cards that leave the tableau.
  bool cardClicked(const CardPtr& card);  // false: refused, or a mistake
  void setCardClickable(const CardPtr& card, bool clickable = true);
  void playCard(const CardPtr& card, bool leftDiscard);
  void helperPlayCard(const CardPtr& card);  // for a critter
  void playBonusCard(const CardPtr& card);
  int applyCardHit(const CardPtr& card);  // scores a card that has left; its points
  void sendToDiscard(const CardPtr& card, bool leftDiscard = false, bool applyHit = true);
  void sendToDiscardHazard(const CardPtr& card, bool leftDiscard = false);
  void removeCard(const CardPtr& card);
  void replaceCard(const CardPtr& card);  // back onto the tableau
  void triggerChallengeFail();
  void playRandomCardHit();
  // In Fire mode: a burst, and the flames that a card in flight draws behind it.
  std::shared_ptr<VortEmitter> startFlameTrail(const GameCard& card);
  CardPtr getRandomUncoveredCard() const;  // debug
  CardList tableauCards() const;           // as they lie, the lowest first

  // GameBoardEnd.cpp: the end of a tableau and of the hole.
  bool MetChallenge() const;
  int ScoreBase() const;
  int ScoreBonus() const;  // for time or draw cards left
  int TotalScore() const { return ScoreBase() + ScoreBonus(); }
  int NumStarsEarned() const;
  bool PlayerUnlockedNextHole = false, PlayerUnlockedNextCourse = false;

  void cleared();
  void nextBoard();
  void addTime(int seconds);
  void keepGoing();
  void gameOver();
  void gameReallyOver();
  void triggerPointsRollup(const Callback<>& onComplete = nullptr);
  void hidePlayedCards(bool animate = false);
  void sendStreakMessage(const std::string& endStatus);

  // GameBoardLeave.cpp: what follows, and the ways out.
  void showSummary(const std::string& netError = "");
  void cleanup();       // the hole is done with
  void finalCleanup();  // the board is
  void exitGame(bool showTitleScreen = true);
  void abandonGame();
  void restartGame();

  // GameBoardPause.cpp: pauses, the idle timer and its two outcomes.
  void onPause(bool stopMusic = true);
  void onResume();
  void resetIdleness();
  void setIdleTimeout(int milliseconds);
  void clearSuggested();
  CardPtr findSuggestedMove();  // DrawButton for a draw
  const CardPtr& suggestedMove() const { return _suggestedMove; }

  // GameBoardDraw.cpp: draws and the magic deal.
  bool drawDiscard();  // true: a card went onto the discard pile
  CardPtr drawNextCard(bool leftDiscard = false);
  CardPtr pickUsefulCard();
  bool shouldUse52CardDeckRules() const;
  void setXRayCard();
  bool drawPowerup(DeckCard& powerupCard);
  void showHoleFailMini();
  void showHoleFailUpsell();
  void itemDialogDismissed();  // a player without cards is asked again what to do
  void storeHintHidden();      // and gets the quit button back that the hint displaced
  int getNumberRemainingCardsInHole() const;

  // GameBoardDiscard.cpp: discard piles, and cards added to the draw pile.
  int setDiscard(const CardPtr& card, bool leftDiscard = false);  // its index on the pile
  bool setVisibleDiscard(const Card& card, int indexPos, bool leftDiscard = false,
                         bool doubleInit = false) override;
  CardPtr knockOffDiscard();  // the newest, for a rough card; none without one
  void hideDrawPile(bool hide, bool remove = false);
  void addCardsToDrawPile(int howMany, std::vector<DeckCard> cards = {}, bool animate = false);

  // GameBoardDoubleDeal.cpp: the second discard pile.
  void enableDoubleDeal();
  void endDoubleDeal();

  // GameBoardMulligan.cpp: taking back the last move.
  CardPtr getNextPlayedCard(bool leftDraw) const;  // the one under a pile's open card
  bool canMulliganLastCard() const;
  void mulliganLastCard();
  void withdrawDiscard(
      const CardPtr& card);  // the open card of the first pile, as if it had never lain there

  // GameBoardModes.cpp: Fire, Flawless, Tarvo, and what a met challenge gives.
  void setFireMode(bool on);
  void setFlawless(bool on);
  void setSuperFlawless(bool on) { setFlawless(on); }
  bool flawlessMode() const;
  bool fireMode() const;
  bool tarvoMode() const { return _tarvoMode; }
  void challengeMet(Event& event);
  void convertRandomCardsToHelper(int numToTurn, bool replaceInDraw = false, double interval = 0,
                                  const Callback<>& onComplete = nullptr);
  void triggerChallengeComplete();
  void triggerSuperStreak(bool bonus);

  // CardBoard: for the flights of cards.
  double deckScale() const override { return DECK_SCALE; }
  double deckY() const override { return DECK_Y; }
  double secondDiscardX() const override { return DOUBLEDISCARD1_X; }
  Card newCard(int value, int suit) override;
  void startWaterAnimation(const CardElement& card) override;
  void cardHitPail() override;
  void returnToDrawPile(const CardElement& card) override;

 private:
  // Structure.
  void buildLayers();
  void buildDrawPile();
  std::shared_ptr<VortRect> addDarkening(double alpha);
  void seed();
  void onDrawTap(Event& event);
  std::shared_ptr<HoleLayout> getLayout();
  void startSweeperTest(const HoleDescriptor& hole);
  void setTimeLimit();
  void placeDrawPile(double x);  // pile graphic and tap area
  double drawX() const;          // where the pile is now
  void reportEvent(const std::string& name, const std::string& group, const std::string& item,
                   const std::string& step, const ValueMap& figures) const;
  void reportTutorialHole(int hole, const std::string& step) const;  // of the first course
  ValueMap holeFigures() const;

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
  void hideChallengeShade();
  void startClock();
  void setStrokeText();

  // Plays.
  void makeMistake(const CardPtr& card);
  void setLastCard(const CardPtr& card);
  void uncover(const CardPtr& card);
  void clearLoneCritters();
  void removeLoneCritter();
  void reportDraws() const;
  double discardX(bool leftDiscard) const;

  // End.
  void onTableauEmpty();
  void dropDiscards();
  void lastTableauCleared();
  void goToNextTableau();
  void finish52CardTableau();
  void dealNextAfter52Cards();
  bool isHoleComplete() const;
  void slideOutPiles();
  void recordUnlocks();
  void reportCourseUnlock(int holeId, int stars);
  void reportResult();
  void showHoleComplete();
  void hideTopBar();
  void triggerSummary();
  void pointsRolledUp();
  void scoreLeftoverCard();
  void tossCards();
  void blowAwayCards();
  void sendGameStart();
  void release();

  // Pause.
  void onIdleTimer();
  void highlightSuggested();
  void outOfCards();
  void endWithoutCards();  // also for the draw from an empty pile

  // Draws.
  void showDrawnCard(const CardPtr& card, int index);
  void drawLeftDiscard(bool doubleInit = false);
  void payStreakCards(bool afterFlawless);
  void breakStreak();
  void drawAfterStreak();
  bool isDrawForced();
  CardPtr drawUsefulCard();
  CardPtr makeUsefulCard();
  CardPtr drawWithoutRepeat();
  bool payPowerupOnTop();
  int shakeAvailableCards();  // how many there were
  void shakeCard(const CardPtr& card);
  void runOutOfCards(bool isMistake, bool hasEarnedCards);
  void resetDrive() { Longdrive->resetDrive(); }

  // Discards.
  void replaceLostDiscard();
  void drawMissingDiscard();
  void showWildCard(const GameCard& card);
  void changeDrawPile(bool isRemoval, const std::optional<DeckCard>& given);
  void showDrawPileLeft();
  DeckCard makeExtraCard();

  // Double deal.
  void raiseDiscard();
  void openSecondPile();
  void lowerDiscards();
  void doubleDealReady();
  void goOnAfterDoubleDeal();

  // Mulligan.
  void mulliganDraw();
  void returnDrawnCard(bool leftDiscard);
  void mulliganPlay();
  void uncoverPreviousDiscard(bool leftDiscard);
  void flyBackToTableau(const CardPtr& card, const CardPtr& played);

  // Modes.
  void scheduleTarvo();
  void checkTarvo();
  void endTarvo();
  void onFrameUpdate(UpdateEvent& event);

  Gate::Hold _holeIsOver;                   // on the taps
  Gate::Hold _streakPayout;                 // on the draw pile, as all below
  std::vector<Gate::Hold> _returningCards;  // a mulligan's, in flight

  CardPtr _suggestedMove;
  CardPtr _loneCritter;  // scored, and about to go
  std::shared_ptr<Timer> _idleTimer;
  std::shared_ptr<VortRect> _endGameDarken, _doubleDealDarken;
  std::shared_ptr<VortEmitter> _darezosWildParticles;
  std::shared_ptr<HoleFailScreen2> _holeFailScreen;
  std::shared_ptr<EndGameScoreRollup> _scoreDisplay;
  std::weak_ptr<GenericEaser> _cardEaser1, _cardEaser2;  // both piles, sliding out
  double _cardFrameY = 0, _drawPileY = 0;                // at rest

  ValueList _magicDealProbs;
  int _numConsecutiveUnplayableCardsDrawn = 0;
  int _drawCountStart = 0;
  double _dealtAt = 0;  // game time
  bool _hasDrawnFirstCard = false;
  bool _lastDrawDealtLeft = false;  // in double deal, unless the pile ran out
  bool _challengeFailedDialogShown = false;
  bool _tarvoMode = false;
  bool _tutorialHole = false;  // a lesson was shown at the start of this tableau
  bool _hasSentGameStart = false;
  bool _isReported = false;
  bool _isMusicPaused = false;
  bool _isCleanedUp = false;
  int _summaryWaits = 0;  // what the result screen waits for
  std::string _netError;
  int _leftoverCardsCounted = 0;
  int _timeBonusShare = 0;  // of a leftover card, in a timed hole
  Callback<> _afterRollup;
};

// The board of the hole in play, for its own parts: they exist only while there is one.
GameBoard& currentBoard();

#pragma once

#include <functional>
#include <memory>
#include <optional>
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
#include "game/hole/board/LastMove.h"
#include "game/hole/board/LongDrive.h"
#include "game/hole/board/MagicDeal.h"
#include "game/hole/board/MiniLog.h"
#include "game/hole/cards/CardBoard.h"
#include "platform/data/Value.h"
#include "renderer/elements/VortElementContainer.h"

class CardFrame;
class CountUp;
class Crabgrass;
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
class SecondPile;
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
//   currentBoard()->startMapGame(hole);
//
// Everything it shows lives in `CardStage`. The rules run in game time and need no display. Its piles, the
// last move, its events and its end are classes of their own; the sources follow the course of a hole, as the
// groups below.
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
  std::shared_ptr<GameBoard> shared() { return self(this); }
  void reset();  // ready for a hole
  void startMapGame(const std::shared_ptr<HoleDescriptor>& holeData);
  void addCard(const CardPtr& card);
  bool isDealing() const;  // cards of the tableau are not in their places yet
  void setVisible(bool visible);
  bool isLimitedDeck() const;

  // How play stands. Everybody reads it, and only the board writes it.
  const std::shared_ptr<HoleEnd> holeEnd = make<HoleEnd>(*this);
  const bool& Running = _running;                      // taps are taken
  const bool& BetweenRounds = _betweenRounds;          // the tableau is being dealt, or none is there
  const bool& GameOver = holeEnd->isOver();            // no hole is being played
  const bool& InLeewayPeriod = holeEnd->isInLeeway();  // between the game over and the end proper
  const int& CurrentRound = _currentRound;  // the tableau in play; the hole's par once all are cleared
  const int& DrawCount = _drawCount;        // since the last play
  const bool& HoleFailUpsellShown = _holeFailUpsellShown;
  const bool& HasSentGameStart = _hasSentGameStart;
  const bool& PlayerUnlockedNextHole = holeEnd->hasUnlockedHole();
  const bool& PlayerUnlockedNextCourse = holeEnd->hasUnlockedCourse();
  const std::shared_ptr<HoleDescriptor>& Hole = _hole;
  const std::shared_ptr<HoleChallenge>& Holechallenge = _holechallenge;
  const CardList& CardsToDeal = _cardsToDeal;        // of the tableau, before they fly in
  const int& CardsOnBoard = _cardsOnBoard;           // critter cards included
  const CardList& ClickableCards = _clickableCards;  // in the order in which they were uncovered

  // The piles. Plays are judged against the current discards; the visible ones have landed.
  const std::shared_ptr<DrawPile> drawPile = make<DrawPile>(*this);
  const std::shared_ptr<DrawDeck>& Draw = drawPile->deck();
  const CardPtr& DrawButton = drawPile->button();  // a tap on it draws
  DiscardPiles discards{*this};
  const CardPtr& CurrentDiscard = discards.first().current;
  const CardPtr& CurrentDiscard2 = discards.left().current;
  const CardPtr& VisibleDiscard = discards.first().visible;
  const CardPtr& VisibleDiscard2 = discards.left().visible;
  const CardList& PlayedPile = discards.played();
  const int& NumDiscarded = discards.numDiscarded();
  const bool& DoubleDeal = discards.isDouble();  // two discard piles are in play
  LastMove lastMove{*this};
  const CardPtr& LastCard = lastMove.lastCard();  // DrawButton after a draw
  MagicDeal magicDeal{*this};

  Gate drawing;  // taps on the draw pile, and all draws
  Gate taps;     // on everything in CardStage

  // The hole's other parts.
  const std::shared_ptr<TimerDisplay>& TimeKeeper = _timeKeeper;
  const std::shared_ptr<ScoreDisplay>& Score = _score;
  const std::shared_ptr<LongDrive>& Longdrive = _longdrive;
  const std::shared_ptr<GreatShotMeter>& GreatShot = _greatShot;
  const std::shared_ptr<StoreInHoleBase>& Store = _store;
  const std::shared_ptr<GameBoardEffects>& GameEffects = _gameEffects;
  const std::shared_ptr<Crabgrass>& CrabgrassCards = _crabgrassCards;
  // A tableau ends when no critter is at work.
  const std::shared_ptr<Powerups>& PowerupPauser = _powerupPauser;
  MiniLog Minilog;
  const HoleEvents events{*this};

  // Layers, from the bottom. CardEffects, of CardBoard, lies over NewHUD.
  using Layer = std::shared_ptr<VortElementContainer>;
  const Layer& CardStage = _cardStage;
  const Layer& UnderCards = _underCards;
  const Layer& CardHolder = _cardHolder;  // holds the cards of the tableau and nothing else
  const Layer& DrawArea = drawPile->area();
  const Layer& DrawButtonContainer = drawPile->backs();  // under DrawButton
  const std::shared_ptr<HUDContainer>& NewHUD = _newHUD;
  const std::shared_ptr<VortRect>& PowerupDarken = _powerupDarken;
  const std::shared_ptr<VortRect>& EndGameDarken = _endGameDarken;  // also under the banner between tableaux
  const Layer& StageEffects = _stageEffects;
  const std::shared_ptr<VortTarget>& DrawHitArea = drawPile->tapArea();
  const std::shared_ptr<CardFrame>& _cardFrame = drawPile->frame();

  bool AllPlayable = false;  // debug: every card plays

  // GameBoardDeal.cpp: from the layout to the first tap.
  void showPlay();
  void gameBegin();
  void hideChallengeShade();
  bool shouldShowRatePrompt() const;
  void showRatingPrompt();

  // GameBoardPlay.cpp: taps, and cards that leave the tableau.
  bool cardClicked(const CardPtr& card);  // false: refused, or a mistake
  void sendGameStart();                   // once: it costs the life
  void setCardClickable(const CardPtr& card, bool clickable = true);
  void playCard(const CardPtr& card, bool leftDiscard);
  void helperPlayCard(const CardPtr& card);  // for a critter
  void playBonusCard(const CardPtr& card);
  int applyCardHit(const CardPtr& card);  // scores a card that has left; its points
  void sendToDiscard(const CardPtr& card, bool leftDiscard = false);  // scores it, too
  void removeCard(const CardPtr& card);
  void replaceCard(const CardPtr& card);  // back onto the tableau
  void triggerChallengeFail();
  void playRandomCardHit();
  // In Fire mode: a burst, and the flames that a card in flight draws behind it.
  std::shared_ptr<VortEmitter> startFlameTrail(const GameCard& card);
  CardPtr getRandomUncoveredCard() const;  // debug
  CardList tableauCards() const;           // as they lie, the lowest first

  // GameBoardEnd.cpp: the end of a tableau, and what the hole is worth.
  bool MetChallenge() const;
  int ScoreBase() const;
  int ScoreBonus() const;  // for time or draw cards left
  int TotalScore() const { return ScoreBase() + ScoreBonus(); }
  int NumStarsEarned() const;
  bool isLastTableau() const;
  bool isHoleComplete() const;

  void cleared();
  void nextBoard();
  void addTime(int seconds);
  void triggerPointsRollup(const Callback<>& onComplete = nullptr);
  void sendStreakMessage(const std::string& endStatus);

  // The end of the hole, and the ways out.
  void gameOver() { holeEnd->gameOver(); }
  void keepGoing() { holeEnd->keepGoing(); }
  void exitGame(bool showTitleScreen = true) { holeEnd->exitGame(showTitleScreen); }
  void abandonGame() { holeEnd->abandonGame(); }
  void restartGame() { holeEnd->restartGame(); }
  void standStill() { holeEnd->finish(); }  // about to be left: no resume sets it going again
  void finishAt(int round);                 // debug
  void cleanup();                           // the hole is done with
  void finalCleanup();                      // the board is

  // GameBoardPause.cpp: pauses, the idle timer and its two outcomes.
  void onPause(bool stopMusic = true);
  void onResume();
  void resetIdleness();
  void stopIdleness();  // no more hints
  void stopPlay();      // nor taps
  void setIdleTimeout(int milliseconds);
  void clearSuggested();
  CardPtr findSuggestedMove();  // DrawButton for a draw

  // GameBoardDraw.cpp: draws.
  bool drawDiscard();                             // true: a card went onto the discard pile
  void drawLeftDiscard(bool doubleInit = false);  // the second pile's share of a draw
  CardPtr drawNextCard(bool leftDiscard = false);
  bool shouldUse52CardDeckRules() const;
  bool mayLeaveCards() const;  // a tableau needn't be cleared
  void setXRayCard() { drawPile->setXRayCard(); }
  bool drawPowerup(DeckCard& powerupCard);
  void showHoleFailMini();
  void hideHoleFailMini();
  void dropHoleFailMini();
  void showHoleFailUpsell();
  void itemDialogDismissed();  // a player without cards is asked again what to do
  void storeHintHidden();      // and gets the quit button back that the hint displaced
  int getNumberRemainingCardsInHole() const;

  // The piles.
  int setDiscard(const CardPtr& card, bool leftDiscard = false) {
    return discards.setDiscard(card, leftDiscard);
  }
  bool setVisibleDiscard(const Card& card, int indexPos, bool leftDiscard = false,
                         bool doubleInit = false) override;
  CardPtr knockOffDiscard();                  // the newest, for a rough card; none without one
  void withdrawDiscard(const CardPtr& card);  // of the first pile, as if it had never lain there
  void hideDrawPile(bool hide, bool remove = false) { drawPile->hide(hide, remove); }
  void addCardsToDrawPile(int howMany, std::vector<DeckCard> cards = {}, bool animate = false) {
    drawPile->addCards(howMany, std::move(cards), animate);
  }

  void enableDoubleDeal();
  void endDoubleDeal();
  bool canMulliganLastCard() const { return lastMove.canMulliganLastCard(); }
  void mulliganLastCard() { lastMove.mulliganLastCard(); }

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

  bool _running = false, _betweenRounds = true;
  int _currentRound = 0, _drawCount = 0, _cardsOnBoard = 0;
  bool _holeFailUpsellShown = false;
  bool _nextDiscardIsFree = false;     // the next draw neither ends the drive nor is a mistake
  bool _waitingDrawIsMistake = false;  // it was judged before the pay-out
  std::uint32_t _currentFrameNumber = 0, _lastMoveFrameNumber = 0;
  std::shared_ptr<HoleDescriptor> _hole;
  std::shared_ptr<HoleChallenge> _holechallenge;
  std::shared_ptr<HoleLayout> _currentLayout;
  std::shared_ptr<SeededRand> _masterRand;  // the hole's own
  std::shared_ptr<SeededRand> _rand;        // of the current draw pile
  CardList _cardsToDeal, _clickableCards;

  std::shared_ptr<TimerDisplay> _timeKeeper;
  std::shared_ptr<ScoreDisplay> _score;
  std::shared_ptr<LongDrive> _longdrive;
  std::shared_ptr<GreatShotMeter> _greatShot;
  std::shared_ptr<StoreInHoleBase> _store;
  std::shared_ptr<GameBoardEffects> _gameEffects;
  std::shared_ptr<Crabgrass> _crabgrassCards;
  std::shared_ptr<Powerups> _powerupPauser;
  Layer _cardStage, _underCards, _cardHolder, _stageEffects;
  std::shared_ptr<HUDContainer> _newHUD;
  std::shared_ptr<VortRect> _powerupDarken;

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

#pragma once

#include <memory>
#include <vector>

#include "framework/Gate.h"
#include "game/hole/board/MiniLog.h"
#include "game/hole/cards/CardElement.h"

class CardFrame;
class Crabgrass;
class DrawDeck;
class GameBoardEffects;
class HoleDescriptor;
class HUDContainer;
class HoleChallenge;
class LongDrive;
class Powerups;
class ScoreDisplay;
class StoreInHoleBase;
class TimerDisplay;
class VortRect;

// The hole in play as its cards, effects and displays see it: what lies on the table, how play stands, and
// where to show things. It knows nothing of those who look at it. Who takes part in the play needs PlayBoard,
// and only who changes its course GameBoard, which derives from both.
//
//   CardBoard::current()->StageEffects->addChild(sparks);
class CardBoard {
 public:
  using Card = std::shared_ptr<CardElement>;  // in flight
  using CardPtr = std::shared_ptr<GameCard>;
  using CardList = std::vector<CardPtr>;
  using Layer = std::shared_ptr<VortElementContainer>;

  virtual ~CardBoard() = default;
  static std::shared_ptr<CardBoard> current();  // none between holes

  // Where the piles lie.
  static constexpr double DRAW_X = 375;
  static constexpr double DISCARD_X = 512;
  static constexpr double DOUBLEDRAW_X = 280;      // in double deal
  static constexpr double DOUBLEDISCARD1_X = 583;  // the second pile, the "left" one
  static constexpr double DOUBLEDISCARD2_X = 465;  // the first pile
  static constexpr double DECK_Y_BASE = 695;
  static inline double DECK_Y = DECK_Y_BASE;  // follows the display's shape
  static inline double DECK_SCALE = 1;        // of cards on the piles; this, too

  // How play stands. Everybody reads it, and only the board writes it.
  const std::shared_ptr<HoleDescriptor>& Hole = _hole;
  const bool& Running = _running;              // taps are taken
  const bool& BetweenRounds = _betweenRounds;  // the tableau is being dealt, or none is there
  const bool& GameOver = _isOver;              // no hole is being played
  const bool& InLeewayPeriod = _isInLeeway;    // between the game over and the end proper
  const int& CurrentRound = _currentRound;     // the tableau in play; the hole's par once all are cleared

  // The cards. Plays are judged against the current discard; it may still fly.
  const CardList& ClickableCards = _clickableCards;  // in the order in which they were uncovered
  const int& CardsOnBoard = _cardsOnBoard;           // critter cards included
  const std::shared_ptr<DrawDeck>& Draw = _draw.deck;
  const CardPtr& DrawButton = _draw.button;  // a tap on it draws
  const CardPtr& CurrentDiscard = _discards.first.current;
  const CardList& PlayedPile = _discards.played;
  const bool& DoubleDeal = _discards.isDouble;  // two discard piles are in play
  const CardPtr& LastCard = _lastCard;          // that a mulligan can take back; DrawButton after a draw

  // The hole's other parts.
  const std::shared_ptr<TimerDisplay>& TimeKeeper = _timeKeeper;
  const std::shared_ptr<ScoreDisplay>& Score = _score;
  const std::shared_ptr<LongDrive>& Longdrive = _longdrive;
  const std::shared_ptr<StoreInHoleBase>& Store = _store;
  const std::shared_ptr<GameBoardEffects>& GameEffects = _gameEffects;
  const std::shared_ptr<HoleChallenge>& Holechallenge = _holechallenge;
  const std::shared_ptr<Crabgrass>& CrabgrassCards = _crabgrassCards;
  // A tableau ends when no critter is at work.
  const std::shared_ptr<Powerups>& PowerupPauser = _powerupPauser;
  MiniLog Minilog;
  Gate taps;     // on everything in CardStage
  Gate drawing;  // taps on the draw pile, and all draws

  // Layers, from the bottom.
  const Layer& CardStage = _cardStage;  // holds the others
  const Layer& UnderCards = _underCards;
  const Layer& CardHolder = _cardHolder;  // holds the cards of the tableau and nothing else
  const Layer& DrawArea = _draw.area;
  const Layer& DrawButtonContainer = _draw.backs;  // under DrawButton
  const std::shared_ptr<HUDContainer>& NewHUD = _newHUD;
  Layer CardEffects;  // flying cards: above tableau and piles, below the front of the draw pile's frame
  const std::shared_ptr<CardFrame>& _cardFrame = _draw.frame;
  const std::shared_ptr<VortRect>& PowerupDarken = _powerupDarken;
  const Layer& StageEffects = _stageEffects;

  // For the flights of cards.
  virtual Card newCard(int value, int suit) = 0;
  // Shows the card on its discard pile. False when it may not show there: a newer one does, say.
  virtual bool setVisibleDiscard(const Card& card, int indexPos, bool leftDiscard = false,
                                 bool doubleInit = false) = 0;
  virtual void startWaterAnimation(const CardElement& card) = 0;
  // A card has left the draw pile: its frame is knocked.
  virtual void cardHitPail() = 0;
  // A card has come back: a record of it becomes the top of the draw pile, which shows its new count and
  // X-ray view and can be drawn from again.
  virtual void returnToDrawPile(const CardElement& card) = 0;

  // What lies on the piles. The board's DrawPile and DiscardPiles keep it.
  struct DrawView {
    std::shared_ptr<DrawDeck> deck;
    Layer area, backs;  // the discards lie in that area, too
    CardPtr button;
    std::shared_ptr<CardFrame> frame;
  };
  struct DiscardView {
    struct Pile {
      CardPtr current, visible;  // the visible one has landed
      int visibleIndex = 0;
    };
    Pile first, left;
    CardList played;  // all that lie there, the oldest first
    bool isDouble = false;
  };

 protected:
  std::shared_ptr<HoleDescriptor> _hole;
  bool _running = false, _betweenRounds = true, _isOver = true, _isInLeeway = false;
  int _currentRound = 0, _cardsOnBoard = 0;
  CardList _clickableCards;
  CardPtr _lastCard;
  DrawView _draw;
  DiscardView _discards;

  std::shared_ptr<TimerDisplay> _timeKeeper;
  std::shared_ptr<ScoreDisplay> _score;
  std::shared_ptr<LongDrive> _longdrive;
  std::shared_ptr<StoreInHoleBase> _store;
  std::shared_ptr<GameBoardEffects> _gameEffects;
  std::shared_ptr<HoleChallenge> _holechallenge;
  std::shared_ptr<Crabgrass> _crabgrassCards;
  std::shared_ptr<Powerups> _powerupPauser;

  Layer _cardStage, _underCards, _cardHolder, _stageEffects;
  std::shared_ptr<HUDContainer> _newHUD;
  std::shared_ptr<VortRect> _powerupDarken;
};

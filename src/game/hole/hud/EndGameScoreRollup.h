#pragma once

#include <memory>

#include "renderer/elements/VortElementContainer.h"

class PlayBoard;
class SoundChannel;
class VortImage;
class VortTextRendered;

// What follows the last play of a hole: a placard rises, and every card that is left in the draw pile flies
// to the score.
//
//   _scoreDisplay = make<EndGameScoreRollup>(board, board.ScoreBonus() > 0, board.CardsOnBoard == 0);
//   board.CardStage->addChild(_scoreDisplay);
//   _scoreDisplay->start(bind(&CountUp::done), bind(&CountUp::scoreCard));
class EndGameScoreRollup : public VortElementContainer {
 public:
  // showBonus: what is left in the pile is worth points.
  explicit EndGameScoreRollup(PlayBoard& board, bool showBonus = true, bool allCardsCleared = true)
      : _board(board), _showBonus(showBonus), _allCardsCleared(allCardsCleared) {}

  // onScoreUpdate is called just before each card flies.
  void start(const Callback<>& onDone, const Callback<>& onScoreUpdate = nullptr);
  void close();    // slides out, then onDone; waits while stars fly to the top bar
  void cleanup();  // at once, without onDone

 private:
  void buildPlacard();
  void buildSheen();
  std::shared_ptr<VortImage> addBar(double width);
  void buildBonusText();
  void enter();
  void sweepWideBar();
  void sweepNarrowBar();
  void sweep(const std::shared_ptr<VortImage>& bar, double seconds);
  void startCounting();
  void countCard();
  void flyCard();
  void slidOut();

  PlayBoard& _board;
  bool _showBonus, _allCardsCleared;
  bool _isEnded = false;
  int _cardsLeft = 0;
  double _secondsBetweenCards = 0;
  Callback<> _onDone, _onScoreUpdate;
  std::shared_ptr<VortImage> _placard, _sheenMask, _wideBar, _narrowBar;
  std::shared_ptr<VortTextRendered> _bonusText;
  std::shared_ptr<SoundChannel> _cardSound;
};

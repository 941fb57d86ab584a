#pragma once

#include "game/hole/challenges/HoleChallenge.h"

// The whole hole without a wrong tap, and without a draw that overlooks a play. A mulligan takes a mistake
// back, so a wrong tap only counts when there is a move to take back. Its progress counts tableaus.
class NoMistakeChallenge : public HoleChallenge {
 public:
  using HoleChallenge::HoleChallenge;

  void mistake() override;
  void cardPlayed(const Card& card) override;
  void hazardPlayed(const Card& card) override { cardPlayed(card); }
  void cardDrawn(bool error, const Card& card) override;
  void cardMulligan(const Card& card) override;
  void roundComplete(int roundNum) override;

  Progress progress() const override;
  bool challengeCriteriaCanBeMet() const override { return !_hasMistake; }

 private:
  std::shared_ptr<ChallengeUI> buildUI(const std::string& description) override;
  void showProgress() override {}  // its bar is always full
  void recordMistake();

  bool _hasMistake = false;
  Card _lastMove;  // up to the mistake: a card or the draw pile. Its mulligan clears the mistake
};

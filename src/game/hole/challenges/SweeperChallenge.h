#pragma once

#include "game/hole/challenges/HoleChallenge.h"

class VortTextRendered;

// The objective of the developers' sweeper test: so many streaks of so many cards. It ends the hole, and has
// three lines of text in place of a panel.
class SweeperChallenge : public HoleChallenge {
 public:
  static constexpr int DEFAULT_NUM_STREAKS = 5, DEFAULT_STREAK_SIZE = 10;

  SweeperChallenge(PlayBoard& board, int numStreaks, int streakSize);
  void setUp() override;

  void cardPlayed(const Card& card) override;
  void cardDrawn(bool error, const Card& card) override;
  void cardMulligan(const Card& card) override;

  Progress progress() const override { return {_now.streaks, _numStreaks}; }

 private:
  struct Count {
    int cards = 0;  // in a row; a complete streak doesn't start it anew
    int streaks = 0;
  };

  std::shared_ptr<ChallengeUI> buildUI(const std::string& /*description*/) override { return nullptr; }
  void showProgress() override;

  const int _numStreaks, _streakSize;
  Count _now, _beforeMove;
  std::shared_ptr<VortTextRendered> _streaksText, _cardsText;
};

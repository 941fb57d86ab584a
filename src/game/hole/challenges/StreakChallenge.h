#pragma once

#include "game/hole/challenges/HoleChallenge.h"

// So many cards in a row, over the whole hole. The qualifier says which cards count; any other card breaks
// the row, and so does a draw. Critter cards, the wedge and a tap on rough leave it as it is.
class StreakChallenge : public HoleChallenge {
 public:
  enum Qualifier {
    QUALIFIER_NONE,
    QUALIFIER_RED,
    QUALIFIER_BLACK,
    QUALIFIER_RED_BLACK_ALTERNATING,
    QUALIFIER_DIAMONDS,
    QUALIFIER_HEARTS,
    QUALIFIER_CLUBS,
    QUALIFIER_SPADES,
    QUALIFIER_FACECARDS,
    QUALIFIER_NOT_DIAMONDS,
    QUALIFIER_NOT_HEARTS,
    QUALIFIER_NOT_CLUBS,
    QUALIFIER_NOT_SPADES,
    QUALIFIER_NOT_FACECARDS,
    QUALIFIER_ASCENDING,
    QUALIFIER_DESCENDING,
  };

  StreakChallenge(PlayBoard& board, int target, Qualifier qualifier);

  // Would the card extend the row, played on that one?
  bool counts(const GameCard& card, const GameCard* before) const;

  void start() override { showDiscard(nullptr); }
  void cardPlayed(const Card& card) override;
  void hazardPlayed(const Card& /*card*/) override { updateUI(); }
  void cardDrawn(bool error, const Card& card) override;
  void cardMulligan(const Card& card) override;

  Progress progress() const override { return {_count, _target}; }
  std::string getMaxProgress() const override { return Progress{_bestCount, _target}.text(); }
  bool challengeCriteriaCanBeMet() const override { return hasCardsToCome(_target - _count); }

 protected:
  std::shared_ptr<ChallengeUI> buildUI(const std::string& description) override;
  void remember() { _countBeforeMove = _count; }
  void updateUI(const Card& drawn = nullptr);

 private:
  bool follows(const GameCard& card, const GameCard& before) const;
  void breakRow();
  void showDiscard(const Card& drawn);

  const int _target;
  const Qualifier _qualifier;
  int _count = 0, _bestCount = 0;
  int _countBeforeMove = 0;  // for a mulligan
};

#pragma once

#include <memory>
#include <string>
#include <vector>

#include "platform/core/EventDispatcher.h"

class ChallengeUI;
class PlayBoard;
class GameCard;

// The objective of a hole beside clearing it. The board builds one for each hole and tells it what happens,
// through the operations named after it; the challenge counts, and answers whether it is met.
//
//   Holechallenge = HoleChallenge::buildChallenge(*this, "clearTab", {0});
//   Holechallenge->cardPlayed(card);
//   if (Holechallenge->isMet()) ...
class HoleChallenge : public EventDispatcher {
 public:
  static constexpr const char* STREAK = "streak";
  static constexpr const char* RED = "onlyRedCards";
  static constexpr const char* BLACK = "onlyBlackCards";
  static constexpr const char* ALTERNATE = "alternateRedBlack";
  static constexpr const char* DIAMONDS = "onlyDiamonds";
  static constexpr const char* HEARTS = "onlyHearts";
  static constexpr const char* CLUBS = "onlyClubs";
  static constexpr const char* SPADES = "onlySpades";
  static constexpr const char* FACE = "onlyFaceCards";
  static constexpr const char* NO_DIAMONDS = "noDiamonds";
  static constexpr const char* NO_HEARTS = "noHearts";
  static constexpr const char* NO_CLUBS = "noClubs";
  static constexpr const char* NO_SPADES = "noSpades";
  static constexpr const char* NO_FACE = "noFaceCard";
  static constexpr const char* ASCENDING = "ascending";
  static constexpr const char* DESCENDING = "descending";
  static constexpr const char* FLAWLESS = "enterFlawless";
  static constexpr const char* FIRE = "enterFire";
  static constexpr const char* TARVO = "enterTarvo";
  static constexpr const char* SCORE = "getScore";
  static constexpr const char* DRAWLIMIT = "drawLimit";
  static constexpr const char* NO_MISTAKES = "noMistakes";
  static constexpr const char* CLEARTAB = "clearTab";
  static constexpr const char* SWEEPER = "sweeper";
  static constexpr const char* NO_RED = "noRedCards";  // names without a challenge, like the next
  static constexpr const char* NO_BLACK = "noBlackCards";

  static constexpr int DEFAULT_TARGET = 5;  // of a hole that gives none

  explicit HoleChallenge(PlayBoard& board) : _board(board) {}

  using Parameters = std::vector<int>;
  // None for a name without a challenge. The board has its hole by now: some challenges read it.
  static std::shared_ptr<HoleChallenge> buildChallenge(PlayBoard& board, const std::string& type,
                                                       const Parameters& parameters);
  // In the player's language.
  static std::string getDescription(const std::string& type, const Parameters& parameters);
  static bool isKnown(const std::string& type);
  static bool requiresParam(const std::string& type);

  std::string type;

  // Told by the board.
  using Card = std::shared_ptr<GameCard>;
  virtual void mistake() {}                                        // a card was tapped that does not play
  virtual void cardPlayed(const Card& /*card*/) {}                 // and has left the tableau
  virtual void hazardPlayed(const Card& /*card*/) {}               // it lost its rough and stays
  virtual void cardHit(const Card& /*card*/) {}                    // it gave its points
  virtual void cardDrawn(bool /*error*/, const Card& /*card*/) {}  // error: a play was overlooked
  virtual void cardMulligan(const Card& /*card*/) {}               // the last move was taken back
  virtual void start() {}
  virtual void stop() {}
  virtual void roundComplete(int /*roundNum*/) {}  // tableaus cleared so far

  struct Progress {
    int reached = 0, target = 0;

    int missing() const { return target - reached; }
    double fraction() const { return target > 0 ? static_cast<double>(reached) / target : 1; }
    std::string text() const { return std::to_string(reached) + "/" + std::to_string(target); }
  };
  virtual Progress progress() const = 0;                     // now
  virtual std::string getMaxProgress() const { return ""; }  // for the analytics
  virtual bool isMet() const { return _isMet; }
  virtual bool challengeCriteriaCanBeMet() const { return true; }
  // Out of reach, unless a mulligan brings it back.
  virtual bool hasFailed() const { return _wasOutOfReach && !isMet() && !challengeCriteriaCanBeMet(); }

  void setMet() { _isMet = true; }  // for good, without fanfare or reward

  // Built with the challenge; a challenge may have none.
  const std::shared_ptr<ChallengeUI>& ui() const { return _ui; }

  void onChallengeObjectiveComplete(bool challengeComplete = true);

 protected:
  bool hasCardsToCome(int count) const;  // on the tableau and on those after it

  virtual std::shared_ptr<ChallengeUI> buildUI(const std::string& description);
  virtual void showProgress();
  void succeed();  // met, with the panel's fanfare
  // After whatever may have put the objective out of reach.
  void checkChallengeFailed();

  PlayBoard& _board;  // owns this

 private:
  std::shared_ptr<ChallengeUI> _ui;
  bool _isMet = false;
  bool _wasOutOfReach = false;  // at the last check
};

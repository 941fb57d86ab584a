#pragma once

#include <memory>
#include <optional>

#include "framework/easing/IEaser.h"
#include "renderer/elements/VortElementContainer.h"

class PlayBoard;
class GameCard;
class GenericEaser;
class StreakCardStack;
class StreakGauge;

// The streak meter beside the draw pile. It counts the plays in a row without a draw and fills by one step
// for each. A fill pays points at once and earns a bonus card; the cards are paid out when the streak ends,
// in the way that GameSettings::GreatShotBonusType names. While it doesn't run it only counts for the
// statistics.
class GreatShotMeter : public VortElementContainer {
 public:
  using Card = std::shared_ptr<GameCard>;

  static bool isOffered(const PlayBoard& board);  // in that hole, under the present settings
  static int getGreatshotRequirement(int tier = 0);
  static int streakToPoints(int streak);  // what the fill at that length pays

  explicit GreatShotMeter(PlayBoard& board) : _board(board) {}  // owns this
  void setUp() override;

  void start();  // if it is offered
  void stop(bool shouldCleanup = true);
  void cleanup();
  void keepPlace();  // after the frame has changed its width
  // For the lesson: it shows full and doesn't run.
  void startTutorial();
  void stopTutorial();

  void cardPlayed(const Card& card);
  // Both end the streak. The callback runs once it has paid out; at once where it earned nothing.
  void cardDrawn(const Callback<>& callback = nullptr);
  void onGameOver(const Callback<>& callback = nullptr);
  void cardMulligan(const Card& card);  // DrawButton for a draw

  bool isRunning() const { return _running; }
  int totalStreak() const { return _currentStreak; }
  int progress() const { return _currentProgress; }  // plays towards the next fill
  int tier() const { return _streakTier; }           // fills of this streak
  int getStreakRequirement() const { return getGreatshotRequirement(_streakTier); }
  int numBonusCards() const { return _numBonusCardsEarned; }  // not paid yet

 private:
  struct Streak {
    int plays = 0, progress = 0;
  };

  void countInStatistics(int sign, int streak);
  int settledProgress() const;
  Streak streak() const { return {_currentStreak, settledProgress()}; }
  void payFill();
  void takeBackFill();

  void updateMeter();
  void settle();
  void settleNow();
  void showEarnedCards();
  void resetStreak();
  std::optional<double> payOut();
  void slideTo(double y, const Easer& easer, const Callback<>& onDone = nullptr);

  PlayBoard& _board;
  std::shared_ptr<StreakCardStack> _stack;
  std::shared_ptr<StreakGauge> _gauge;
  std::weak_ptr<GenericEaser> _slide;

  bool _running = false;
  bool _gameOver = false;
  int _currentStreak = 0;
  int _currentProgress = 0;  // at or above the requirement while the gauge rises to a fill
  int _streakTier = 0;
  int _numBonusCardsEarned = 0;

  // For a mulligan.
  Streak _beforePlay, _beforeDraw;     // the last ones
  bool _drawWaits = false;             // for the pay-out; then it comes again
  std::optional<int> _lastFillPoints;  // the last play completed a fill

  bool _resetWaits = false;  // the streak ends when the gauge has settled
  Callback<> _resetComplete;
};

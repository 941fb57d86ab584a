#pragma once

#include <memory>

#include "framework/Gate.h"
#include "game/kit/ui/DialogBase.h"
#include "game/kit/ui/TapOrDrag.h"

class Clip;
class DailyRewardContainer;
class DailyScores;
class HoleDescriptor;
class HoleLeaderboard;
class LateSpinner;
class MaskedWindow;

// The panel before and after the daily hole: its challenge, the calendar of prizes, Play, and the day's high
// scores below. The map sign opens and closes it. Like the panel of any other hole it is no dialog
// among others: those open over it and leave it alone. There must be a daily hole.
class DailyScreen : public DialogBase {
 public:
  explicit DailyScreen(bool completed = false, bool success = false);  // after a try, and how that went

  static std::shared_ptr<DailyScreen> instance();  // the open one, or none
  // Takes the place of the board. The day's first win gets its tick, and then its prize.
  static void showAfterHole(bool success);
  // The day of the hole has passed: the map takes the place of the board, with the prize before it.
  static void showAfterMidnight(bool success);

  const DailyRewardContainer& calendar() const { return *_rewards; }

  OpenStack::Kind kind() const override { return OpenStack::Kind::HolePanel; }
  void putAway() override;
  void discard() override { putAway(); }

 protected:
  void initDialog() override;
  void moveIn(const Callback<>& onArrived) override;
  void onClickClose(Event& tap) override;
  void onLeaving() override;
  void moveOut(const Callback<>& onGone) override;
  void cleanup() override;

 private:
  void writeTexts(const Clip& art) const;
  void addButtons(const Clip& art);
  void addCalendar();
  void addDragArea();

  void scrollIn();
  void letCalendarScroll();
  void countDown();
  void onLeaderboardDue();
  void showLeaderboard();
  void presentReward(const Gate::Hold& noWays);
  void animateCheck(const Callback<>& onComplete);

  void onPressToday(PointerEvent& press);
  void onReleaseToday(PointerEvent& release);
  void onClickPlayNow();
  void onOnlineCheck(bool isOnline);
  void startHole();
  void setStarting(bool isStarting);

  const bool _completed, _success;
  const std::shared_ptr<HoleDescriptor> _hole;
  std::shared_ptr<VortElementContainer> _dialogContent;
  std::shared_ptr<MaskedWindow> _window;
  std::shared_ptr<DailyRewardContainer> _rewards;
  TapOrDrag _tapToday;
  std::shared_ptr<VortImage> _check;
  std::shared_ptr<Button> _playButton, _backButton;
  std::shared_ptr<DailyScores> _scores;
  std::shared_ptr<HoleLeaderboard> _leaderboard;
  bool _isLeaderboardDue = false;
  std::shared_ptr<LateSpinner> _spinner;  // while the network is looked for
  bool _isStarting = false;               // from Play until the screen closes
  Gate::Hold _noStripTaps;                // as long
};

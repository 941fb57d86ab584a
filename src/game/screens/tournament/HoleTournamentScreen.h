#pragma once

#include <array>
#include <memory>
#include <vector>

#include "game/screens/tournament/TournamentDialog.h"
#include "game/screens/tournament/TournamentEntry.h"

class CourseDescriptor;
class HoleDescriptor;
class LateSpinner;
class VortImage;

// The scorecard of a tournament course: its three holes with what the player has scored there, to be played
// in order and replayed for lives, and their total, to be submitted.
class HoleTournamentScreen : public TournamentDialog {
 public:
  using Course = std::shared_ptr<CourseDescriptor>;

  // Through the map, which opens the leaderboard instead while no tournament runs.
  static void showSummary(const TournamentEvent& event);
  // Or the title screen, when no event is left to play the course for.
  static void showAfterHole(const Course& course);
  static std::shared_ptr<HoleTournamentScreen> instance();  // the open one, or none
  void putAway() override;

  // The course must have an event.
  explicit HoleTournamentScreen(const Course& course, bool isAfterHole = false);

 protected:
  void initDialog() override;
  void moveIn(const Callback<>& onArrived) override;
  void onVisible() override;
  void onClickClose(Event& tap) override;
  void onLeaving() override;
  void moveOut(const Callback<>& onGone) override;
  void cleanup() override;

 private:
  static constexpr int HoleCount = 3;

  // Of the holes won.
  struct Sums {
    int score = 0, stars = 0, holesWon = 0;
    bool operator==(const Sums&) const = default;
  };

  Sums addUpHoles() const;
  void buildHole(const Clip& art, int index);
  void addHoleButton(const Clip& art, DisplayObject& placeholder, int index);
  void addPicture(const Rect& window, int index);
  void buildSign(const Clip& art);
  bool isRunning() const;
  bool isComplete() const { return _sums.holesWon == HoleCount; }

  void enter();
  void raiseSign();
  void countDown();
  void showAnew();
  void onEnded();

  void onClickHole(int index);
  void onNetChecked(bool isOnline);
  void spendLives(int lives);
  void offerLives();
  void startHole();

  void onClickContinue();
  void onSignedIn(bool isSignedIn);
  void submit();
  void stopWaiting();
  TournamentEntry total() const;

  Course _course;
  bool _isAfterHole;
  const Tournament* _tournament = nullptr;  // the one that it shows, if the event has any
  Sums _sums;
  bool _offersSubmit = false;
  std::vector<std::shared_ptr<Button>> _holeButtons;
  std::shared_ptr<VortElementContainer> _pictures;  // under the windows of the art
  std::shared_ptr<VortImage> _heart;
  int _chosenIndex = 0;                   // of the hole that is about to start
  std::shared_ptr<LateSpinner> _spinner;  // while a press waits for its answers
};

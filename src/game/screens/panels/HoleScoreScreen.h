#pragma once

#include <memory>
#include <vector>

#include "game/hole/board/HoleOutcome.h"
#include "game/screens/panels/HoleSummaryBase.h"
#include "game/screens/panels/WayOn.h"

class PlayBoard;

// The panel after a hole. The stars and the marks of the goals land on it one by one, and a cleared hole's
// life flies back to the strip. However it closes, it leads on: into the hole again, or to the map.
class HoleScoreScreen : public HoleSummaryBase {
 public:
  explicit HoleScoreScreen(const PlayBoard& finished);

  static std::shared_ptr<HoleScoreScreen> instance();  // the open one, or none

 protected:
  void initDialog() override;
  void showLeaderboard() override;
  void moveIn(const Callback<>& onArrived) override;
  bool agreesToClose() override;  // while things are landing, it only lets them all be there
  void beforeClose(const Callback<>& goOn) override;
  void onLeaving() override;

 private:
  void markObjectives(const Clip& art) const;
  void collectPieces();
  void addButtons();

  void showStrip();
  void landNextStar();
  void landNextCheck();
  void shake();
  void giveHeart();
  void showLifeAgain();
  void endAnimation();

  void onBackToMap();
  void onNext();
  void onReplay();
  void leave() { close(); }
  void setOut(WayOn::Goal goal);

  HoleOutcome _outcome;
  std::vector<std::shared_ptr<VortElement>> _stars, _checks;  // those that land, in their order
  std::size_t _starsLanded = 0, _checksLanded = 0;
  bool _hasAnimationEnded = false;
  bool _holdsLife = false;  // the strip shows one less, until the heart is back
  bool _hasSetOut = false;
  std::vector<Gate::Hold> _quiet;  // toasts and messages wait until all has landed
};

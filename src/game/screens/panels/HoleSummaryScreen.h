#pragma once

#include <memory>

#include "framework/Gate.h"
#include "game/screens/panels/HoleSummaryBase.h"

// The panel before a hole: its goals, the stars won there so far, and Play. The map sign opens and closes it.
// It is no dialog among others: those open over it and leave it alone.
class HoleSummaryScreen : public HoleSummaryBase {
 public:
  using HoleSummaryBase::HoleSummaryBase;

  static std::shared_ptr<HoleSummaryScreen> instance();  // the open one, or none
  bool isOutdated() const;  // he has won more stars there since, on another device

  OpenStack::Kind kind() const override { return OpenStack::Kind::HolePanel; }
  void putAway() override;
  void discard() override { putAway(); }

 protected:
  void initDialog() override;
  void moveIn(const Callback<>& onArrived) override;
  void onClickClose(Event& tap) override;
  void onLeaving() override;
  void moveOut(const Callback<>& onGone) override;

 private:
  bool hasScores() const;  // of friends, which rise below the panel
  int giftItemId() const;  // of the power-up that this hole is about to introduce; 0: none
  void addGift();

  void onClickPlay();
  void spendLife();
  void unlockButtons();
  void startGameAndCleanup();

  std::shared_ptr<Button> _playButton;
  int _stars = 0;            // as shown
  bool _isStarting = false;  // from Play until the panel closes
  Gate::Hold _noStripTaps;   // as long
};

#pragma once

#include <memory>

#include "game/kit/ui/DialogBase.h"

class LivesBoard;
class LivesSign;

// The ways to more lives: buying them, buying room for one more, the offer wall, asking friends, or waiting,
// with a reminder if wanted.
//
//   GetMoreLivesDialog::open([] { if (PlayerItems::getLives() > 0) play(); });
class GetMoreLivesDialog : public DialogBase {
 public:
  // onClose is called once, when the dialog begins to close; for a player who goes on to ask his friends,
  // when that dialog does. A dialog that is open stays, with the new onClose.
  static void open(const Callback<>& onClose = nullptr);
  static void closeOpenDialog();

  GetMoreLivesDialog() : DialogBase(true) {}

 protected:
  void initDialog() override;
  void moveIn(const Callback<>& onArrived) override;
  void onLeaving() override;
  void moveOut(const Callback<>& onGone) override;

 private:
  void countDown();
  void onLivesUpdated();
  void stopCountdown();
  void updatePrices();

  void onRefill();
  void onExpand();
  void buy(const std::string& sku);
  void onAskFriends();
  void onFreeLives();
  void onCheckBox();
  void onClickSign();

  std::shared_ptr<LivesBoard> _board;
  std::shared_ptr<LivesSign> _sign;  // only for a player without a life
  double _nextLifeAtMs = 0;          // wall clock
  Callback<> _onClosed;
};

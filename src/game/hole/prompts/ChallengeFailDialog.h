#pragma once

#include <memory>

#include "framework/easing/Motion.h"
#include "game/kit/ui/DialogBase.h"

class PlayBoard;

// Says that the hole's challenge can't be met any more. The player starts again, plays on without it, or
// gives up. Bramwick peeks out from behind the board.
class ChallengeFailDialog : public DialogBase {
 public:
  static void open(const std::shared_ptr<PlayBoard>& board);
  static void closeOpenDialog();
  static bool isOpen() { return isActive<ChallengeFailDialog>(); }

  explicit ChallengeFailDialog(const std::shared_ptr<PlayBoard>& board) : DialogBase(true), _board(board) {}

 protected:
  void initDialog() override;
  void moveIn(const Callback<>& onArrived) override;
  void onVisible() override;
  void onLeaving() override;

 private:
  void addBramwick();
  void startBlinking();
  void blink();
  void openEyes();

  void onReplay();
  void replay();
  void onKeepGoing();
  void onBackToMap();

  std::weak_ptr<PlayBoard> _board;
  std::shared_ptr<VortElement> _bramwick, _eyelids;
  Motion _bramwickAnim;
  double _lastBlinkChance = 0;  // that the blink under way ends its burst
};

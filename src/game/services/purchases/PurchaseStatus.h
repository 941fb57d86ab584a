#pragma once

#include <cstdint>

#include "framework/Gate.h"
#include "platform/core/Callback.h"

// One purchase as the player sees it: the scene takes no input, the sign says how it goes, and it ends
// exactly once. Its waits run on game time, which stands still behind the shop's screen and in the
// background, and they outlast a hole.
class PurchaseStatus : public Object {
 public:
  PurchaseStatus(bool usesSign, const Callback<bool>& onEnd) : _usesSign(usesSign), _onEnd(onEnd) {}
  void setUp() override;

  void limitWait();      // for the shop; then it ends without a word
  void waitForServer();  // it is paid: then it is called failed, and the goods come later

  // The offer that has shown it so far has closed.
  void showSign();

  void report(bool success);  // shown for a while, then the end. Nothing takes a success back.
  void reportNoShop();
  void giveUp();  // without a word

 private:
  using Step = void (PurchaseStatus::*)();

  void fail();
  void showOutcome();
  void endAfter(double seconds, const char* outcome);
  void end();
  void schedule(Step step, double seconds);
  void cancelSteps();

  bool _usesSign;
  Callback<bool> _onEnd;
  Gate::Hold _noTaps;
  std::int64_t _beganAtMs = 0;
  const char* _outcome = nullptr;  // the key of its text, from when it shows
  bool _isSuccess = false;
};

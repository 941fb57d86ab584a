#pragma once

#include <memory>
#include <vector>

#include "framework/easing/Motion.h"
#include "game/screens/wheel/WheelSwipe.h"
#include "messages/Messages.h"
#include "net/NetError.h"
#include "renderer/elements/VortElementContainer.h"

class CoinStream;
class Darezo;
class PipeLights;
class PointerEvent;
class SoundChannel;
class SpinButton;
class SpinSigns;
class Wheel;
class WheelCloseButton;
class WheelPointer;
class Zephrine;

// The prize wheel in its cave under the course; `DailySpinLoader::loadWheel` leads there. The server decides
// every spin, and the prize is the player's as soon as it has answered: the wheel only acts that out, one
// landing for each step (DailySpinTurns.cpp).
class DailySpin : public VortElementContainer {
 public:
  enum class State { Entering, Ready, Claiming, Landing, BetweenSteps, PayingOut, SwitchingWheels, Leaving };

  // What the server has put on the two wheels; while they are empty, WheelTable has its own.
  static inline std::vector<messages::Prize> REWARD_SLOT_VALUES, FREE_REWARD_SLOT_VALUES;
  static inline std::vector<int> REWARD_SLOT_ICONS, FREE_REWARD_SLOT_ICONS;

  static inline DailySpin* Instance = nullptr;  // until it starts to leave

  static void showDailySpin();  // once WheelArt is loaded
  void setUp() override;
  ~DailySpin() override;

  // Cuts a spin short and makes ready for the next. A spin that waits for the server is left to its answer.
  void resetState();
  void updateSpinBtnText();
  void close();  // as its button does: not during a spin

  State state() const { return _state; }
  int rewardIndex() const { return _spin.rewardIndex; }

 private:
  struct Spin {
    messages::SpinDescription reward;
    int step = 0;
    int rewardIndex = -1;  // slot of the step
    int multiplier = 1;    // of the steps so far
    int coins = 0;
  };

  // Coming and going.
  static std::shared_ptr<Wheel> makeWheel(bool isFree);
  void show();
  void moveWithScenery(double y, const Easer& easer);
  void startFunction();
  void transitionToGameDone();
  void onFrame(UpdateEvent& event);

  // The player's hand.
  Point fromHub(const PointerEvent& event) const;
  void onPress(PointerEvent& event);
  void onMove(PointerEvent& event);
  void onRelease() { _swipe.release(); }
  void onSpinSignClick();

  // A spin.
  void startSpin(bool clockwise);
  void startWheel();
  void onLineChecked();
  void claimSpin();
  void onClaimed(const NetError* error, const messages::ClaimSpinReply* reply);
  void finishSpin();
  void onSpinFinished();
  void settleWheel();
  void showMultiplier();
  void payOut();
  void streamCoins();
  void showUnitAmount();
  void addCoinsToTotal();
  void flingPrizes(const messages::Prize& prize, Point from);
  Point landedIconPlace() const;

  // After it.
  void cancelSpin();
  void recallCharacters();
  void switchToPaidWheel();
  void onWheelsSwitched();

  State _state = State::Entering;
  Spin _spin;
  bool _clockwise = true;
  int _coinsWon = 0;  // since the screen opened
  WheelSwipe _swipe;
  Motion _turning, _darezoSlide;
  std::shared_ptr<SoundChannel> _stopSound;

  std::shared_ptr<Wheel> _wheel;
  std::shared_ptr<WheelPointer> _pointer;
  std::shared_ptr<PipeLights> _pipeLights;
  std::shared_ptr<SpinButton> _spinSign;
  std::shared_ptr<SpinSigns> _signs;  // none until the scenery has arrived
  std::shared_ptr<WheelCloseButton> _closeButton;
  std::shared_ptr<CoinStream> _coinStream;
  std::shared_ptr<Darezo> _darezo;
  std::shared_ptr<Zephrine> _zephrine;
};

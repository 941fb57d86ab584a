#pragma once

#include <memory>
#include <string>

#include "renderer/elements/VortElementContainer.h"

class UpdateEvent;
class VortTextRendered;

// The sign below the prize wheel that starts a spin. It offers the day's free spin in glowing letters, or
// shows how many spins are left, and flips over when it changes from one to the other. It raises "click".
class SpinButton : public VortElementContainer {
 public:
  void setUp() override;

  void update();     // to what the player has
  void startSpin();  // shows one spin fewer, ahead of the server's word
  void enable();
  void disable();
  void destroy();

  bool offersFreeSpin() const { return _isFree; }
  const std::string& countText() const;

 private:
  void showCount(int count);
  void writeLabel();
  void setTint(std::uint32_t color);
  void pulse();
  void flip(UpdateEvent& event);

  std::shared_ptr<VortImage> _sign, _counter;
  std::shared_ptr<VortTextRendered> _count, _label;
  std::shared_ptr<VortTextRendered> _glow;  // the letters of the free spin; the label is then their outline
  bool _isFree = false;
  double _flipAngle = 0;
  std::uint32_t _tint = 0xFFFFFF;
};

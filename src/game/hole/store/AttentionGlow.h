#pragma once

#include <memory>

#include "game/hole/HoleTime.h"
#include "renderer/elements/VortElementContainer.h"

class VortEmitter;

// Makes a power-up card stand out: a pulsing rim, and sparkles from its upper edge. It lies on the card's
// middle, and may go from card to card while it shines.
class AttentionGlow : public VortElementContainer {
 public:
  static constexpr double PULSE_TIME = 1.2;

  explicit AttentionGlow(double cardHeight) : _cardHeight(cardHeight) {}
  void setUp() override;

  void start();
  void stop();  // sparkles that live burn out
  bool isOn() const { return _isOn; }

 protected:
  void attach() override;
  void detach() override;

 private:
  void pulse();

  double _cardHeight;
  std::shared_ptr<VortImage> _rim;
  std::shared_ptr<VortEmitter> _sparkles;
  HoleMotion _pulse;
  bool _isOn = false;
};

#pragma once

#include <memory>
#include <string>

#include "renderer/elements/VortElementContainer.h"

class GenericEaser;
class VortImage;

// The lamp of a scoring mode in the top bar: hidden, or lit with a glow that comes and goes.
class MultiplierLight : public VortElementContainer {
 public:
  explicit MultiplierLight(std::string textureName) { name = std::move(textureName); }
  void setUp() override;

  void activate(bool on);
  bool isOn() const { return _isOn; }

 private:
  std::shared_ptr<VortImage> _glow;
  std::weak_ptr<GenericEaser> _pulse, _fadeOut;  // the clock keeps them
  bool _isOn = false;
};

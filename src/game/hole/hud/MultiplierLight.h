#pragma once

#include <memory>
#include <string>

#include "renderer/elements/VortElementContainer.h"

class GenericEaser;
class VortImage;

// The lamp of a scoring mode with what it multiplies points by: hidden, or lit with a glow that comes and
// goes. Its pivot is its middle.
class MultiplierLight : public VortElementContainer {
 public:
  MultiplierLight(std::string textureName, int multiplier) : _multiplier(multiplier) {
    name = std::move(textureName);
  }
  void setUp() override;

  void activate(bool on);
  bool isOn() const { return _isOn; }

 private:
  void addLabel();

  int _multiplier;
  std::shared_ptr<VortImage> _glow;
  std::weak_ptr<GenericEaser> _pulse, _fadeOut;  // the clock keeps them
  bool _isOn = false;
};

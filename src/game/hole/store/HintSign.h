#pragma once

#include <memory>
#include <string>

#include "game/hole/HoleTime.h"
#include "renderer/elements/VortElementContainer.h"

class VortTextRendered;

// The plank that drops from the top of the screen with a line about the power-up in hand.
class HintSign : public VortElementContainer {
 public:
  void setUp() override;

  void drop(const std::string& text, VortElementContainer& layer);
  void raise(const Callback<>& onGone = nullptr);  // and leaves the layer
  const std::string& text() const;

 private:
  std::shared_ptr<VortTextRendered> _text;
  bool _isLow = false;  // with room for one line
  double _hiddenY = 0, _shownY = 0;
  HoleMotion _motion;
};

#pragma once

#include <memory>
#include <string>

#include "framework/Gate.h"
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

 protected:
  void attach() override;
  void detach() override;

 private:
  std::shared_ptr<VortTextRendered> _text;
  bool _isLow = false;  // with room for one line
  double _hiddenY = 0, _shownY = 0;
  HoleMotion _motion;
  Gate::Hold _noToasts;  // while it is in the scene, however that ends
};

#pragma once

#include <memory>

#include "platform/core/Callback.h"

class Wheel;

// One wheel gives way to another: it sinks back into the dark and whirls, and the other comes forward in its
// place. The new wheel needs no parent.
class WheelSwap : public Object {
 public:
  // onSwapped: the old wheel has gone. onDone: the new one stands.
  WheelSwap(std::shared_ptr<Wheel> from, std::shared_ptr<Wheel> to, Callback<> onSwapped, Callback<> onDone);
  void setUp() override;

 private:
  void whirl();
  void exchange();
  void comeForward();

  std::shared_ptr<Wheel> _from, _to;
  Callback<> _onSwapped, _onDone;
  double _restRotation = 0;
};

#pragma once

#include <memory>

#include "platform/core/Callback.h"

class VortImage;

// An accepted life flies from its row to the count of lives. One that finds no room there drops off the
// screen.
class HeartFlight : public Object {
 public:
  // The heart leaves its parent. The flight goes on when that has gone.
  static void toStrip(const std::shared_ptr<VortImage>& heart, bool isLifeAdded, const Callback<>& onArrival);

  HeartFlight(std::shared_ptr<VortImage> heart, bool isLifeAdded, Callback<> onArrival);

 private:
  void fly();
  void onArrived();
  void sayFull() const;
  void drop() const;

  std::shared_ptr<VortImage> _heart;
  bool _isLifeAdded;
  Callback<> _onArrival;
};
